// What a character carries: the cells of the bag, and behind them what it wears.
//
// The bag has pages of 5 by 9 cells. Tall items also cover the cells below the one that they are in.
#pragma once

#include <map>
#include <optional>

#include "practice/service/world_file.h"

namespace practice {

struct Item {
    const ItemKind* kind = nullptr;
    u32 count = 1;
};

class Bag {
public:
    static constexpr int CELLS = 360;
    static int worn(WearSlot slot) { return CELLS + slot; }

    const Item* at(int cell) const;
    void put(int cell, Item item) { _items[cell] = item; }
    void remove(int cell, u32 count);

    bool fits(const ItemKind& kind, int cell, int moved_from = -1) const;  // that one cell will be empty
    // Where it can be added: to others of its kind if there is room, else in the first free cell.
    std::optional<int> place_for(const Item& item) const;
    std::optional<int> cell_with(const ItemKind& kind) const;  // the first one that isn't worn
    const std::map<int, Item>& items() const { return _items; }

private:
    std::map<int, Item> _items;  // by cell
};

}  // namespace practice
