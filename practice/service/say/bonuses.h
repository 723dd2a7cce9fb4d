// What the service says about the bonuses of items.
#pragma once

#include "practice/service/village/drawing.h"

namespace practice {

namespace say {

Bytes drawing(const std::array<BonusDrawing::Cell, BonusDrawing::CELLS>& cells);
Bytes drawn(int cell, const Item& item);
Bytes bonus_sets(const WorldFile& world);

}  // namespace say

}  // namespace practice
