// What the server tells of guilds, as it lies in packets.
#pragma once

#include "engine/net/packet.h"
#include "src/Player/player_guild.h"

// Lays out guild packets as types whose members read themselves from fixed positions, and turns
// their entries into the records and rows that the guild's state and windows take. The byte at 3
// tells the kind of news; its values count up from 0 in the order written, so putting one in the
// middle would shift those behind it. Lists are read entry by entry, with a stated count limited
// before it is used.
struct GuildNews : Packet<4> {
    enum Kind : u8 {
        MEMBER_CAME,
        MEMBER_WENT,
        MEMBERS,
        GRADES,
        MEMBER_ADDED,
        MEMBER_REMOVED,
        GRADE_NAME,
        GRADE_RIGHTS,
        GUILD_INFORMATION,
        BOARD,
        EXPERIENCE,
        MEMBER_GRADE,
        GUILD_SKILLS,
        MEMBER_GENERAL,
        INVITATION,
        WAR,
        GUILD_NAMES,
        WARS_RUN,
        WARS_ENDED,
        WAR_POINTS,
        MONEY,
    };
    u8 kind = at(3);
};

struct GuildMemberEntry : Packet<13> {
    static constexpr size_t WITH_NAME = 38;
    // Byte 12 tells whether a name follows: 13 bytes without it, 13 + 25 = 38 with it. If a name
    // is announced but fewer than 38 bytes are left, the entry counts as a short one.
    static size_t next_length(BytesView rest) { return rest[12] != 0 && rest.size() >= WITH_NAME ? WITH_NAME : 13; }
    // The casts choose how many bytes are read: u8(at(4)) takes one, so that grade, general, job
    // and level can lie side by side from 4 to 7.
    GuildMemberRecord record() const {
        return {
            .pid = at(0),
            .name = line(13, 25),
            .level = u8(at(7)),
            .grade = u8(at(4)),
            .job = u8(at(6)),
            .general = u8(at(5)) != 0,
            .offer = at(8),
        };
    }
};
struct GuildMembers : Packet<4> {
    std::vector<GuildMemberEntry> members = pieces<GuildMemberEntry>(4);
};
struct GuildInvitation : Packet<20> {
    u32 guild = at(4);
    std::string name = line(8, 12);
};
struct GuildWar : Packet<14> {
    u32 own = at(4);
    u32 opponent = at(8);
    u8 type = at(12);
    u8 state = at(13);
};
struct GuildName : Packet<16> {
    u32 guild = at(0);
    std::string name = line(4, 12);
};
struct GuildNames : Packet<4> {
    std::vector<GuildName> names = pieces<GuildName>(4);
};

// ---- Lists for those who look for a guild, or for members ----

enum GuildListKind : u8 { GUILD_PAGE, GUILDS_FOUND, APPLICANT_PAGE };

struct GuildEntry : Packet<29> {
    GuildRequestRow row() const {
        return {
            .indice = u16(at(0)),
            .id = at(2),
            .nome = line(6, 13),
            .livello = u8(at(19)),
            .punti = at(20),
            .membri = u16(at(24)),
            .max = u16(at(26)),
            .richiesta = u8(at(28)) != 0,
        };
    }
};
struct ApplicantEntry : Packet<43> {
    // The level takes four bytes here, from 31 to 34, but only one in GuildEntry.
    GuildRequestRow row() const {
        return {
            .indice = u16(at(0)),
            .id = at(2),
            .nome = line(6, 25),
            .livello = at(31),
            .race = at(35),
            .skill_group = at(39),
        };
    }
};

// Negative counts must become 0 before the cast, for -1 as a size_t would be enormous. 500 becomes
// 200.
inline size_t possible_rows(i32 count) {
    constexpr i32 MOST = 200;  // each becomes a line of the list
    return size_t(std::clamp(count, 0, MOST));
}

struct GuildsFound : Packet<11> {
    u8 tab = at(6);
    i32 count = at(7);
    std::vector<GuildEntry> guilds = pieces<GuildEntry>(11, possible_rows(count));
};
template <class Entry> struct GuildListPage : Packet<19> {
    u8 tab = at(6);
    u32 page = at(7);
    i32 pages = at(11);
    // It has to stand before the entries: members are initialised in the order of their
    // declaration, and the list uses the count.
    i32 count = at(15);
    std::vector<Entry> entries = pieces<Entry>(19, possible_rows(count));
};
