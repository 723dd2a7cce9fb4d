// The borders between a ground's layers run along the edges of its tiles, a metre each. A shader may bend them; where
// that costs too much, smaller tiles do it as well.
#pragma once

#include "engine/data/image.h"

Image fine_tiles(const Image& tiles, int parts);  // so many of each tile, both ways
