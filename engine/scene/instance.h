// One of many places at which the same mesh is drawn.
#pragma once

#include "engine/core/geometry.h"

struct Instance {
    Mat4 place = Mat4(1);
    Vec4 color = Vec4(1);  // multiplies the material's as amounts of light
    Vec4 custom = {};      // whatever the material's shader makes of it
    int first_bone = -1;   // only the DrawList sets it, see add_bones()
};
