// The maps whose zone has a name for the player.
#pragma once

#include <string>

// The key of its text among the game's: "MAP_A2" for "map_a2" and "map_a2_new". Empty: it has none.
std::string zone_name_key(const std::string& map);
