// Rocky peaks as one would cut them out of wood: few large planes, with sharp edges between them.
#pragma once

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"

namespace practice {

// From 0 in the deepest valleys to some 1.8 on the highest tops; large peaks stand 1 apart, with smaller ones on them.
float range_of_peaks(Vec2 at, u32 seed);

}  // namespace practice
