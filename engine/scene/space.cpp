/*
 * Makes turns and directions, grows and moves boxes, and tests spheres against the planes of a
 * camera. An empty Box has its corners the wrong way round, so the first point added becomes both
 * of them.
 */
#include "engine/scene/space.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_access.hpp>
#include <glm/gtc/quaternion.hpp>

Vec3 unit(Vec3 way) {
    const float length = glm::length(way);
    // Dividing by a length of 0 would give NaN.
    return length > 0 ? way / length : Vec3(0);
}

Quat turn_x(float angle) { return glm::angleAxis(angle, Vec3(1, 0, 0)); }
Quat turn_y(float angle) { return glm::angleAxis(angle, Vec3(0, 1, 0)); }
Quat turn_z(float angle) { return glm::angleAxis(angle, Vec3(0, 0, 1)); }

Quat facing(Vec3 direction, Vec3 up) {
    const float length = glm::length(direction);
    if (length < 1e-9f) return {};
    const Vec3 forwards = direction / length;
    // An up along the direction leaves no sideways axis: looking along (0, 1, 0) with UP crosses
    // to 0, so +z takes over.
    if (glm::length(glm::cross(forwards, up)) < 1e-4f) up = std::abs(forwards.z) < 0.9f ? Vec3(0, 0, 1) : Vec3(1, 0, 0);
    return glm::quatLookAt(forwards, up);
}

float Box::radius() const { return glm::length(size()) / 2; }

void Box::add(Vec3 point) {
    low = glm::min(low, point);
    high = glm::max(high, point);
}

void Box::add(const Box& other) {
    low = glm::min(low, other.low);
    high = glm::max(high, other.high);
}

Box Box::moved(const Mat4& transform) const {
    // Otherwise an empty box, whose centre and size both come out as 0, would turn into a point
    // that no longer counts as empty.
    if (empty()) return *this;
    const Vec3 half = size() * 0.5f;
    const Vec3 middle = Vec3(transform * Vec4(centre(), 1));
    // Absolute columns add up to the farthest corner: half sizes (1, 2, 3) turned a quarter about
    // y reach (3, 2, 1).
    const Vec3 reach = glm::abs(Vec3(transform[0])) * half.x + glm::abs(Vec3(transform[1])) * half.y +
                       glm::abs(Vec3(transform[2])) * half.z;
    Box box;
    box.low = middle - reach;
    box.high = middle + reach;
    return box;
}

Frustum::Frustum(const Mat4& camera_to_clip) {
    const Vec4 last = glm::row(camera_to_clip, 3);
    for (int axis = 0; axis < 3; ++axis) {
        planes[2 * axis] = last + glm::row(camera_to_clip, axis);
        planes[2 * axis + 1] = last - glm::row(camera_to_clip, axis);
    }
    // Scales w as well, so that sees compares metres with the radius.
    for (Vec4& plane : planes) plane /= glm::length(Vec3(plane));
}

bool Frustum::sees(Vec3 centre, float radius) const {
    return std::ranges::all_of(planes, [&](const Vec4& plane) {
        return glm::dot(Vec3(plane), centre) + plane.w >= -radius;
    });
}
