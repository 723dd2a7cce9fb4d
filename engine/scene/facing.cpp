/*
 * Builds a place's axes anew from the eye's, keeping its position and the lengths of its axes;
 * lengths have no sign, so a mirroring is lost.
 */
#include "engine/scene/facing.h"

#include <glm/geometric.hpp>

Mat4 turned_to(const Mat4& eye, const Mat4& place, Facing facing) {
    if (facing == Facing::own) return place;
    Vec3 right = eye[0], up = eye[1], back = eye[2];
    if (facing == Facing::upright) {
        up = UP;
        // With a vertical back the cross product is zero, and normalizing that alone would give
        // NaN.
        right = glm::normalize(glm::cross(up, back) + 1e-6f * right);  // who looks straight down sees it somehow
        back = glm::cross(right, up);
    }
    return {
        Vec4(right * glm::length(Vec3(place[0])), 0),
        Vec4(up * glm::length(Vec3(place[1])), 0),
        Vec4(back * glm::length(Vec3(place[2])), 0),
        place[3],
    };
}
