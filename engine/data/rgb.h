// Colours as painters and tables of a game write them, from 0 to 255.
//
//     constexpr Color GOLD = rgb(255, 215, 76);
#pragma once

#include "engine/core/geometry.h"

constexpr Color rgb(float red, float green, float blue, float alpha = 255) {
    return {red / 255, green / 255, blue / 255, alpha / 255};
}
