// The ground as one sees it from far away, where no blade can be told from the next: its layers go over into each
// other, ridges are light and gullies dark. A pixel covers two metres.
//
// Of a mountain's layers, "quota" says in which zone they lie: woods (1), rock (2) and peaks (3). Where it is
// steep, nothing but rock is seen below the peaks. Alpha goes softly from 0 below them to 1 on the peaks, so that the
// shader can draw sharp edges between them.
#pragma once

#include "src/World/Ground/terrain_data.h"

inline constexpr int GROUND_ZONES = 3;

Color mean_color(const Image& picture);

Image ground_from_afar(const TerrainData& ground, const std::vector<Color>& layers);  // with the colour of each
