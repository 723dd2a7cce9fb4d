// Sparks, glows and numbers, in the client's form. practice/effects/kinds.json says how each kind looks in white,
// effects.json which one the client gets for each of its paths:
//
//     "d:/orvu work/effect/etc/click/click.mse": {"kind": "ring", "color": [1, 0.88, 0.5], "size": 1.5, "sound": "..."}
//
// with "at" moved by so many centimetres, and "aside" going to the right at so many a second;
// and flights.json what flies when the service says so: "speed" in metres a second, and the colour of its tail.
#pragma once

#include "practice/maker/swings.h"

namespace practice {

void put_effects(const ContentFolder& content, const std::filesystem::path& folder, const Swings& swings);

}  // namespace practice
