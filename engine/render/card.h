// The graphics card can be reached as long as the window is open. What lives longer, such as the models that a game
// keeps to its end, was freed with the window and has to leave it alone.
#pragma once

#include <string_view>

bool card_there();

// Whether the processor does its work, as `platform.graphics` tells: then every pixel costs.
bool drawn_by_processor(std::string_view graphics);
