// What the service says to its clients about guilds; the rest stands in say.h.
//
//     guilds.tell(guild, say::guild_news(GuildNews::MEMBER_GRADE, member.id, u8(grade)));
#pragma once

#include "engine/net/packet_writer.h"
#include "practice/service/together/guilds.h"
#include "src/Network/opcodes.h"
#include "src/Packets/guild_fields.h"

namespace practice {

namespace say {

template <class... Values> Bytes guild_news(GuildNews::Kind kind, const Values&... values) {
    return sized_packet(GC_GUILD, kind, values...);
}
Bytes guild_information(const Guild& guild);
Bytes guild_members(const Guild& guild);
Bytes guild_grades(const Guild& guild);
Bytes guild_board(const Guild& guild);
Bytes guild_skills(const Guild& guild);
Bytes guild_names(const std::vector<Guild*>& guilds);
Bytes ask_for_guild_name();

// ---- The lists for those who look for a guild, or for members ----
struct ListPage {
    u8 tab = 0;
    int page = 1, pages = 1;
    size_t first = 0;  // of what it shows, counted through all pages
};
Bytes guilds_found(u8 tab, const std::vector<Guild*>& guilds, u32 reader);  // by a search
Bytes guild_page(const ListPage& page, const std::vector<Guild*>& guilds, u32 reader);
Bytes applicant_page(const ListPage& page, const std::vector<GuildMember>& applicants);

}  // namespace say

}  // namespace practice
