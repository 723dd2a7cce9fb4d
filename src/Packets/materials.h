// What something is made of, as packets name it.
//
//     struct Recipe : Packet<60> {
//         std::vector<NeededItem> needed = pieces<NeededItem>(20, 5);
//     };
//     ui.show(materials(p.needed));
#pragma once

#include "src/Packets/item_fields.h"
#include "src/UI/Workshops/workshop.h"

struct NeededItem : Packet<8> {
    u32 vnum = at(0);  // 0: nothing
    u32 count = at(4);
};

inline std::vector<Ingredient> materials(const std::vector<NeededItem>& needed) {
    std::vector<Ingredient> found;
    for (const NeededItem& one : needed)
        if (one.vnum != 0) found.push_back({.vnum = int(one.vnum), .count = pieces_in_stack(one.count)});
    return found;
}
