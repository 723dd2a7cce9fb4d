// The shaman who goes along with the player and blesses him, as the server tells of him. What he wears is in gc.items,
// at ItemPlace::companion.
//
//     if (gc.companion->summoned) ...
//     gc.companion.changed.connect(this, &ShamanoUI::show);
//     gc.companion.change([](CompanionState& his) { his.summoned = true; });
#pragma once

#include <algorithm>
#include <array>
#include <string>

#include "engine/core/changes.h"

struct CompanionSkill {
    int level = 0;
    int use = 0;          // 0: he uses it; the server wants to hear the same number when the player changes that
    double ready_at = 0;  // on the game's clock
    int grade() const { return level < 20 ? 0 : std::min(level / 10 - 1, 3); }  // 1 a master's, 2 a grand master's
};

struct CompanionState {
    static constexpr std::array SKILLS = {94, 95, 96, 109, 110, 111};

    bool exists = false;
    bool summoned = false;
    std::string name = {};
    int sex = 0;  // 0: male
    int intelligence = 0;
    int level = 0;
    i64 exp = 0, next_exp = 0;
    int skill_points = 0;
    std::array<CompanionSkill, SKILLS.size()> skills = {};  // in the order of SKILLS
};

class PlayerCompanion {
public:
    const CompanionState* operator->() const { return &_state; }
    const CompanionState& operator*() const { return _state; }
    Changes changed;

    // ---- What the server tells ----
    template <class Change> void change(Change change_it) {
        change_it(_state);
        changed.emit();
    }
    void forget() {  // the next character has another one
        change([](CompanionState& his) { his = {}; });
    }

private:
    CompanionState _state;
};
