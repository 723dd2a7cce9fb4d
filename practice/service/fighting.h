// Who hits whom, and how hard.
//
//     if (Monster* monster = victim(player, vid, 3 * METRE)) strike(player, *monster);
#pragma once

#include "practice/service/actors.h"

namespace practice {

constexpr float TOLERANCE = 3 * METRE;  // the client sees everybody a moment later

int blow(const Player& player);
Monster* victim(Player& player, u32 vid, float reach);  // null, with a line in the log: it can't be attacked

void strike(Player& player, Monster& monster);
void strike(Player& player, Player& other, float reach);

}  // namespace practice
