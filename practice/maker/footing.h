// How things stand on uneven ground: what is no higher than a man leans with it, and all else stands upright on its
// lowest corner. What reaches into the earth stays as it is until a corner would come out.
//
//     const Footing footing = footing_on(ground, foot, at, turn);
#pragma once

#include "src/World/Ground/terrain_data.h"

namespace practice {

// The part of a thing that touches the ground: metres from its middle, to the east and to the south.
struct Foot {
    Vec2 low = {}, high = {};
    float depth = 0;  // that it reaches into the earth
    bool leans = false;

    float width() const { return high.x - low.x; }
};

struct Footing {
    float height = 0;  // metres
    Vec2 tilt = {};    // the first two angles of a map's object
};

Footing footing_on(const TerrainData& ground, const Foot& foot, Vec2 at, float turn);

}  // namespace practice
