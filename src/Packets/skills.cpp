// Skills, and the quickslots that hold them.
#include "src/Client/Play/quickslots.h"
#include "src/Client/Play/skill_use.h"
#include "src/Client/game_client.h"
#include "src/Client/window_ids.h"
#include "src/Packets/subjects.h"
#include "src/UI/Character/skill_tree_ui.h"

namespace {

struct SkillLevels : Packet<1> {
    struct Skill : Packet<6> {
        u8 grade = at(0);
        u8 level = at(1);
        u32 next_read = at(2);
    };
    std::vector<Skill> skills = pieces<Skill>(1, PlayerSkills::COUNT);
};
void _handle_skill_level(GameClient& gc, const SkillLevels& p) {
    // One byte of opcode and six for each of 255 skills: 1 + 255 * 6 = 1531.
    constexpr size_t WHOLE = 1531;
    // A shorter packet changes nothing at all. The loop below counts on an entry for every skill.
    if (p.length() < WHOLE) return log_line("Skill level packet too short: %d (need %d)", p.length(), WHOLE);
    std::array<PlayerSkillEntry, PlayerSkills::COUNT> skills;
    for (int skill = 0; skill < PlayerSkills::COUNT; ++skill) {
        const auto& told = p.skills[size_t(skill)];
        const int before = gc.skills[skill].level;
        // Only a rise from a level above 0 is logged, and only when there is a player: 3 to 4 is,
        // 0 to 1 is not. Otherwise the first loading would report every skill.
        if (gc.player() && before > 0 && told.level > before) log_line("Skill %d LEVEL UP", skill);
        skills[size_t(skill)] = {.master_type = told.grade, .level = told.level, .next_read = told.next_read};
    }
    // The whole array is handed over at once, after the loop has compared it with the old levels.
    gc.skills.set_all(skills);
    log_line("Skill levels loaded: %d skills parsed", skills.size());
}

// Of old servers: only the levels.
struct OldSkillLevels : Packet<256> {
    std::array<u8, PlayerSkills::COUNT> levels = at(1);
};
void _handle_old_skill_levels(GameClient& gc, const OldSkillLevels& p) {
    std::array<PlayerSkillEntry, PlayerSkills::COUNT> skills;
    for (size_t skill = 0; skill < skills.size(); ++skill) {
        // The old packet has no grade and no next reading time. Starting from the present entry
        // keeps both, and only the level is replaced.
        skills[skill] = gc.skills[int(skill)];
        skills[skill].level = p.levels[skill];
    }
    gc.skills.set_all(skills);
    Logger::net("GC_SKILL_LEVEL (old format, 256 byte)");
}

struct SkillCooltimeEnd : Packet<2> {
    u8 skill = at(1);
};
void _handle_skill_cooltime(GameClient& gc, const SkillCooltimeEnd& p) {
    log_line("Skill cooltime end: id=%d", p.skill);
    gc.skills.end_cooldown(p.skill);
}

struct SupportSkill : Packet<13> {
    u32 skill = at(1);
    u32 vid = at(5);
    u32 level = at(9);
};
// Support skills of an actor are only logged. Nothing in gc changes.
void _handle_support_skill(GameClient&, const SupportSkill& p) {
    log_line("[Skill] support skill %d of VID=%d, level %d", p.skill, p.vid, p.level);
}

struct SkillGroup : Packet<2> {
    u8 group = at(1);
};
void _handle_change_skill_group(GameClient& gc, const SkillGroup& p) {
    Logger::net("GC_CHANGE_SKILL_GROUP group=%d", p.group);
    // The group must be stored before the two calls below, because the skill tree reads it when it
    // hears skills.changed.
    gc._skill_group = p.group;
    gc.quickslots.show_all();  // the same places hold other skills now,
    gc.skills.changed.emit();  // and others can be learned
}

// ---- Quickslots ----

struct QuickslotAdd : Packet<5> {
    u8 slot = at(1);
    u8 type = at(2);  // of a QuickslotEntry
    u16 value = at(3);
};
void _handle_quickslot_add(GameClient& gc, const QuickslotAdd& p) { gc.quickslots.set(p.slot, {p.type, p.value}); }

struct QuickslotDel : Packet<2> {
    u8 slot = at(1);
};
// Deleting is setting an empty entry, so it takes the same path as adding.
void _handle_quickslot_del(GameClient& gc, const QuickslotDel& p) { gc.quickslots.set(p.slot, {}); }

struct QuickslotSwap : Packet<3> {
    u8 a = at(1);
    u8 b = at(2);
};
void _handle_quickslot_swap(GameClient& gc, const QuickslotSwap& p) { gc.quickslots.swap(p.a, p.b); }

// The window is named by its member in Windows, with K as its key, and needs no function of its
// own.
const WindowId SKILL_TREE = {"skills", Key::k, &Windows::skill_tree_ui};

}  // namespace

// Ties the skill tree to the player's skills and points, and sends his wish to raise a skill to
// gc.skill_use.
void SkillTreeUI::wire(GameClient& gc) {
    set_race(gc._player_race);
    set_skill_data(gc.skills);
    // Reads points and group anew at each call, so one function answers both signals below.
    const auto show = [this, &gc] { set_skill_points(gc.points[POINT_SKILL], gc._skill_group); };
    // The signals tell only of later changes, so the present state is shown once by hand.
    show();
    gc.skills.changed.connect(this, show);
    // Skill points may change while the skills stay the same, so the points are followed too.
    gc.points.status_changed.connect(this, show);
    skill_levelup.connect(&gc.skill_use, &SkillUse::_on_skill_levelup);
}

// Two opcodes bring skill levels, the old one and the new one, and both end in
// gc.skills.set_all().
const PacketSubject SKILLS = {
    {GC_QUICKSLOT_ADD, _handle_quickslot_add},
    {GC_QUICKSLOT_DEL, _handle_quickslot_del},
    {GC_QUICKSLOT_SWAP, _handle_quickslot_swap},
    {GC_SKILL_LEVEL_OLD, _handle_old_skill_levels},
    {GC_SKILL_COOLTIME_END, _handle_skill_cooltime},
    {GC_SKILL_LEVEL_NEW, _handle_skill_level},
    {GC_SKILL_GROUP, _handle_change_skill_group},
    {GC_SUPPORT_SKILL, _handle_support_skill},
};
