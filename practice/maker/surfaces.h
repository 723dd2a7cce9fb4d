// Pictures that the client knows by name wherever one is: the moving surface of water and lava, and the tables by which
// it tints the older maps.
#pragma once

#include "practice/maker/content_folder.h"

namespace practice {

void put_water_frames(const ContentFolder& content);
void put_color_tables(const ContentFolder& content);

}  // namespace practice
