#include "engine/scene/occluder.h"

#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>

std::vector<Vec4> Occluder::hidden_from(Vec3 eye) const {
    const Mat4 place = world_transform();
    const Vec3 middle = place[3];
    const glm::mat3 axes = glm::inverseTranspose(glm::mat3(place));
    std::vector<Vec4> planes;
    const auto add = [&](Vec3 inwards, Vec3 point) {
        const Vec3 normal = glm::normalize(inwards);
        planes.emplace_back(normal, -glm::dot(normal, point));
    };
    const auto corner = [&](Vec3 signs) { return Vec3(place * Vec4(signs * size * 0.5f, 1)); };

    // 1: the eye sees the side towards which that axis points; -1: the one across; 0: none of both.
    Vec3 seen = {};
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.0f, 1.0f}) {
            Vec3 signs = {1, 1, 1};
            signs[axis] = side;
            const Vec3 outwards = axes[axis] * side;
            if (glm::dot(eye - corner(signs), outwards) <= 0) continue;
            seen[axis] = side;
            add(-outwards, corner(signs));
        }
    if (planes.empty()) return planes;

    // An edge is part of the outline if the eye sees one of its two sides, and not the other.
    for (int along = 0; along < 3; ++along) {
        const int first = (along + 1) % 3, second = (along + 2) % 3;
        for (const float a : {-1.0f, 1.0f})
            for (const float b : {-1.0f, 1.0f}) {
                if ((seen[first] == a) == (seen[second] == b)) continue;
                Vec3 from, to;
                from[first] = to[first] = a, from[second] = to[second] = b;
                from[along] = -1, to[along] = 1;
                Vec3 across = glm::cross(corner(from) - eye, corner(to) - eye);
                if (glm::dot(across, middle - eye) < 0) across = -across;
                add(across, eye);
            }
    }
    return planes;
}
