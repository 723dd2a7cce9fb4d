// What the player's character owns, as the server tells it: the one table that every window reads.
//
//     if (const ItemRecord* weapon = gc.items.at({ItemPlace::worn, 4})) ...
//     gc.items.changed.connect(this, [this](ItemCell cell) { if (cell.place == ItemPlace::bag) show(cell.number); });
//
// It outlives the windows: a map is left with all of them, and the next ones find here what they missed.
#pragma once

#include <functional>
#include <map>

#include "engine/core/signal.h"
#include "src/Services/item_cell.h"
#include "src/Services/item_record.h"

class PlayerItems {
public:
    const ItemRecord* at(ItemCell cell) const;  // null: it is empty
    int vnum_at(ItemCell cell) const;           // 0: it is empty

    Signal<void(ItemCell cell)> changed;

    // ---- What the server tells ----
    void put(ItemCell cell, ItemRecord item);
    void change(ItemCell cell, const std::function<void(ItemRecord& item)>& change_it);  // also of an empty one
    void remove(ItemCell cell);
    void empty(ItemPlace place);
    void forget();  // the next character owns other things

private:
    void take_away(const std::function<bool(ItemCell cell)>& chosen);

    std::map<ItemCell, ItemRecord> _items;
};
