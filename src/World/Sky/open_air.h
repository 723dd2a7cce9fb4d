// What every world begins with: air, sun, time of day and weather. A map that has a record of its own air replaces the
// looks of these, see ambiente_kalvo.h; on all others they stay.
//
//     put_open_air(world);  // before the world enters the tree: its parts find each other by their names
#pragma once

#include "engine/core/node.h"

void put_open_air(Node& world);

// After an air of its own has ended: as if there had been none. The time of day and the weather have gone on.
void return_to_open_air(Node& world, const std::string& map);
