// What one can win at the fortune wheel.
#pragma once

#include <algorithm>

// A prize is a number and a count, and two are equal when both agree. Rarity follows from the
// number alone: 72018 is SUPER_RARE, 72016 RARE, an unlisted one COMMON.
struct WheelPrize {
    int vnum = 0;
    int count = 1;
    friend bool operator==(const WheelPrize&, const WheelPrize&) = default;

    enum Rarity { COMMON, RARE, SUPER_RARE };
    Rarity rarity() const {
        constexpr int RARI[] = {72016, 73350, 80051, 55400, 38052};
        constexpr int SUPER_RARI[] = {85004, 55033, 72018};
        if (std::ranges::count(SUPER_RARI, vnum)) return SUPER_RARE;
        return std::ranges::count(RARI, vnum) ? RARE : COMMON;
    }
};
