// Who hits whom, and how hard.
//
//     if (victim(player, vid, 3 * METRE)) strike(player, vid);
#pragma once

#include <functional>

#include "practice/service/actors.h"

namespace practice {

constexpr float TOLERANCE = 4 * METRE;  // the client sees everybody a moment later, and beasts a stride behind

// As the other one sees it. Clients attack whoever is of another kingdom at a click, so where one lives in peace, as in
// the village and in a party, nobody seems to have any: 0.
int kingdom_of(const Player& player, const Player& seen_by);

// Null: he can't attack that one. The log has a line about it, unless both only stand where peace reigns.
const Actor* victim(Player& player, u32 vid, float reach);

int blow(const Player& player);                 // how hard one is
void strike(Player& player, u32 vid);           // a plain blow, as luck has it
void hit(Player& player, u32 vid, int damage);  // a monster or another player

// What flies leaves the hand some time after the motion began. Both as in practice/effects, where one sees it.
struct Missile {
    double leaves;  // seconds
    float speed;
};
constexpr Missile BOW_SHOT = {0.5, 28 * METRE}, SPELL = {0.66, 20 * METRE};

// Whoever has left by then isn't hit.
void launch(const Player& player, const Actor& at, Missile what, std::function<void(Player& by, u32 vid)> arrives);

}  // namespace practice
