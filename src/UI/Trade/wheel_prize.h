// What one can win at the fortune wheel.
#pragma once

#include <algorithm>

#include "engine/core/geometry.h"

// Names a prize by its vnum and count, and derives its rarity and colour from fixed lists of
// vnums.
struct WheelPrize {
    int vnum = 0;
    int count = 1;
    friend bool operator==(const WheelPrize&, const WheelPrize&) = default;

    enum Rarity { COMMON, RARE, SUPER_RARE };
    Rarity rarity() const {
        constexpr int RARI[] = {72018, 72016, 73350, 85004, 55033, 80051, 55400, 38052};
        constexpr int SUPER_RARI[] = {85004, 55033, 72018};
        // This list goes first because its three vnums are in RARI too; asked the other way round,
        // they would come out as RARE.
        if (std::ranges::count(SUPER_RARI, vnum)) return SUPER_RARE;
        return std::ranges::count(RARI, vnum) ? RARE : COMMON;
    }
    static Color color_of(Rarity rarity) {
        constexpr Color COLORI_RARITA[] = {{0.78f, 0.74f, 0.66f}, {0.76f, 0.62f, 0.31f}, {0.96f, 0.84f, 0.54f}};
        return COLORI_RARITA[rarity];
    }
    Color color() const { return color_of(rarity()); }
};
