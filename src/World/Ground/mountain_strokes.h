// How woods and cliffs are painted that lie so far away that nothing else is drawn there. The picture covers WIDE
// metres each way, and repeats.
//
// Red says how bright a tree is at that point, and green how far that lies above its foot, as a part of TALLEST: so the
// shader can let a wood end with whole trees. Blue says how bright the rock is, and alpha how far its side is turned
// aside: 0.5 not at all.
#pragma once

#include "engine/data/image.h"

namespace mountain_strokes {

inline constexpr float WIDE = 170, TALLEST = 16;

Image picture(bool near);  // near: its rocks stand less than 400 metres away

}  // namespace mountain_strokes
