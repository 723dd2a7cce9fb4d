// Whom somebody has married, and how fond they are of each other. Both characters know it.
#pragma once

#include "practice/service/service.h"

namespace practice {

Character* partner_of(const Player& player);  // null: he isn't married
void marry(Player& one, Player& other);
void divorce(Player& player);

void recall_marriage(Player& player);  // as he comes into the game
void grow_fond(Player& player);        // a little, while his partner is near

}  // namespace practice
