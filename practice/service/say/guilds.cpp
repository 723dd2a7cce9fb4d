#include "practice/service/say/guilds.h"

#include <algorithm>

namespace practice {

namespace say {

// ---- One's own ----

Bytes guild_information(const Guild& guild) {
    return guild_news(
        GuildNews::GUILD_INFORMATION,
        u16(guild.members.size()),
        u16(guild.most_members()),
        guild.id,
        guild.master().id,
        guild.exp,
        u8(guild.level),
        fixed_text<13>(guild.name),
        u32(0),  // money: nothing costs a guild any here
        u8(0)    // land
    );
}

Bytes guild_members(const Guild& guild) {
    constexpr u8 WITH_NAME = 1;
    Bytes members;
    for (const GuildMember& member : guild.members)
        append(
            members,
            packet_of(
                member.id,
                u8(member.grade),
                member.general,
                u8(member.race % 4),
                u8(member.level),
                member.offer,
                WITH_NAME,
                fixed_text<25>(member.name)
            )
        );
    return guild_news(GuildNews::MEMBERS, members);
}

Bytes guild_grades(const Guild& guild) {
    Bytes grades;
    u8 number = 0;
    for (const GuildGrade& grade : guild.grades)
        append(grades, packet_of(++number, fixed_text<9>(grade.name), grade.rights));
    return guild_news(GuildNews::GRADES, number, grades);
}

Bytes guild_board(const Guild& guild) {
    Bytes posts;
    for (const GuildPost& post : guild.posts)
        append(posts, packet_of(post.id, fixed_text<25>(post.author), fixed_text<51>(post.text)));
    return guild_news(GuildNews::BOARD, u8(guild.posts.size()), posts);
}

Bytes guild_skills(const Guild& guild) {
    const Bytes power = packet_of(u16(guild.power), u16(guild.most_power()));
    return guild_news(GuildNews::GUILD_SKILLS, u8(guild.skill_points), guild.skills, power);
}

Bytes guild_names(const std::vector<Guild*>& guilds) {
    Bytes names;
    for (const Guild* guild : guilds) append(names, packet_of(guild->id, fixed_text<12>(guild->name)));
    return guild_news(GuildNews::GUILD_NAMES, names);
}

Bytes ask_for_guild_name() { return packet_of(GC_REQUEST_MAKE_GUILD); }

// ---- Lists ----

namespace {

enum ListKind : u8 { PAGE, SEARCH, APPLICANTS };
constexpr u8 REQUESTS = 234;

// Its size counts the rows and six bytes before them.
Bytes list_head(ListKind kind, const ListPage& page, size_t rows, size_t row_size) {
    const Bytes head = packet_of(REQUESTS, u32(6 + rows * row_size), kind, page.tab);
    return kind == SEARCH ? packet_of(head, u32(rows)) : packet_of(head, u32(page.page), u32(page.pages), u32(rows));
}

Bytes guild_list(ListKind kind, const ListPage& page, const std::vector<Guild*>& guilds, u32 reader) {
    constexpr size_t ROW = 29;
    Bytes packet = list_head(kind, page, guilds.size(), ROW);
    size_t position = page.first;
    for (const Guild* guild : guilds) {
        const bool asked = std::ranges::count(guild->applicants, reader, &GuildMember::id) > 0;
        append(
            packet,
            packet_of(
                u16(++position),
                guild->id,
                fixed_text<13>(guild->name),
                u8(guild->level),
                guild->points(),
                u16(guild->members.size()),
                u16(guild->most_members()),
                asked
            )
        );
    }
    return packet;
}

}  // namespace

Bytes guilds_found(u8 tab, const std::vector<Guild*>& guilds, u32 reader) {
    return guild_list(SEARCH, {.tab = tab}, guilds, reader);
}
Bytes guild_page(const ListPage& page, const std::vector<Guild*>& guilds, u32 reader) {
    return guild_list(PAGE, page, guilds, reader);
}

Bytes applicant_page(const ListPage& page, const std::vector<GuildMember>& applicants) {
    constexpr size_t ROW = 43;
    Bytes packet = list_head(APPLICANTS, page, applicants.size(), ROW);
    size_t position = page.first;
    for (const GuildMember& one : applicants)
        append(
            packet,
            packet_of(
                u16(++position),
                one.id,
                fixed_text<25>(one.name),
                u32(one.level),
                u32(one.race),
                u32(one.skill_group)
            )
        );
    return packet;
}

}  // namespace say

}  // namespace practice
