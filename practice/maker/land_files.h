// A map's folder: its ground, water and air, where one can walk, and its picture from above.
#pragma once

#include "practice/maker/grounds.h"
#include "practice/maker/skies.h"
#include "practice/maker/things.h"
#include "practice/service/world_file.h"

namespace practice {

void put_land(
    const ContentFolder& content, const MapKind& map, const Json& description, const Grounds& grounds,
    const Skies& skies, const Things& things
);

}  // namespace practice
