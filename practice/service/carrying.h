// A player's items on the way from one cell to another, in whatever bag or storage of his that is.
//
//     if (!carry(player, {Window::bag, 3}, {Window::storage, 0}, 5)) ...  // it doesn't fit; all lies where it was
//
// Equal things join, as many as there is room for; different ones of the same place change places.
#pragma once

#include "practice/service/actors.h"

namespace practice {

struct Cell {
    Window in = Window::bag;
    int number = 0;
    friend bool operator==(const Cell&, const Cell&) = default;
};

bool carry(Player& player, Cell from, Cell to, u32 count);

}  // namespace practice
