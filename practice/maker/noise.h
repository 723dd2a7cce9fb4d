// Chance that is smooth, and the same every time: hills, stains, the edges of lakes.
//
//     noise(at / 40.0f, seed)         // from -1 to 1, changing over some 40 metres
//     layered_noise(at / 40.0f, seed) // the same with finer and finer detail
//
// With a period, the pattern repeats after so many units on both axes: pictures that fit to themselves. While `turn`
// goes from 0 to 1, it changes and comes back.
#pragma once

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"

namespace practice {

float noise(Vec2 at, u32 seed, int period = 0, float turn = 0);
float layered_noise(Vec2 at, u32 seed, int period = 0, int layers = 5);

float chance(glm::ivec2 cell, u32 seed, int period = 0);  // from 0 to 1, another in each cell

float smooth_step(float from, float to, float value);  // 0 at `from`, 1 at `to`, whichever is larger

}  // namespace practice
