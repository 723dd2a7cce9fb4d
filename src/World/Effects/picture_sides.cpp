/*
 * Works out the two sides of a particle's picture for each way of showing it: towards the eye,
 * upright, flat or along its flight.
 */
#include "src/World/Effects/picture_sides.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/scene/space.h"

// Turns x towards y: at 90 degrees (1, 0, 0) becomes (0, 1, 0).
PictureSides PictureSides::turned(float degrees) const {
    if (degrees == 0) return *this;
    const float sine = std::sin(glm::radians(degrees)), cosine = std::cos(glm::radians(degrees));
    const auto turn = [&](Vec3 v) { return Vec3(v.x * cosine - v.y * sine, v.y * cosine + v.x * sine, v.z); };
    return {turn(x), turn(y)};
}

PictureSides facing_eye(const EyeAxes& eye, float angle) {
    if (angle == 0) return {eye.right, eye.up};
    const float sine = std::sin(angle), cosine = std::cos(angle);  // clockwise, as it is seen
    return {eye.right * cosine - eye.up * sine, eye.up * cosine + eye.right * sine};
}

// At angle 0 x points up; the smallest other angle already gives -y and x instead.
PictureSides upright(const EyeAxes& eye, float angle) {
    const Vec3 x = {0, 0, 1}, y = unit(glm::cross(x, Vec3(eye.ahead.x, eye.ahead.y, 0)));
    if (angle == 0) return {x, y};
    const float sine = std::sin(angle), cosine = std::cos(angle);
    return {x * -sine - y * cosine, y * -sine + x * cosine};
}

// At a quarter turn x is (0, -1, 0) and y is (1, 0, 0).
PictureSides lying(float angle) {
    const float sine = std::sin(angle), cosine = std::cos(angle);
    return {{cosine, -sine, 0}, {sine, cosine, 0}};
}

PictureSides along_way(const EyeAxes& eye, Vec3 way) {
    const float length = glm::length(way);
    // The logarithm tames fast particles: a way of 1 gives about 1.7, one of 100 about 5.6.
    // Without a way, x points up.
    const Vec3 x = length > 0 ? way * ((1 + std::log(1 + length)) / length) : Vec3(0, 0, 1);
    return {x, unit(glm::cross(x, eye.ahead))};
}
