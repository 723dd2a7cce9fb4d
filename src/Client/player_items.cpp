/*
 * Holds the items by cell and emits changed once the table is up to date, so that a listener can
 * read the new state at once. Removing from an empty cell emits nothing.
 */
#include "src/Client/player_items.h"

#include <utility>
#include <vector>

const ItemRecord* PlayerItems::at(ItemCell cell) const {
    const auto item = _items.find(cell);
    return item == _items.end() ? nullptr : &item->second;
}

int PlayerItems::vnum_at(ItemCell cell) const {
    const ItemRecord* item = at(cell);
    return item ? item->vnum : 0;
}

void PlayerItems::put(ItemCell cell, ItemRecord item) {
    _items[cell] = std::move(item);
    changed.emit(cell);
}

void PlayerItems::change(ItemCell cell, const std::function<void(ItemRecord& item)>& change_it) {
    // The brackets make a new record if the cell had none, and it stays in the table afterwards.
    change_it(_items[cell]);
    changed.emit(cell);
}

void PlayerItems::remove(ItemCell cell) {
    if (_items.erase(cell)) changed.emit(cell);
}

void PlayerItems::empty(ItemPlace place) {
    take_away([place](ItemCell cell) { return cell.place == place; });
}

void PlayerItems::forget() {
    take_away([](ItemCell) { return true; });
}

void PlayerItems::take_away(const std::function<bool(ItemCell cell)>& chosen) {
    // The cells are collected first, because remove() erases from the map that this loop walks
    // through.
    std::vector<ItemCell> cells;
    for (const auto& [cell, item] : _items)
        if (chosen(cell)) cells.push_back(cell);
    for (const ItemCell cell : cells) remove(cell);
}
