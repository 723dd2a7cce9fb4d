// The fortune wheel turns in one of three tiers: the dearer, the better its prizes.
#pragma once

#include <iterator>
#include <string_view>

#include "engine/core/geometry.h"

struct WheelTier {
    std::string_view name;  // the key of its text
    std::string_view rare, super_rare;
    Color color;
    char letter;
};

inline constexpr WheelTier WHEEL_TIERS[] = {
    {"WHEEL_TIER_BRONZE", "5%", "1%", {0.8f, 0.5f, 0.2f}, 'B'},
    {"WHEEL_TIER_SILVER", "10%", "3%", {0.75f, 0.75f, 0.75f}, 'S'},
    {"WHEEL_TIER_GOLD", "20%", "8%", {1, 0.84f, 0}, 'G'},
};

inline const WheelTier* wheel_tier(int number) {  // from 1 on; null: there is none such
    return number >= 1 && number <= int(std::size(WHEEL_TIERS)) ? &WHEEL_TIERS[number - 1] : nullptr;
}
