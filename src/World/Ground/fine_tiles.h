// The borders between a ground's layers run along the edges of its tiles, a metre each. A shader may bend them; where
// that costs too much, smaller tiles do it as well. Those near a border are marked: the shader only looks closer there.
#pragma once

#include "engine/data/image.h"

inline constexpr u8 NEAR_BORDER = 128;  // is added to the tile

Image fine_tiles(const Image& tiles, int parts);  // so many of each tile, both ways

// As large as they are, for a shader that bends borders by up to two tiles.
Image marked_tiles(Image tiles);
