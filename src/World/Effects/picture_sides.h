// Which way a particle shows its picture: where the picture's x and y lead, in the frame of the content.
#pragma once

#include "engine/core/geometry.h"

struct EyeAxes {  // of length 1
    Vec3 right, up, ahead;
};

struct PictureSides {
    Vec3 x, y;
    PictureSides turned(float degrees) const;  // around the vertical axis
};

// Angles turn the picture; they are radians.
PictureSides facing_eye(const EyeAxes& eye, float angle);
PictureSides upright(const EyeAxes& eye, float angle);  // any angle adds a quarter turn
PictureSides lying(float angle);
PictureSides along_way(const EyeAxes& eye, Vec3 way);  // the longer the way, the longer x
