// A sixth and a seventh bonus for an item: what they take, and how likely they are.
#pragma once

namespace FurtherBonuses {

inline constexpr int MATERIAL_MAX_COUNT = 10, SUPPORT_MAX_COUNT = 5;
inline constexpr int PERCENT_OF_MATERIAL = 2;  // of each

int get_material_vnum(int livello);  // for items of that level; 0: there is none
int percent_of_support(int vnum);    // of each; 0: it doesn't help

}  // namespace FurtherBonuses
