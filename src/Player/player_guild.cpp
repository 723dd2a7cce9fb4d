/*
 * Holds what the server tells of the player's guild in one state, and answers from it what the
 * player may do. News of members and grades is written first and signalled afterwards, so a
 * listener reads the finished state. The player's own entry is found by his name in GameManager,
 * so without that name, or before the members have come, he has no rights here. Leaving the guild
 * empties the whole state.
 */
#include "src/Player/player_guild.h"

#include <algorithm>

#include "engine/core/find.h"
#include "src/Guilds/guild_marks.h"
#include "src/Player/game_manager.h"

GuildState::GuildState() {
    // Grades are numbered from 1, the first in the array being 1. Later news finds its grade by
    // this number, so without it nothing would match.
    for (size_t i = 0; i < grades.size(); ++i) grades[i].num = int(i) + 1;
}

const GuildMemberRecord* GuildState::member(u32 pid) const { return find_in(members, pid, &GuildMemberRecord::pid); }
const GuildMemberRecord* GuildState::member(const std::string& name) const {
    // An empty name matches nobody. Otherwise a player whose name isn't known yet could be taken
    // for a member whose name is still missing.
    return name.empty() ? nullptr : find_in(members, name, &GuildMemberRecord::name);
}

// ---- What the player may do ----

const GuildMemberRecord* PlayerGuild::me() const { return _state.member(_player.player_name); }

bool PlayerGuild::ho_permesso(int permesso) const {
    const GuildMemberRecord* own = me();
    const auto* grade = own ? find_in(_state.grades, own->grade, &GuildGradeRecord::num) : nullptr;
    // Every bit asked for has to be set: with flags 1, asking for 3 gives 1, which isn't 3, and is
    // refused.
    return grade && (grade->auth_flag & permesso) == permesso;
}

bool PlayerGuild::sono_capo() const {
    const GuildMemberRecord* own = me();
    // Number 0 is ruled out, or a member without a number would be the leader while master_pid is
    // 0 as well.
    return own && own->pid != 0 && own->pid == _state.info.master_pid;
}

std::string PlayerGuild::nome_gilda(u32 guild_id) const {
    const std::string known = _marks.nome(guild_id);
    // The name from the marks goes first; the guild's own record helps out just for the player's
    // own guild. For others the result may be empty.
    return known.empty() && guild_id == _state.info.guild_id ? _state.info.name : known;
}

bool PlayerGuild::ha_gilde_nemiche() const {
    // An enemy counts once its name is known; the zeros are free places.
    return std::ranges::any_of(_state.enemies, [this](u32 enemy) { return enemy != 0 && !nome_gilda(enemy).empty(); });
}

// ---- The guild ----

void PlayerGuild::update_guild_info(const GuildInfoRecord& info) {
    _state.info = info;
    changed.emit();
}

void PlayerGuild::update_money(i64 gold) {
    _state.info.gold = gold;
    changed.emit();
}

void PlayerGuild::aggiorna_exp(int livello, u32 esperienza) {
    _state.info.level = livello;
    _state.info.exp = esperienza;
    changed.emit();
}

void PlayerGuild::forget() {
    _state = {};
    changed.emit();
}

// ---- Its members ----

constexpr size_t MOST = 1000;  // members, and as many wars

// Names come only with somebody's first entry.
void PlayerGuild::update_guild_members(const std::vector<GuildMemberRecord>& members) {
    // A copy, because the name may have to be filled in from the old entry before that one is
    // replaced as a whole. Members the list doesn't mention stay as they were.
    for (GuildMemberRecord news : members) {
        auto* known = find_in(_state.members, news.pid, &GuildMemberRecord::pid);
        if (known && news.name.empty()) news.name = known->name;
        if (known) *known = news;
        else if (_state.members.size() < MOST) _state.members.push_back(news);
    }
    // Stable, so that members of equal grade keep their order and don't jump about with each
    // update.
    std::ranges::stable_sort(_state.members, {}, &GuildMemberRecord::grade);
    changed.emit();
}

void PlayerGuild::set_member_online(u32 pid, bool online) {
    // Kept by number apart from the members' records, so it holds even if it comes before the
    // member's entry, and replacing that entry doesn't lose it.
    if (online) _state.online.insert(pid);
    else _state.online.erase(pid);
    changed.emit();
}

