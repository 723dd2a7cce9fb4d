/*
 * Draws the ground in blocks cut from the height picture. A block knows its box from the start,
 * but makes its mesh when it is first seen and drops it after a time out of sight. The mesh keeps
 * cells with one gentle cover apart from the others, so that both parts can be drawn with
 * different materials, chosen by distance. A group tests many blocks with one box; it asks for
 * them if that is seen, and otherwise tells them that they weren't.
 */
#include "src/World/Ground/terrain_block.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>

#include "engine/core/tree.h"
#include "engine/render/draw_list.h"
#include "engine/render/surface_buffers.h"
#include "src/World/Ground/fine_tiles.h"

namespace {

constexpr double KEPT = 20;  // seconds since it was last seen

}  // namespace

TerrainBlock::TerrainBlock(terrain_block options) : LiveVisual3D(std::move(options)) {
    const Image& heights = ground->heightmap_img;
    // The last corner, not the last cell: n cells need n + 1 corners, and the picture's last pixel
    // is the limit.
    _last = glm::min(first + CELLS, glm::ivec2(heights.width, heights.height) - 1);
    const float cell = ground->cell();
    for (int z = first.y; z <= _last.y; ++z) {
        const auto row = heights.numbers().subspan(size_t(z) * size_t(heights.width));
        // The box comes straight from the heights, so a block can be tested against the view
        // without a mesh.
        const auto [low, high] = std::ranges::minmax(row.subspan(size_t(first.x), size_t(_last.x - first.x + 1)));
        _box.add(Vec3(float(first.x) * cell, low, float(z) * cell));
        _box.add(Vec3(float(_last.x) * cell, high, float(z) * cell));
    }
}

std::shared_ptr<const Mesh> TerrainBlock::make_mesh() const {
    const Image& image = ground->heightmap_img;
    const std::span<const f32> heights = image.numbers();
    const float cell = ground->cell();
    const auto height = [&](int x, int z) {
        // Neighbours beyond the block are still read, so normals at its border fit the ground next
        // to it. At the picture's edge the outermost height is repeated.
        x = std::clamp(x, 0, image.width - 1), z = std::clamp(z, 0, image.height - 1);
        return heights[size_t(z) * size_t(image.width) + size_t(x)];
    };

    Surface surface;
    for (int z = first.y; z <= _last.y; ++z)
        for (int x = first.x; x <= _last.x; ++x) {
            const Vec2 place = Vec2(x, z) * cell;
            surface.positions.push_back({place.x, height(x, z), place.y});
            // The normal leans downhill: with 3 on the left, 1 on the right and cells of 2 metres,
            // x is 2 and y is 4.
            const Vec3 slope = {height(x - 1, z) - height(x + 1, z), 2 * cell, height(x, z - 1) - height(x, z + 1)};
            surface.normals.push_back(glm::normalize(slope));
            surface.uv.push_back(place);
        }

    // Cut from the first corner to the one across, as everybody works out heights.
    const u32 columns = u32(_last.x - first.x), rows = u32(_last.y - first.y), width = columns + 1;
    std::vector<u32> even, others;
    for (u32 row = 0; row < rows; ++row)
        for (u32 column = 0; column < columns; ++column) {
            // With 2 columns, width is 3; the first cell has corners 0, 1, 3 and 4 and gives the
            // triangles 0 3 4 and 0 4 1.
            const u32 a = row * width + column, b = a + 1, c = a + width, d = c + 1;
            const auto gentle = [&](u32 corner) { return surface.normals[corner].y >= STEEP; };
            const bool is_even = one_cover(first + glm::ivec2(column, row)) && gentle(a) && gentle(b) && gentle(c) &&
                                 gentle(d);
            std::vector<u32>& list = is_even ? even : others;
            list.insert(list.end(), {a, c, d, a, d, b});
        }
    // Counts indices, not cells: 8 even cells make 48. The even ones must come first in the list,
    // since the split marks where the others begin.
    surface.split = int(even.size());
    surface.indices = std::move(even);
    surface.indices.insert(surface.indices.end(), others.begin(), others.end());
    return ::make_mesh({std::move(surface)});
}

