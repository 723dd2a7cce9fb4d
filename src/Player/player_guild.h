// The guild of the player's character, as the server tells it: who is in it, what each grade may do, its board, its
// skills and its wars. It outlives the windows.
//
//     for (const GuildMemberRecord& member : gc.guild->members) ...
//     gc.guild.changed.connect(this, &MessengerUI::refresh);
//     if (gc.guild.ho_permesso(GuildComandi::AUTH_REMOVE_MEMBER)) ...
#pragma once

#include <array>
#include <set>
#include <string>
#include <vector>

#include "engine/core/changes.h"

class GameManager;
class GuildMarks;

struct GuildInfoRecord {
    static constexpr int NO_LIMIT = 65535;
    u32 guild_id = 0;  // 0: he is in none
    std::string name = {};
    u32 master_pid = 0;
    int level = 0;
    u32 exp = 0;  // in hundreds
    i64 gold = 0;
    int member_count = 0;
    int max_member_count = 0;  // or NO_LIMIT
    bool has_land = false;
};

// What a guild needs to leave each level, in hundreds. The last one is the highest.
inline constexpr std::array<u32, 21> GUILDEXP = {0,       6000,    18000,   36000,   64000,   94000,   130000,
                                                 172000,  220000,  274000,  334000,  400000,  600000,  840000,
                                                 1120000, 1440000, 1800000, 2600000, 3200000, 4000000, 16800000};
inline constexpr int GUILD_SKILL_MAX_LEVEL = 7;

struct GuildMemberRecord {
    u32 pid = 0;
    std::string name = {};
    int level = 0;
    int grade = 0;  // 1 is the master's
    int job = 0;    // his class
    bool general = false;
    u32 offer = 0;  // of his experience, so far
};

struct GuildRequestRow {  // a guild, or somebody who would like to join
    int indice = 0;
    u32 id = 0;
    std::string nome = {};
    int livello = 0;
    u32 punti = 0;
    int membri = 0, max = 0;
    bool richiesta = false;         // the player has asked it
    int race = 0, skill_group = 0;  // of a person
};

struct GuildGradeRecord {
    int num = 0;
    std::string name = {};
    u8 auth_flag = 0;  // see GuildComandi::Auth
};

struct GuildCommentRecord {
    u32 id = 0;  // 0: the server fills an empty board with it
    std::string author = {};
    std::string content = {};
    bool is_notice() const { return content.starts_with('!'); }
};

struct GuildSkillsRecord {
    static constexpr int FIRST = 151;  // the number of the first one
    int points = 0;                    // to be spent on them
    std::array<u8, 12> levels = {};
    int power = 0, max_power = 0;  // that using them costs
};

struct GuildWarRecord {
    enum State { IS_DECLARED = 3, WAITS = 4, RUNS = 6, IS_OVER = 7 };
    u32 guild_self = 0, guild_opp = 0;
    int type = 0, state = 0;
    int score = 0;  // of guild_self
};

struct GuildState {
    GuildInfoRecord info;
    std::vector<GuildMemberRecord> members;  // by grade, so the master comes first
    std::set<u32> online;                    // whoever plays now
    std::array<GuildGradeRecord, 15> grades;
    std::vector<GuildCommentRecord> comments;
    GuildSkillsRecord skills;
    std::vector<GuildWarRecord> wars;
    std::array<u32, 6> enemies = {};  // at war with it now; 0: nobody

    GuildState();
    const GuildMemberRecord* member(u32 pid) const;  // null: he isn't one; so with the next
    const GuildMemberRecord* member(const std::string& name) const;
};

class PlayerGuild {
public:
    PlayerGuild(const GameManager& game_manager, const GuildMarks& guild_marks)
        : _player(game_manager), _marks(guild_marks) {}

    const GuildState* operator->() const { return &_state; }
    Changes changed;  // any of it
    Signal<> left;    // he is in none any more

    bool ha_gilda() const { return _state.info.guild_id != 0 || !_state.members.empty(); }
    const GuildMemberRecord* me() const;   // null: the server hasn't told of him yet
    bool ho_permesso(int permesso) const;  // all of these bits
    bool sono_capo() const;
    std::string nome_gilda(u32 guild_id) const;  // also of others; empty: nobody knows it
    bool ha_gilde_nemiche() const;

    // ---- What the server tells ----
    void update_guild_info(const GuildInfoRecord& info);
    void update_money(i64 gold);
    void aggiorna_exp(int livello, u32 esperienza);
    void update_guild_members(const std::vector<GuildMemberRecord>& members);  // some of them, or all
    void set_member_online(u32 pid, bool online);
    void rename_member(u32 pid, const std::string& name);
    void cambia_grado_membro(u32 pid, int grado);
    void cambia_generale_membro(u32 pid, bool generale);
    void rimuovi_membro(u32 pid);  // himself: he has left
    void update_grades(const std::vector<GuildGradeRecord>& grades);
    void update_grade_name(int grade, const std::string& name);
    void update_grade_auth(int grade, u8 auth_flag);
    void update_comments(const std::vector<GuildCommentRecord>& comments);
    void update_skill_info(const GuildSkillsRecord& skills);
    void update_war(const GuildWarRecord& war);
    void update_war_score(u32 guild_self, u32 guild_opp, int score);
    void forget();  // the next character has another one

private:
    template <class Change> void change_member(u32 pid, Change change);
    template <class Change> void change_grade(int grade, Change change);

    const GameManager& _player;
    const GuildMarks& _marks;
    GuildState _state;
};
