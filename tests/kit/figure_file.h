// Figures for tests and benchmarks, as GLB files: a body of tubes, one around each bone, that walks on the spot.
#pragma once

#include "engine/core/bytes.h"

struct FigureFile {
    int sides = 8;     // of each tube; with 8 of them it has about 3,000 triangles
    bool clip = true;  // "walk", one second
};

// It has 60 bones, stands on its feet, is 1.8 m high and looks along -z.
Bytes figure_file(FigureFile wanted = {});
