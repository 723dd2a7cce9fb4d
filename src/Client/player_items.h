// What the player's character owns, as the server tells it: the one table that every window reads.
//
//     if (const ItemRecord* weapon = gc.items.at({ItemPlace::worn, 4})) ...
//     gc.items.changed.connect(this, [this](ItemCell cell) { if (cell.place == ItemPlace::bag) show(cell.number); });
//
// It outlives the windows: a map is left with all of them, and the next ones find here what they missed.
#pragma once

#include <compare>
#include <functional>
#include <map>

#include "engine/core/signal.h"
#include "src/Services/item_record.h"

enum class ItemPlace { bag, worn, companion, belt };

struct ItemCell {
    static constexpr int BAG_CELLS = 360;  // what he wears has the numbers after these, when the server tells of it

    ItemPlace place = ItemPlace::bag;
    int number = 0;  // within its place, from 0 on
    friend auto operator<=>(const ItemCell&, const ItemCell&) = default;
};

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
    std::map<ItemCell, ItemRecord> _items;
};
