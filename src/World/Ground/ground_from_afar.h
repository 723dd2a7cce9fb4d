// The ground as one sees it from far away, where no blade can be told from the next: its layers go over into each
// other, ridges are light and gullies dark. A pixel covers two metres.
#pragma once

#include "src/World/Ground/terrain_data.h"

Color mean_color(const Image& picture);

Image ground_from_afar(const TerrainData& ground, const std::vector<Color>& layers);  // with the colour of each
