// Draws the bonuses of a player's items anew, once a second, until they are as he wants them. They lie in cells of
// their own meanwhile, and beside them the scrolls that this uses up.
//
//     drawing_of(player).start(0, {first, second});
//     if (drawing_of(player).cells[0].runs) ...
#pragma once

#include "practice/service/service.h"

namespace practice {

class BonusDrawing : public Node {
public:
    static constexpr int CELLS = 6, SCROLLS = 5;  // the last cell
    static constexpr u32 SCROLL = 602;

    explicit BonusDrawing(Player& its_player);

    using Wish = std::array<ItemBonus, 5>;  // those without a type may be anything
    struct Cell {
        bool runs = false, done = false;
        std::array<Wish, 2> wanted = {};  // either will do
    };
    std::array<Cell, CELLS> cells;

    void start(int cell, const std::array<Wish, 2>& wanted);
    void stop(int cell);
    void draw(int cell);  // once

private:
    bool fetch_scrolls();
    void tell();

    Player& _player;
};

BonusDrawing& drawing_of(Player& player);

// The bonuses that such an item can get, and how high. Empty: none.
const std::map<u32, u32>& possible_bonuses(const WorldFile& world, const ItemKind& kind);

}  // namespace practice
