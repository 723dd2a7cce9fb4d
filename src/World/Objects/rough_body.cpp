#include "src/World/Objects/rough_body.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace {

// All corners of a leaf lie on its middle, and the second picture place tells how far they reach, see
// foglie_alberi.glsl.
float reach_of_leaves(const Surface& surface) {
    constexpr float DENSE = 0.3f;  // part of the way to the corners; beyond one sees between them
    const bool leaves = !surface.uv2.empty() && surface.indices.size() > 1 &&
                        surface.positions[surface.indices[0]] == surface.positions[surface.indices[1]];
    return leaves ? DENSE * glm::length(surface.uv2[surface.indices[0]]) : 0;
}

}  // namespace

RoughBody::RoughBody(const Mesh& mesh) {
    constexpr float ALONG = 32;
    float reach = 0;
    for (const Surface& surface : mesh.surfaces) reach = std::max(reach, reach_of_leaves(surface));
    const Vec3 size = mesh.box.size() + 2 * reach;
    if (mesh.box.empty() || !std::isfinite(glm::length(size))) return;
    _corner = mesh.box.low - reach;
    _side = std::max({size.x, size.y, size.z, 1e-3f}) / ALONG;
    _count = glm::floor(size / _side) + 1.0f;
    _filled.assign(size_t(_count.x * _count.y * _count.z), false);
    for (const Surface& surface : mesh.surfaces) {
        if (const float leaf = reach_of_leaves(surface); leaf > 0)
            for (const Vec3& middle : surface.positions) fill_cube(middle, leaf);
        else fill_triangles(surface);
    }
}

// In broken models places may be no numbers: in this order they are compared as if they were 0.
size_t RoughBody::cube_at(Vec3 place) const {
    const Vec3 cube = glm::min(glm::max(Vec3(0), glm::floor(place)), _count - 1.0f);
    return size_t((cube.z * _count.y + cube.y) * _count.x + cube.x);
}

void RoughBody::fill(Vec3 point) { _filled[cube_at((point - _corner) / _side)] = true; }

void RoughBody::fill_cube(Vec3 middle, float reach) {
    const int steps = int(std::ceil(reach / _side));
    for (int x = -steps; x <= steps; ++x)
        for (int y = -steps; y <= steps; ++y)
            for (int z = -steps; z <= steps; ++z) fill(middle + Vec3(x, y, z) * (reach / float(steps)));
}

void RoughBody::fill_triangles(const Surface& surface) {
    const auto corner = [&](int number) {
        return surface.positions[surface.indices.empty() ? size_t(number) : surface.indices[size_t(number)]];
    };
    for (int i = 0; i < 3 * surface.triangles(); i += 3) {
        const Vec3 a = corner(i), to_b = corner(i + 1) - a, to_c = corner(i + 2) - a;
        const float longest = std::max({glm::length(to_b), glm::length(to_c), glm::distance(to_b, to_c)});
        if (!std::isfinite(longest)) continue;
        const int steps = 1 + int(1.5f * longest / _side);
        for (int j = 0; j <= steps; ++j)
            for (int k = 0; j + k <= steps; ++k) fill(a + (to_b * float(j) + to_c * float(k)) / float(steps));
    }
}

bool RoughBody::meets(Vec3 from, Vec3 to) const {
    constexpr float STEP = 0.7f;  // of a cube
    const Vec3 begin = (from - _corner) / _side, way = (to - from) / _side;
    float enters = 0, leaves = 1;  // the part of the way that lies within the box
    for (int axis = 0; axis < 3; ++axis) {
        const float slope = std::abs(way[axis]) < 1e-6f ? 1e-6f : way[axis];
        const float one = -begin[axis] / slope, other = (_count[axis] - begin[axis]) / slope;
        enters = std::max(enters, std::min(one, other));
        leaves = std::min(leaves, std::max(one, other));
    }
    const float step = STEP / std::max(glm::length(way), STEP);
    for (float part = enters; part < leaves; part += step)
        if (_filled[cube_at(begin + way * part)]) return true;
    return false;
}
