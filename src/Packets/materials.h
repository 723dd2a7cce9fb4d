// What something is made of, as packets name it, and how much of that the player has.
//
//     struct Recipe : Packet<60> {
//         std::vector<NeededItem> needed = pieces<NeededItem>(20, 5);
//     };
//     ui.show(materials(gc.items, p.needed));
#pragma once

#include "engine/net/packet.h"
#include "src/Client/player_items.h"
#include "src/UI/Workshops/workshop.h"

struct NeededItem : Packet<8> {
    u32 vnum = at(0);  // 0: nothing
    u32 count = at(4);
};

inline int owned(const PlayerItems& items, ItemPlace place, int vnum) {
    int sum = 0;
    for (const ItemCell cell : items.filled(place))
        if (items.vnum_at(cell) == vnum) sum += std::max(1, items.at(cell)->count);
    return sum;
}

inline std::vector<Ingredient> materials(const PlayerItems& items, const std::vector<NeededItem>& needed) {
    std::vector<Ingredient> found;
    for (const NeededItem& one : needed) {
        const int vnum = int(one.vnum);
        if (vnum == 0) continue;
        const int in_bag = owned(items, ItemPlace::bag, vnum), kept = owned(items, ItemPlace::materials, vnum);
        found.push_back({.vnum = vnum, .count = int(one.count), .have = in_bag, .have_kept = kept});
    }
    return found;
}
