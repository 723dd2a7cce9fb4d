// The server draws the bonuses of an item anew until they are as the player wants them. It does so in six cells; what
// lies in these is in gc.items, at ItemPlace::switchbot.
//
//     gc.switchbot.cells[0].wanted[1][2] = {.type = 4, .value = 12};  // he changes his wishes in place
//     for (const auto& [type, highest] : gc.switchbot.possible(vnum)) ...
#pragma once

#include <array>
#include <map>

#include "engine/core/changes.h"
#include "src/Player/player_items.h"

class Switchbot : public Node {
public:
    static constexpr int CELLS = 6, ALTERNATIVES = 2, BONUSES = 5;

    explicit Switchbot(PlayerItems& items);

    struct Cell {
        bool runs = false;
        bool done = false;  // the item has what was wanted
        // Either of these will do. A bonus without a type may be anything.
        std::array<std::array<ItemBonus, BONUSES>, ALTERNATIVES> wanted = {};
        bool wants_anything() const;
    };
    std::array<Cell, CELLS> cells;
    Changes changed;  // the server has told of all cells

    using Highest = std::map<int, int>;     // value, by type of bonus
    std::map<int, Highest> bonus_sets;      // as the server numbers them
    Highest possible(int vnum) const;       // which bonuses such an item can get; empty: none, or nobody knows
    int highest(int vnum, int type) const;  // 0: it can't get that one
    void forget();                          // the next character has other things

private:
    PlayerItems& _items;
};

int bonus_set_of(int vnum);  // -1: such an item gets none
