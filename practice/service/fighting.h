// Who hits whom, and how hard.
//
//     if (Monster* monster = victim(player, vid, 3 * METRE)) strike(player, *monster);
#pragma once

#include <functional>

#include "practice/service/actors.h"

namespace practice {

constexpr float TOLERANCE = 3 * METRE;  // the client sees everybody a moment later

int blow(const Player& player);
Monster* victim(Player& player, u32 vid, float reach);  // null, with a line in the log: it can't be attacked

void strike(Player& player, Monster& monster);
void strike(Player& player, Player& other, float reach);

// What flies leaves the hand some time after the motion began. Both as in practice/effects, where one sees it.
struct Missile {
    double leaves;  // seconds
    float speed;
};
constexpr Missile BOW_SHOT = {0.5, 28 * METRE}, SPELL = {0.66, 20 * METRE};

// Whoever has left by then isn't hit.
void launch(const Player& player, const Monster& at, Missile what, std::function<void(Player&, Monster&)> arrives);

}  // namespace practice
