// A tree that is far away: its pictures, as one sees it from all around, on a single card.
//
//     auto [picture, card] = tree_from_afar({{wood, bark}, {leaves, twigs, 0.5f}});
//
// It is painted without the graphics card, while the tree is read.
#pragma once

#include <vector>

#include "engine/data/image.h"
#include "engine/scene/mesh.h"

struct PaintedPart {
    const Surface& surface;  // with second picture places: leaves, see Shaders/foglie_alberi.glsl
    Image look = {};
    float cut_at = 0;  // less opaque points are left out
};
inline constexpr int TREE_SIDES = 4;  // half of the way around: from the other side it is their mirror image
struct TreeFromAfar {
    Image picture = {};  // of all sides in a row, from that of its +z on, as Shaders/foglie_alberi.glsl reads them
    Surface card = {};   // like one of the leaves, but as large as the tree
};
TreeFromAfar tree_from_afar(const std::vector<PaintedPart>& parts);
