// How many things of a kind the player has, in all stacks together.
//
//     if (count_of(gc.items, ItemPlace::bag, 27001) >= 5) ...
#pragma once

#include <algorithm>
#include <limits>

#include "src/Player/player_items.h"

inline int count_of(const PlayerItems& items, ItemPlace place, int vnum) {
    i64 count = 0;
    for (const ItemCell cell : items.filled(place))
        if (items.vnum_at(cell) == vnum) count += std::max(1, items.at(cell)->count);
    return int(std::min<i64>(count, std::numeric_limits<int>::max()));
}
