// What the player's character has learned, as the server tells it, and for which of his skills he still has to wait.
//
//     if (gc.skills[RIDING].level > 10) ...
//     gc.skills.start_cooldown(skill, 12);
//     gc.skills.cooldown_left(skill)  // 11.8, and a little later 0: he can use it again
#pragma once

#include <array>
#include <map>
#include <set>

#include "engine/core/changes.h"

constexpr int SKILL_COMBO = 122;  // makes his chains of blows longer

struct PlayerSkillEntry {
    int master_type = 0;  // the grade, from 2 on a master's
    int level = 0;
    u32 next_read = 0;  // as the server sends it
};

class PlayerSkills {
public:
    static constexpr int COUNT = 255;

    const PlayerSkillEntry& operator[](int skill) const;  // an unknown one has no level
    bool are_known() const { return _known; }             // false: the server hasn't told them yet
    Changes changed;

    double cooldown_left(int skill) const;  // seconds
    double cooldown_over(int skill) const;  // the part that he has waited, from 0 to 1
    std::set<int> cooling() const;          // all for which he has to wait
    void start_cooldown(int skill, double seconds);
    void end_cooldown(int skill);

    // ---- What the server tells ----
    void set_all(const std::array<PlayerSkillEntry, COUNT>& skills);
    void forget();

private:
    std::array<PlayerSkillEntry, COUNT> _skills;
    bool _known = false;
    struct Cooldown {  // on the game's clock
        double began, ends;
    };
    std::map<int, Cooldown> _cooldowns;  // by skill
};
