// Chance, as particles and shaking cameras want it. Whole numbers are platform.random_whole(1, 6).
//
//     const float turn = random_between(-0.5f, 0.5f);
#pragma once

#include "engine/platform/platform.h"

inline float random_between(float from, float to) { return from + (to - from) * static_cast<float>(platform.random()); }
