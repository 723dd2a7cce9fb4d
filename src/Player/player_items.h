// What the player's character owns, as the server tells it: the one table that every window reads.
//
//     if (const ItemRecord* weapon = gc.items.at({ItemPlace::worn, 4})) ...
//     for (const ItemCell cell : gc.items.filled(ItemPlace::bag)) count += gc.items.at(cell)->count;
//     gc.items.changed.connect(this, [this](ItemCell cell) { if (cell.place == ItemPlace::bag) show(cell.number); });
//
// It outlives the windows: a map is left with all of them, and the next ones find here what they missed.
//
// What the player does with his items in any of the windows, these tell here too. The controller asks the server for
// it, and the table changes when that has answered.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/core/signal.h"
#include "src/Services/item_cell.h"
#include "src/Services/item_record.h"

// On the way from one cell to another: a stack, or a part of it.
struct CarriedItem {
    ItemCell from;
    int count = 1;
    friend bool operator==(const CarriedItem&, const CarriedItem&) = default;
};

class PlayerItems {
public:
    const ItemRecord* at(ItemCell cell) const;            // null: it is empty
    int vnum_at(ItemCell cell) const;                     // 0: it is empty
    std::vector<ItemCell> filled(ItemPlace place) const;  // the cells with something in them, in order

    Signal<void(ItemCell cell)> changed;

    // ---- What the player does ----
    std::optional<CarriedItem> in_hand;      // picked up with a click, and not put down yet
    Signal<void(ItemCell cell)> use_wanted;  // what is worn comes off, and what can be worn is put on
    Signal<void(const CarriedItem& item, ItemCell to)> move_wanted;
    Signal<void(ItemCell from, ItemPlace to)> send_wanted;             // to wherever there is room for it
    Signal<void(const CarriedItem& item, Vec2 point)> given_to_world;  // let go beside all windows

    // ---- What the server tells ----
    void put(ItemCell cell, ItemRecord item);
    void change(ItemCell cell, const std::function<void(ItemRecord& item)>& change_it);  // also of an empty one
    void remove(ItemCell cell);
    void empty(ItemPlace place);
    void forget();          // the next character owns other things
    int storage_cells = 0;  // that he sees of it; an account may get more

private:
    void tell(ItemCell cell);

    std::map<ItemCell, ItemRecord> _items;
};
