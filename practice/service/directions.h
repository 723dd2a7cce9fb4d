// Ways over the ground, seen from above.
#pragma once

#include <cmath>

#include "engine/core/geometry.h"

namespace practice {

inline Vec2 towards(float radians) { return {std::cos(radians), std::sin(radians)}; }  // 1 long

inline Vec2 turned(Vec2 way, float radians) {
    const Vec2 ahead = towards(radians);
    return {ahead.x * way.x - ahead.y * way.y, ahead.y * way.x + ahead.x * way.y};
}

}  // namespace practice
