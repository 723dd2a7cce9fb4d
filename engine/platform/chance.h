// Chance, as particles and shaking cameras want it. Whole numbers are platform.random_whole(1, 6).
//
//     const float turn = random_between(-0.5f, 0.5f);
//     say(one_of(GREETINGS));
#pragma once

#include <iterator>

#include "engine/platform/platform.h"

inline float random_between(float from, float to) { return from + (to - from) * static_cast<float>(platform.random()); }

inline bool happens(double share) { return platform.random() < share; }

template <class List> auto one_of(const List& list) {  // which isn't empty
    return list[size_t(platform.random_whole(0, int(std::size(list)) - 1))];
}
