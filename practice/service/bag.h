// Cells with items in them: what a character carries, and what it and its account keep elsewhere.
//
//     Bag& bag = character.bag;           // behind its cells lies what the character wears
//     if (const auto cell = bag.place_for(potion)) bag.put(*cell, potion);
//
// Pages have 5 by 9 cells. Tall items also cover the cells below the one that they are in.
#pragma once

#include <map>
#include <optional>

#include "practice/service/world_file.h"

namespace practice {

struct Item {
    Item() = default;
    Item(const ItemKind* its_kind, u32 how_many = 1)
        : kind(its_kind),
          count(how_many),
          sockets(its_kind ? its_kind->sockets : Sockets()),
          bonuses(its_kind ? its_kind->bonuses : Bonuses()) {}

    const ItemKind* kind = nullptr;
    u32 count = 1;
    Sockets sockets = {};
    Bonuses bonuses = {};

    bool joins(const Item& other) const {
        return kind == other.kind && sockets == other.sockets && bonuses == other.bonuses;
    }
    Item part(u32 how_many) const;
};

class Bag {
public:
    static constexpr int WIDTH = 5, CELLS = 360;
    static int worn(WearSlot slot) { return CELLS + slot; }

    enum Room { CELLS_BELOW_EACH_OTHER, PLACES };  // in a place, things are as tall as they like
    // Only one of CELLS has room for what is worn.
    explicit Bag(int cells = CELLS, Room room = CELLS_BELOW_EACH_OTHER) : _cells(cells), _room(room) {}

    const Item* at(int cell) const;
    void put(int cell, const Item& item) { _items[cell] = item; }
    void remove(int cell, u32 count);

    bool fits(const ItemKind& kind, int cell, int moved_from = -1) const;  // that one cell will be empty
    // Where it can be added: to others of its kind if there is room, else in the first free cell.
    std::optional<int> place_for(const Item& item) const;
    std::optional<int> cell_with(const ItemKind& kind) const;  // the first one that isn't worn
    const std::map<int, Item>& items() const { return _items; }

private:
    int height(const ItemKind& kind) const { return _room == PLACES ? 1 : kind.height; }

    int _cells;
    Room _room;
    std::map<int, Item> _items;  // by cell
};

}  // namespace practice