template <class Change> void PlayerGuild::change_member(u32 pid, Change change) {
    // The change is made before the sorting, which may move the member elsewhere and must see a
    // new grade. An unknown number changes nothing, but changed is emitted all the same.
    if (auto* member = find_in(_state.members, pid, &GuildMemberRecord::pid)) change(*member);
    std::ranges::stable_sort(_state.members, {}, &GuildMemberRecord::grade);
    changed.emit();
}

void PlayerGuild::rename_member(u32 pid, const std::string& name) {
    change_member(pid, [&](GuildMemberRecord& member) { member.name = name; });
}

void PlayerGuild::cambia_grado_membro(u32 pid, int grado) {
    change_member(pid, [=](GuildMemberRecord& member) { member.grade = grado; });
}

void PlayerGuild::cambia_generale_membro(u32 pid, bool generale) {
    change_member(pid, [=](GuildMemberRecord& member) { member.general = generale; });
}

void PlayerGuild::rimuovi_membro(u32 pid) {
    const GuildMemberRecord* own = me();
    // When it is the player himself, everything is forgotten and left is emitted after changed, so
    // its listeners find the state already empty. own points into that state and mustn't be used
    // after forget().
    if (own && own->pid == pid) {
        forget();
        return left.emit();
    }
    std::erase_if(_state.members, [pid](const GuildMemberRecord& member) { return member.pid == pid; });
    _state.online.erase(pid);
    changed.emit();
}

// ---- What each grade is called, and may do ----

template <class Change> void PlayerGuild::change_grade(int grade, Change change) {
    // Grades are neither added nor removed here; a number that isn't known is passed over.
    if (auto* known = find_in(_state.grades, grade, &GuildGradeRecord::num)) change(*known);
    changed.emit();
}

void PlayerGuild::update_grades(const std::vector<GuildGradeRecord>& grades) {
    for (const GuildGradeRecord& news : grades)
        if (auto* known = find_in(_state.grades, news.num, &GuildGradeRecord::num)) *known = news;
    changed.emit();
}

void PlayerGuild::update_grade_name(int grade, const std::string& name) {
    change_grade(grade, [&](GuildGradeRecord& known) { known.name = name; });
}

void PlayerGuild::update_grade_auth(int grade, u8 auth_flag) {
    change_grade(grade, [=](GuildGradeRecord& known) { known.auth_flag = auth_flag; });
}

// ---- Its board, its skills and its wars ----

void PlayerGuild::update_comments(const std::vector<GuildCommentRecord>& comments) {
    _state.comments = comments;
    changed.emit();
}

void PlayerGuild::update_skill_info(const GuildSkillsRecord& skills) {
    _state.skills = skills;
    changed.emit();
}

void PlayerGuild::update_war(const GuildWarRecord& war) {
    auto* known = find_in(_state.wars, war.guild_opp, &GuildWarRecord::guild_opp);
    // A war is known by its opponent, so further news about the same guild reuses the entry. Once
    // there are 1000, a new opponent gets none.
    if (!known && _state.wars.size() < MOST) known = &_state.wars.emplace_back();
    // This news has no score of its own to give, so the one reached so far is carried over into
    // the new record.
    if (known) *known = {war.guild_self, war.guild_opp, war.type, war.state, known->score};

    u32* shown = find_in(_state.enemies, war.guild_opp);
    // The end of a war frees the opponent's place by setting it to 0, and the search for a free
    // one below can find it again.
    if (war.state == GuildWarRecord::IS_OVER && shown) *shown = 0;
    u32* free = find_in(_state.enemies, u32(0));
    // A guild already shown isn't entered twice, and without a free place it is left out, though
    // its war stays in the list. With enemies 5, 0, 0 a war against 8 gives 5, 8, 0.
    if (war.state == GuildWarRecord::RUNS && !shown && free) *free = war.guild_opp;
    changed.emit();
}

// Both guilds have to match, and a score for a war that isn't known is dropped, not stored for
// later.
void PlayerGuild::update_war_score(u32 guild_self, u32 guild_opp, int score) {
    for (GuildWarRecord& war : _state.wars)
        if (war.guild_self == guild_self && war.guild_opp == guild_opp) war.score = score;
}
