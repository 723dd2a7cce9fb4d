#include "src/Client/player_items.h"

#include <utility>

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
    change_it(_items[cell]);
    changed.emit(cell);
}

void PlayerItems::remove(ItemCell cell) {
    if (_items.erase(cell)) changed.emit(cell);
}

void PlayerItems::empty(ItemPlace place) {
    const auto before = std::exchange(_items, {});
    for (const auto& [cell, item] : before)
        if (cell.place != place) _items.emplace(cell, item);
    for (const auto& [cell, item] : before)
        if (cell.place == place) changed.emit(cell);
}

void PlayerItems::forget() {
    for (const ItemPlace place : {ItemPlace::bag, ItemPlace::worn, ItemPlace::companion, ItemPlace::belt}) empty(place);
}
