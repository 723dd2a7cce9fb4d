// Chests, sacks and whatever else holds a surprise.
//
//     if (!kind.holds.empty()) open_chests(player, cell, 1);
#pragma once

#include "practice/service/actors.h"

namespace practice {

// One after the other, as long as there is room in the bag for what is in them.
void open_chests(Player& player, int cell, u32 count);

}  // namespace practice