bool TerrainBlock::one_cover(glm::ivec2 cell) const {
    if (!tiles) return false;
    // Tiles along one cell: 512 tiles over 257 heights make 2. With fewer tiles than cells this is
    // 0, the loops don't run, and the last line answers false.
    const glm::ivec2 each = glm::ivec2(tiles->width, tiles->height) /
                            (glm::ivec2(ground->heightmap_img.width, ground->heightmap_img.height) - 1);
    for (int z = cell.y * each.y; z < (cell.y + 1) * each.y; ++z)
        for (int x = cell.x * each.x; x < (cell.x + 1) * each.x; ++x)
            if (tiles->bytes[size_t(z) * size_t(tiles->width) + size_t(x)] >= NEAR_BORDER) return false;
    return each.x > 0 && each.y > 0;
}

void TerrainBlock::stay_unseen() const {
    if (_mesh && now() - _seen_at > KEPT) _mesh = nullptr;
}

void TerrainBlock::add_to(DrawList& list) const {
    const Mat4& place = list.place_of(*this);
    if (!list.sight.frustum.sees(place * Vec4(_box.centre(), 1), _box.radius())) return stay_unseen();
    _seen_at = now();
    if (!_mesh) _mesh = make_mesh();
    const auto add = [&](const Material& look, int part = 0) { list.add(*_mesh, 0, look, {.place = place}, part); };
    if (list.sight.casting) return add(*looks.whole);
    // Takes away the block's position only, which brings the eye into the box's space as long as
    // the block is neither turned nor scaled.
    const Vec3 eye = list.sight.eye - Vec3(place[3]);
    const Material &even = look_from(eye, true), &other = look_from(eye, false);
    // The same material for both parts, as when the block is far away, needs one draw instead of
    // two.
    if (&even == &other) return add(even);
    const Surface& surface = _mesh->surfaces[0];
    if (*surface.split > 0) add(even, SurfaceBuffers::FIRST_PART);
    if (*surface.split < int(surface.indices.size())) add(other, SurfaceBuffers::OTHER_PART);
}

const Material& TerrainBlock::look_from(Vec3 eye, bool even) const {
    const Vec3 nearest = glm::clamp(eye, _box.low, _box.high);
    // The corner across from the eye, axis by axis: for a box from 0 to 64 and an eye at -10, the
    // nearest point is 0 and the farthest 64, so the distances are 10 and 74.
    const Vec3 farthest = glm::mix(_box.low, _box.high, glm::lessThan(eye, _box.centre()));
    if (glm::distance(eye, nearest) >= AFAR_ENDS) return *looks.afar;
    // Reached when some of the block is nearer than AFAR_ENDS. If its farthest corner lies beyond
    // AFAR_BEGINS, it needs a material that covers the change; otherwise the near ones will do.
    if (glm::distance(eye, farthest) > AFAR_BEGINS) return even ? *looks.even : *looks.whole;
    return even ? *looks.near_and_even : *looks.near;
}

// Holds plain pointers, so the blocks must outlive the group. Their boxes are joined as they
// stand, which requires that blocks and group share one origin.
TerrainGroup::TerrainGroup(std::vector<TerrainBlock*> blocks)
    : Visual3D(terrain_group{.name = "Gruppo"}), _blocks(std::move(blocks)) {
    for (TerrainBlock* block : _blocks) {
        _box.add(block->box().low);
        _box.add(block->box().high);
        block->leave_list();
    }
}

void TerrainGroup::add_to(DrawList& list) const {
    const bool seen = list.sight.frustum.sees(list.place_of(*this) * Vec4(_box.centre(), 1), _box.radius());
    for (const TerrainBlock* block : _blocks) {
        // Passed on even when the whole group is out of sight, because a block drops its old mesh
        // in that call.
        if (seen) list.ask(*block);
        else block->stay_unseen();
    }
}
