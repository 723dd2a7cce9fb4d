// What the player pays for his companion, as the windows tell him before the server takes it.
#pragma once

#include <algorithm>

#include "engine/core/numbers.h"

inline i64 grand_master_cost(int skill_level) {  // of the next lesson, from level 30 on
    constexpr i64 COSTS[] = {
        500'000,
        1'000'000,
        2'000'000,
        3'000'000,
        5'000'000,
        7'500'000,
        12'000'000,
        15'000'000,
        20'000'000,
        25'000'000};
    return COSTS[std::clamp(skill_level - 30, 0, 9)];
}

inline i64 export_cost(int level) {  // 0: not known
    constexpr i64 COSTS[] = {
        50'000,
        250'000,
        1'000'000,
        2'500'000,
        7'500'000,
        15'000'000,
        30'000'000,
        50'000'000,
        100'000'000,
        250'000'000};
    return level > 99 ? 0 : COSTS[std::max(level - 1, 0) / 10];
}

inline int points_of_reset(int skill_level) { return std::min(skill_level, 17); }  // that come back
