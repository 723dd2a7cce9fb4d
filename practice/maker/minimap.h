// A map from above, with the sun in the upper left: the land, and the roofs and trees on it.
#pragma once

#include "engine/data/image.h"
#include "practice/maker/land.h"
#include "practice/maker/things.h"

namespace practice {

Image draw_minimap(const Land& land, const std::vector<Vec3>& cover_colors, const std::vector<Things::Placed>& things);

}  // namespace practice
