/*
 * Builds meshes out of surfaces, and makes the surfaces of simple bodies. A Mesh checks its arrays
 * and measures its box while it is constructed; the buffers on the graphics card follow one
 * surface at a time, when they are asked for. The bodies are bent sheets: their functions give
 * add_sheet() a formula that turns a place on a grid into a position and a normal.
 */
#include "engine/scene/mesh.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <numbers>
#include <stdexcept>

#include "engine/render/surface_buffers.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;

void check(const Surface& surface) {
    const size_t count = surface.positions.size();
    // A missing array fits too. Ten vertices with 4 bones each need 40 entries in both bones and
    // weights.
    const auto fits = [count](const auto& array, size_t per_vertex = 1) {
        return array.empty() || array.size() == count * per_vertex;
    };
    if (!fits(surface.normals) || !fits(surface.tangents) || !fits(surface.uv) || !fits(surface.uv2) ||
        !fits(surface.colors) || !fits(surface.bones, surface.bones_per_vertex) ||
        !fits(surface.weights, surface.bones_per_vertex) || surface.bones.size() != surface.weights.size())
        throw std::invalid_argument("a surface whose arrays have different lengths");
    if (std::ranges::any_of(surface.indices, [count](u32 index) { return index >= count; }))
        throw std::invalid_argument("a triangle with a corner that isn't there");
}

Box box_around(const std::vector<Surface>& surfaces) {
    Box box;
    for (const Surface& surface : surfaces) {
        check(surface);
        for (const Vec3& point : surface.positions) box.add(point);
    }
    return box;
}

// Adds a sheet of columns x rows quads; `point` gives the position and the normal at a part of its width and height.
template <class Point> void add_sheet(Surface& surface, int columns, int rows, Point point) {
    // A surface may hold other sheets already, so the indices count from the first new vertex.
    const u32 first = static_cast<u32>(surface.positions.size());
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const Vec2 uv = {float(column) / columns, float(row) / rows};
            const auto [position, normal] = point(uv);
            surface.positions.push_back(position);
            surface.normals.push_back(normal);
            surface.uv.push_back(uv);
        }
    const u32 width = columns + 1;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            // Counter-clockwise when u runs to the right and v down. With 2 columns a row has 3
            // vertices, so the first quad becomes 0, 3, 1 and 1, 3, 4.
            const u32 corner = first + row * width + column;
            surface.indices.insert(surface.indices.end(), {corner, corner + width, corner + 1});
            surface.indices.insert(surface.indices.end(), {corner + 1, corner + width, corner + width + 1});
        }
}

using Point = std::pair<Vec3, Vec3>;  // position and normal

}  // namespace

// The box is taken from the member, as the argument has been moved away by then; `surfaces` must
// stay declared before it. _buffers gets its full length here, so references into it stay valid.
Mesh::Mesh(std::vector<Surface> mesh_surfaces)
    : surfaces(std::move(mesh_surfaces)), box(box_around(surfaces)), _buffers(surfaces.size()) {}
// Stands here because SurfaceBuffers is complete only in this file, and deleting one needs that.
Mesh::~Mesh() = default;

SurfaceBuffers& Mesh::buffers(size_t surface) const {
    auto& buffers = _buffers[surface];
    if (!buffers) buffers = std::make_unique<SurfaceBuffers>(surfaces[surface]);
    return *buffers;
}

Surface plane_surface(Vec2 size, int parts) {
    Surface surface;
    add_sheet(surface, parts, parts, [size](Vec2 uv) {
        const Vec2 place = (uv - 0.5f) * size;
        return Point({place.x, 0, place.y}, UP);
    });
    return surface;
}

Surface quad_surface(Vec2 size) {
    Surface surface;
    add_sheet(surface, 1, 1, [size](Vec2 uv) {
        return Point({(uv.x - 0.5f) * size.x, (0.5f - uv.y) * size.y, 0}, {0, 0, 1});
    });
    return surface;
}

Surface box_surface(Vec3 size) {
    Surface surface;
    for (int side = 0; side < 6; ++side) {
        // The size is applied after the turn, so size.x stretches along x whichever side it is.
        // The normal is only turned and keeps its length of 1.
        const Quat turn = side < 4 ? turn_y(side * PI / 2) : turn_x(side == 4 ? PI / 2 : -PI / 2);
        add_sheet(surface, 1, 1, [&](Vec2 uv) {
            return Point(turn * Vec3(uv.x - 0.5f, 0.5f - uv.y, 0.5f) * size, turn * Vec3(0, 0, 1));
        });
    }
    return surface;
}

Surface sphere_surface(float radius, int parts) { return capsule_surface(radius, 2 * radius, parts); }

Surface capsule_surface(float radius, float height, int parts) {
    Surface surface;
    const float straight = std::max(0.0f, height / 2 - radius);
    const int rows = parts | 1;  // odd, so that the row in the middle is the straight part
    add_sheet(surface, parts * 2, rows, [&](Vec2 uv) {
        const bool upper = uv.y < 0.5f;
        // With 16 parts there are 17 rows. Vertex rows 0 to 8 go from the top to the upper rim, at
        // 8 / 16 * PI; row 9 has the same angle and begins the lower half. The band between these
        // two is the straight part, which has no height in a sphere.
        const float row = uv.y * rows, down = (upper ? row : row - 1) / (rows - 1) * PI;
        const float round = uv.x * 2 * PI;
        const Vec3 normal = {std::sin(down) * std::sin(round), std::cos(down), std::sin(down) * std::cos(round)};
        return Point(normal * radius + UP * (upper ? straight : -straight), normal);
    });
    return surface;
}

Surface cone_surface(float bottom_radius, float top_radius, float height, int parts) {
    Surface surface;
    // From its top's middle over the rims to its bottom's: how far from the axis, and how high.
    const Vec2 outline[] = {{0, height / 2}, {top_radius, height / 2}, {bottom_radius, -height / 2}, {0, -height / 2}};
    // Neighbouring bands share no vertices, so the rims keep sharp normals.
    for (int band = 0; band < 3; ++band) {
        const Vec2 from = outline[band], way = outline[band + 1] - from;
        if (way == Vec2(0)) continue;  // it ends in a point
        // The way, turned by a quarter, points out of the body. From radius 0 to 1 over a height
        // of 2 the way is (1, -2), which gives (2, 1): outwards and a little up.
        const Vec2 outwards = glm::normalize(Vec2(-way.y, way.x));
        add_sheet(surface, parts, 1, [&](Vec2 uv) {
            const float round = uv.x * 2 * PI;
            const auto turned = [round](Vec2 point) {
                return Vec3(point.x * std::sin(round), point.y, point.x * std::cos(round));
            };
            return Point(turned(from + way * uv.y), turned(outwards));
        });
    }
    return surface;
}
