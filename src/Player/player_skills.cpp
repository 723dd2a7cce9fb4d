#include "src/Player/player_skills.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "src/Services/skill_database.h"

const PlayerSkillEntry& PlayerSkills::operator[](int skill) const {
    static const PlayerSkillEntry NOTHING;
    return skill >= 0 && skill < COUNT ? _skills[size_t(skill)] : NOTHING;
}

// ---- Waiting ----

double PlayerSkills::cooldown_left(int skill) const { return std::max(0.0, value_in(_cooldowns, skill).ends - now()); }

double PlayerSkills::cooldown_over(int skill) const {
    const auto [began, ends] = value_in(_cooldowns, skill);
    return ends <= now() ? 1 : (now() - began) / (ends - began);
}

std::set<int> PlayerSkills::cooling() const {
    std::set<int> skills;
    for (const auto& [skill, cooldown] : _cooldowns)
        if (cooldown.ends > now()) skills.insert(skill);
    return skills;
}

void PlayerSkills::start_cooldown(int skill, double seconds) { _cooldowns[skill] = {now(), now() + seconds}; }

// What the server says of one that has just begun was meant for the last one.
void PlayerSkills::end_cooldown(int skill) {
    constexpr double ON_THE_WAY = 1;
    const auto cooldown = _cooldowns.find(skill);
    if (cooldown != _cooldowns.end() && now() - cooldown->second.began > ON_THE_WAY) _cooldowns.erase(cooldown);
}

// ---- What the server tells ----

void PlayerSkills::set_all(const std::array<PlayerSkillEntry, COUNT>& skills) {
    _skills = skills;
    _known = true;
    for (int skill = 0; skill < COUNT; ++skill) SkillDatabase::livelli_pg()[skill] = (*this)[skill].level;
    changed.emit();
}

// The waits stay: the server counts on while he is away.
void PlayerSkills::forget() {
    _skills = {};
    _known = false;
    SkillDatabase::livelli_pg().clear();
    changed.emit();
}
