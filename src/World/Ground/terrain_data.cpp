/*
 * Finds the ground's height between its stored points, on the two flat triangles that each cell is
 * cut into.
 */
#include "src/World/Ground/terrain_data.h"

#include <glm/common.hpp>

float TerrainData::height_at(Vec2 x_and_z) const {
    if (heightmap_img.empty()) return 0;
    const std::span<const f32> points = heightmap_img.numbers();
    const glm::ivec2 last = {heightmap_img.width - 1, heightmap_img.height - 1};
    const Vec2 part = glm::clamp((x_and_z - Vec2(base_x, base_z)) / Vec2(width, depth), 0.0f, 1.0f);
    const Vec2 place = part * Vec2(last);
    const glm::ivec2 here = place, next = glm::min(here + 1, last);
    const Vec2 d = place - Vec2(here);
    const auto point = [&](int x, int z) { return points[size_t(z) * size_t(heightmap_img.width) + size_t(x)]; };

    // Cells are cut from their first corner to the one across.
    const float first = point(here.x, here.y), across = point(next.x, next.y);
    // At d = (0.25, 0.75) side is the point at lower x and higher z. With first 10, side 14 and
    // across 20, the height is 10 + 0.25 * 6 + 0.75 * 4 = 14.5.
    const float side = d.x <= d.y ? point(here.x, next.y) : point(next.x, here.y);
    const float height = d.x <= d.y ? first + d.x * (across - side) + d.y * (side - first)
                                    : first + d.x * (side - first) + d.y * (across - side);
    return height * alt_scale + alt_offset;
}
