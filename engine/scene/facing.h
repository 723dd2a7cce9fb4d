// How things turn towards whoever looks at them.
#pragma once

#include "engine/scene/space.h"

enum class Facing {
    own,      // not at all
    eye,      // flat on the picture
    upright,  // about the vertical only, like a falling drop or a far tree
};

// The place without its turn, as someone at `eye` is to see it.
Mat4 turned_to(const Mat4& eye, const Mat4& place, Facing facing);
