/*
 * Holds the character's skills as the server last told them, and the time at which each cooldown
 * ends. The levels are copied into SkillDatabase as well, so set_all() and forget() bring both up
 * to date before they emit changed.
 */
#include "src/Client/player_skills.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "src/Services/skill_database.h"

const PlayerSkillEntry& PlayerSkills::operator[](int skill) const {
    // A number out of range, such as -1 or COUNT, gives this default entry, so that callers may
    // ask for any skill.
    static const PlayerSkillEntry NOTHING;
    return skill >= 0 && skill < COUNT ? _skills[size_t(skill)] : NOTHING;
}

// ---- Waiting ----

double PlayerSkills::cooldown_left(int skill) const {
    const auto ends = _cooldowns.find(skill);
    // Cooldowns that are over stay in the map, hence the limit at 0.
    return ends == _cooldowns.end() ? 0 : std::max(0.0, ends->second - now());
}

std::set<int> PlayerSkills::cooling() const {
    std::set<int> skills;
    for (const auto& [skill, ends] : _cooldowns)
        if (ends > now()) skills.insert(skill);
    return skills;
}

void PlayerSkills::start_cooldown(int skill, double seconds) { _cooldowns[skill] = now() + seconds; }

// ---- What the server tells ----

void PlayerSkills::set_all(const std::array<PlayerSkillEntry, COUNT>& skills) {
    _skills = skills;
    _known = true;
    for (int skill = 0; skill < COUNT; ++skill) SkillDatabase::livelli_pg()[skill] = (*this)[skill].level;
    changed.emit();
}

void PlayerSkills::forget() {
    _skills = {};
    _known = false;
    _cooldowns.clear();
    SkillDatabase::livelli_pg().clear();
    changed.emit();
}
