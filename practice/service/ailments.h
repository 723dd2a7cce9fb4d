// What troubles a player for a while: everybody sees it on him, and he has a picture of it on his screen.
//
//     suffer(player, POISON, 12);  // seconds
//     poison(player, 12);          // and it hurts
#pragma once

#include "practice/service/actors.h"

namespace practice {

constexpr int POISON = 3;  // clients know ailments by these bits

inline bool suffers(const Player& player, int ailment) { return player.affects >> ailment & 1; }
void suffer(Player& player, int ailment, int seconds);
void recover_from(Player& player, int ailment);
void recover_from_all(Player& player);
void poison(Player& player, int seconds);  // who has some already gets no more

}  // namespace practice
