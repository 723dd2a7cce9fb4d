// What the server tells of guilds: of the player's own, and of those whose members he meets.
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/game_client.h"
#include "src/Guilds/guerra_gilda.h"
#include "src/Guilds/guild_marks.h"
#include "src/Network/guild_comandi.h"
#include "src/Network/network_manager.h"
#include "src/Packets/guild_fields.h"
#include "src/Packets/subjects.h"
#include "src/Player/regole_pvp.h"
#include "src/Services/logger.h"
#include "src/UI/Kit/questions.h"

namespace {

// Takes the server's guild news and brings it into gc.guild, and what concerns wars and names into
// gc.guild_wars, gc.guild_marks and the set of running wars. The GUILD table picks a handler by
// the byte at 3, and the handler's parameter type says how the bytes behind it are read. Lists
// pass through records(), which turns each piece into a plain record. Most handlers only log and
// pass on; a declared war and an invitation also put a question to the player.
template <class Piece> auto records(const std::vector<Piece>& pieces) {
    std::vector<decltype(pieces[0].record())> all;
    for (const Piece& piece : pieces) all.push_back(piece.record());
    return all;
}

// ---- The player's own: who is in it ----

struct OneMember : Packet<8> {
    // Coming, going and removal share this layout; only the kind tells them apart.
    u32 pid = at(4);
};
void member_came(GameClient& gc, const OneMember& p) {
    Logger::guild("Guild member login: PID=%d", p.pid);
    gc.guild.set_member_online(p.pid, true);
}
void member_went(GameClient& gc, const OneMember& p) {
    Logger::guild("Guild member logout: PID=%d", p.pid);
    gc.guild.set_member_online(p.pid, false);
}
void member_removed(GameClient& gc, const OneMember& p) {
    Logger::guild("Guild REMOVE member: PID=%d", p.pid);
    gc.guild.rimuovi_membro(p.pid);
}

// The whole list is handed over in one call, not member by member.
void list_members(GameClient& gc, const GuildMembers& p) {
    Logger::guild("Guild members parsed: %d", p.members.size());
    gc.guild.update_guild_members(records(p.members));
}

// The next list brings him.
struct MemberAdded : Packet<34> {
    u32 pid = at(4);
    std::string name = line(8, 25);
};
void member_added(GameClient&, const MemberAdded& p) { Logger::guild("Guild ADD member: %s PID=%d", p.name, p.pid); }

// What the value means depends on the kind: the number of a grade, or whether he is a general,
// where anything but 0 is yes.
struct MemberValue : Packet<9> {
    u32 pid = at(4);
    u8 value = at(8);
};
void member_grade(GameClient& gc, const MemberValue& p) {
    Logger::guild("Guild CHANGE_MEMBER_GRADE");
    gc.guild.cambia_grado_membro(p.pid, p.value);
}
void member_general(GameClient& gc, const MemberValue& p) {
    Logger::guild("Guild CHANGE_MEMBER_GENERAL");
    gc.guild.cambia_generale_membro(p.pid, p.value != 0);
}

// ---- Its grades ----

// Until the master calls it something.
std::string name_of_grade(int grade, const std::string& given) {
    // A given name wins. Without one, grade 1 gets the master's title, and grade 3, say, gets the
    // word for rank followed by 3.
    if (!given.empty()) return given;
    return grade == 1 ? interfaccia("GUILD_INFO_MASTER") : fill_text("%s %d", interfaccia("GUILD_GRADE_RANK"), grade);
}

struct Grade : Packet<11> {
    int number = u8(at(0));
    // The name is filled in here already, so the list and a later renaming follow the same rule
    // through name_of_grade. One byte of number, 9 of name and 4 - 3 = 1 of rights make up the 11.
    GuildGradeRecord record() const {
        return {.num = number, .name = name_of_grade(number, line(1, 9)), .auth_flag = at(10)};
    }
};
struct Grades : Packet<6> {
    u8 count = at(4);
    // The count has to be declared before the grades, because it limits how many are read and
    // members are initialised in order.
    std::vector<Grade> grades = pieces<Grade>(5, count);
};
void list_grades(GameClient& gc, const Grades& p) {
    Logger::guild("Guild GRADE (size=%d)", p.length());
    gc.guild.update_grades(records(p.grades));
}

struct GradeName : Packet<14> {
    u8 grade = at(4);
    std::string name = line(5, 9);
};
// An empty name takes the grade back to its standard name.
void grade_name(GameClient& gc, const GradeName& p) {
    Logger::guild("Guild GRADE_NAME: grade=%d name=%s", p.grade, p.name);
    gc.guild.update_grade_name(p.grade, name_of_grade(p.grade, p.name));
}

struct GradeRights : Packet<6> {
    u8 grade = at(4);
    u8 rights = at(5);
};
void grade_rights(GameClient& gc, const GradeRights& p) {
    Logger::guild("Guild GRADE_AUTH: grade=%d auth=%d", p.grade, p.rights);
    gc.guild.update_grade_auth(p.grade, p.rights);
}

// ---- What else it has ----

struct Information : Packet<39> {
    // The record's order isn't the packet's: the name lies behind the level, from 21 to 33, and
    // the gold follows at 34. The cast to u32 fixes the gold at four bytes, which end just before
    // the flag at 38.
    GuildInfoRecord record() const {
        return {
            .guild_id = at(8),
            .name = line(21, 13),
            .master_pid = at(12),
            .level = u8(at(20)),
            .exp = at(16),
            .gold = u32(at(34)),
            .member_count = u16(at(4)),
            .max_member_count = u16(at(6)),
            .has_land = u8(at(38)) != 0,
        };
    }
};
void information(GameClient& gc, const Information& p) {
    const GuildInfoRecord info = p.record();
    Logger::guild("Guild INFO: name=%s lv=%d", info.name, info.level);
    gc.guild.update_guild_info(info);
}

// The level comes along with the experience, and both are passed on in one call so that they stay
// in step.
struct Experience : Packet<9> {
    u8 level = at(4);
    u32 exp = at(5);
};
void experience(GameClient& gc, const Experience& p) {
    Logger::guild("Guild CHANGE_EXP");
    gc.guild.aggiorna_exp(p.level, p.exp);
}

struct Money : Packet<8> {
    u32 gold = at(4);
};
void money(GameClient& gc, const Money& p) {
    Logger::guild("Guild MONEY_CHANGE: %d", p.gold);
    gc.guild.update_money(p.gold);
}

struct Post : Packet<80> {
    // The id takes 4 bytes, the author 25 and the text 51, together 80. The text is folded into
    // one line before it is stored.
    GuildCommentRecord record() const { return {.id = at(0), .author = line(4, 25), .content = in_one_line(text(29, 51))}; }
};
struct Board : Packet<6> {
    u8 count = at(4);
    std::vector<Post> posts = pieces<Post>(5, count);
};
void board(GameClient& gc, const Board& p) {
    Logger::guild("Guild COMMENTS parsed: %d", p.posts.size());
    gc.guild.update_comments(records(p.posts));
}

struct Skills : Packet<21> {
    u8 points = at(4);
    // One byte for each of twelve skills, from 5 to 16; the power follows directly at 17, so
    // another number of skills would shift what comes after.
    std::array<u8, 12> levels = at(5);
    u16 power = at(17);
    u16 max_power = at(19);
};
void skills(GameClient& gc, const Skills& p) {
    Logger::guild("Guild skills: sp=%d power=%d/%d", p.points, p.power, p.max_power);
    // These values go by position. Power and max_power have the same type, so the compiler
    // wouldn't notice if they were swapped.
    gc.guild.update_skill_info({p.points, p.levels, p.power, p.max_power});
}

// ---- Wars ----

void war(GameClient& gc, const GuildWar& p) {
    Logger::guild("Guild WAR: self=%d opp=%d type=%d state=%d", p.own, p.opponent, p.type, p.state);
    // The war is stored in the guild's state first, in whatever state it is; the switch then acts
    // only on the three states that need more.
    gc.guild.update_war({.guild_self = p.own, .guild_opp = p.opponent, .type = p.type, .state = p.state});
    switch (p.state) {
        case GuildWarRecord::IS_DECLARED:
            // Only the player who leads the guild is asked to accept. The others just have the
            // declaration stored.
            if (gc.guild.sono_capo()) gc.guild_wars.apri_accetta(gc.guild_marks.nome(p.opponent), p.type);
            break;
        case GuildWarRecord::RUNS: gc.guild_wars.inizia(p.own, p.opponent); break;
        case GuildWarRecord::IS_OVER: gc.guild_wars.fine(p.own, p.opponent); break;
    }
}

struct WarPoints : Packet<16> {
    u32 guild = at(4);
    u32 opponent = at(8);
    // Signed, unlike the ids beside it.
    i32 points = at(12);
};
void war_points(GameClient& gc, const WarPoints& p) {
    Logger::guild("Guild WAR_POINT %d vs %d: %d", p.guild, p.opponent, p.points);
    // The score is kept in two places, the guild's state and gc.guild_wars, and both have to be
    // told.
    gc.guild.update_war_score(p.guild, p.opponent, p.points);
    gc.guild_wars.punti(p.guild, p.opponent, p.points);
}

struct Pair : Packet<8> {
    u32 one = at(0);
    u32 other = at(4);
};
struct Pairs : Packet<4> {
    // No count is sent with the pairs: as many are read as the packet has room for, 8 bytes each.
    std::vector<Pair> pairs = pieces<Pair>(4);
};
void wars_run(GameClient& gc, const Pairs& p) {
    constexpr size_t MOST = 1000;
    for (const Pair& war : p.pairs) {
        Logger::guild("Guild WAR_LIST %d vs %d", war.one, war.other);
        // The set lives on from packet to packet, so its size is checked before each insertion and
        // not once per packet. With 999 wars known and two new ones arriving, only the first gets
        // in.
        if (gc._gvg_chiavi.size() < MOST) gc._gvg_chiavi.insert(RegolePvp::chiave(war.one, war.other));
    }
}
void wars_ended(GameClient& gc, const Pairs& p) {
    for (const Pair& war : p.pairs) {
        Logger::guild("Guild WAR_END_LIST %d vs %d", war.one, war.other);
        // The key is made from the two ids in the same order as in wars_run. Erasing a war that
        // isn't in the set, perhaps because there was no room for it, does nothing.
        gc._gvg_chiavi.erase(RegolePvp::chiave(war.one, war.other));
    }
}

// ---- Those of others ----

void invitation(GameClient& gc, const GuildInvitation& p) {
    Logger::guild("Guild INVITE da %s (id %d)", p.name, p.guild);
    log_line("[Gilda] invito ricevuto: gilda %s (id %d)", p.name, p.guild);
    // Codes are taken out of the guild's name so that they can't change how the question looks.
    const std::string question = without_codes(p.name) + " " + testo("GUILD_DO_YOU_JOIN");
    // The guild's id is part of the question's own name, so invitations from different guilds are
    // told apart. The id is copied into the answer, which comes long after the packet has been
    // handled, and a no is sent to the server as well as a yes.
    ask_meanwhile(
        gc.ui_container,
        fill_text("GuildInvitation %d", p.guild),
        question,
        [&gc, guild = p.guild](bool yes) { GuildComandi::rispondi_invito(gc.network_manager, guild, yes); }
    );
}

void names(GameClient& gc, const GuildNames& p) {
    for (const GuildName& guild : p.names) {
        Logger::guild("Guild NAME: %d = %s", guild.guild, guild.name);
        gc.guild_marks.registra_nome(guild.guild, guild.name);
    }
    // Refreshed once after all names are in, not after each of them.
    gc.guild_marks.aggiorna_tutti();
}

// ---- Which is which ----

void any_news(GameClient&, const GuildNews& p) { Logger::guild("Guild sub=%d size=%d", p.kind, p.length()); }
void unknown_news(GameClient&, const GuildNews& p) { Logger::guild("Guild unknown sub=%d", p.kind); }

using enum GuildNews::Kind;
// Each kind in GuildNews has its row here. One that is added there without a row would end up in
// unknown_news.
const PacketTable<GameClient> GUILD = {
    {.kind_at = 3, .first = any_news, .otherwise = unknown_news},
    {
        {MEMBER_CAME, member_came},
        {MEMBER_WENT, member_went},
        {MEMBERS, list_members},
        {GRADES, list_grades},
        {MEMBER_ADDED, member_added},
        {MEMBER_REMOVED, member_removed},
        {GRADE_NAME, grade_name},
        {GRADE_RIGHTS, grade_rights},
        {GUILD_INFORMATION, information},
        {BOARD, board},
        {EXPERIENCE, experience},
        {MEMBER_GRADE, member_grade},
        {GUILD_SKILLS, skills},
        {MEMBER_GENERAL, member_general},
        {INVITATION, invitation},
        {WAR, war},
        {GUILD_NAMES, names},
        {WARS_RUN, wars_run},
        {WARS_ENDED, wars_ended},
        {WAR_POINTS, war_points},
        {MONEY, money},
    },
};

const PacketSubject GUILDS = {{GC_GUILD, GUILD}};

}  // namespace
