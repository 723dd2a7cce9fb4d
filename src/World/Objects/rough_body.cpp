#include "src/World/Objects/rough_body.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

RoughBody::RoughBody(const Mesh& mesh) {
    constexpr float ALONG = 32;
    const Vec3 size = mesh.box.size();
    _corner = mesh.box.low;
    _side = std::max({size.x, size.y, size.z, 1e-3f}) / ALONG;
    _count = glm::floor(size / _side) + 1.0f;
    _filled.resize(size_t(_count.x * _count.y * _count.z));

    for (const Surface& surface : mesh.surfaces) {
        const bool leaves = !surface.uv2.empty();  // all corners lie on the middle, see foglie_alberi.glsl
        const auto corner = [&](int number) -> size_t {
            return surface.indices.empty() ? size_t(number) : surface.indices[size_t(number)];
        };
        for (int i = 0; i < 3 * surface.triangles(); i += 3) {
            const Vec3 a = surface.positions[corner(i)], b = surface.positions[corner(i + 1)];
            fill_triangle(a, b, surface.positions[corner(i + 2)]);
            if (!leaves || a != b) continue;
            const float reach = glm::length(surface.uv2[corner(i)]) / 2;
            for (const Vec3& aside : {Vec3(reach, 0, 0), Vec3(0, reach, 0), Vec3(0, 0, reach)})
                fill(a + aside), fill(a - aside);
        }
    }
}

size_t RoughBody::cube_at(Vec3 place) const {
    const Vec3 cube = glm::clamp(glm::floor(place), Vec3(0), _count - 1.0f);
    return size_t((cube.z * _count.y + cube.y) * _count.x + cube.x);
}

void RoughBody::fill(Vec3 point) { _filled[cube_at((point - _corner) / _side)] = true; }

void RoughBody::fill_triangle(Vec3 a, Vec3 b, Vec3 c) {
    const float longest = std::max({glm::distance(a, b), glm::distance(b, c), glm::distance(c, a)});
    const int steps = 1 + int(1.5f * longest / _side);
    for (int i = 0; i <= steps; ++i)
        for (int j = 0; i + j <= steps; ++j) fill(a + ((b - a) * float(i) + (c - a) * float(j)) / float(steps));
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
