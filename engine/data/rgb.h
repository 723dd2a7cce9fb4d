// Colours as painters and tables of a game write them, from 0 to 255, and what lies between two.
//
//     constexpr Color GOLD = rgb(255, 215, 76);
//     label.color = mixed(GREY, GOLD, 0.25f);  // a quarter of the way to gold
#pragma once

#include "engine/core/geometry.h"

constexpr Color rgb(float red, float green, float blue, float alpha = 255) {
    return {red / 255, green / 255, blue / 255, alpha / 255};
}

constexpr Color mixed(Color from, Color to, float part) {
    const auto mix = [part](float a, float b) { return a + (b - a) * part; };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}
