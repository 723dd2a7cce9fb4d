// What a shop of one's own costs the player, and the most that he may ask for a ware.
#pragma once

#include "engine/core/numbers.h"

namespace OwnShopPrices {

inline constexpr i64 SETTING_UP = 2'000'000, ANOTHER_DAY = 20'000'000;
inline constexpr i64 HIGHEST_PRICE = 9'999'999'999'999;

}  // namespace OwnShopPrices
