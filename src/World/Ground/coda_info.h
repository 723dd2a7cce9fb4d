// A short notice above the head of the player's own character: why something can't be done just now. A new one takes
// the place of the last.
//
//     _coda_info(player, "CANNOT_SKILL_NEED_TARGET");
#pragma once

#include <string_view>

class Player;

void _coda_info(Player& player, std::string_view chiave);
