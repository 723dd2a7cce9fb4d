// What one hears on a map, from a list like this one; metres and seconds:
//
//     "sounds": [
//         {"file": "sound/ambience/lake.wav", "at": [415, 402, 24], "radius": 130, "full": 0.5},
//         {"file": "sound/ambience/birds.wav", "at": [512, 514, 30], "radius": 60, "every": [12, 30]}
//     ]
//
// The last number of a place is its height. The first plays on and on, at full strength up to half of its radius; the
// second now and then, after the shorter time at least.
#pragma once

#include "engine/files/json.h"
#include "practice/service/world_file.h"

namespace practice {

Json sounds_of(const MapKind& map, const Json& description);

}  // namespace practice
