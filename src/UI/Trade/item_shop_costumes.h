// Costumes of the item mall, which come in variants for different races.
//
//     if (ItemShopCostumes::fits(vnum, race)) ...
//     for (const int variant : ItemShopCostumes::varianti(vnum)) ...  // itself among them
//
// What the content doesn't list suits everybody.
#pragma once

#include <optional>
#include <vector>

#include "engine/core/numbers.h"

struct CostumeVariantRow {
    int group = 0;      // the same costume for different races
    u32 race_mask = 0;  // a bit for each race that it suits; 0: all of them
};

namespace ItemShopCostumes {

std::optional<CostumeVariantRow> info(int vnum);
std::vector<int> varianti(int vnum);
bool fits(int vnum, int race);

}  // namespace ItemShopCostumes
