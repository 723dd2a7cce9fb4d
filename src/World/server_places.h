// How the server counts: centimetres on the ground, and degrees that grow from +z towards +x.
//
//     actor.rotation = turn_as_told(5 * p.direction);
#pragma once

#include <cmath>
#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

#include "engine/core/numbers.h"
#include "engine/scene/space.h"
#include "src/Services/metre.h"

// The world's x and z.
inline Vec2 place_as_told(u32 x, u32 y) { return {float(double(x) / METRE), float(double(y) / METRE)}; }
struct ToldPlace {
    int x, y;
};
inline ToldPlace place_to_tell(Vec3 place) {
    constexpr float FARTHEST = 2e9f;  // servers may put somebody further away than the numbers reach
    const Vec2 told = glm::clamp(from_above(place) * METRE, -FARTHEST, FARTHEST);
    return {int(told.x), int(told.y)};
}

// The turn around the vertical axis, from 0 to 360 degrees.
inline float rot_velmo_da_server(float gradi) {
    const float turn = std::fmod(180 + gradi, 360.0f);
    return turn < 0 ? turn + 360 : turn;
}
inline Quat turn_as_told(float gradi) { return turn_y(glm::radians(rot_velmo_da_server(gradi))); }

// In steps of 5 degrees, from 0 to 71. Who was turned by as much is told to stand so, not a rounding error further.
inline int direction_to_tell(Vec3 facing) {
    constexpr float ROUNDING = 0.01f;
    const float degrees = glm::degrees(std::atan2(facing.x, facing.z)) + ROUNDING;
    return int(degrees < 0 ? degrees + 360 : degrees) / 5 % 72;
}
