// The graphics card can be reached as long as the window is open. What lives longer, such as the models that a game
// keeps to its end, was freed with the window and has to leave it alone.
#pragma once

#include <string_view>

#include "engine/core/numbers.h"

bool card_there();

// Whether the processor does its work, as `platform.graphics` tells: then every pixel costs.
bool drawn_by_processor(std::string_view graphics);

// What the game keeps on it, in bytes.
struct CardMemory {
    i64 textures = 0;
    i64 buffers = 0;
    int things = 0;  // how many textures and surfaces
};
inline CardMemory card_memory;
