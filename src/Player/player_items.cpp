/*
 * Keeps the item table and reports the cells that change. Writes end in tell, which first checks
 * the carried stack against the table and then emits the cell.
 */
#include "src/Player/player_items.h"

#include <utility>

#include "engine/core/find.h"

const ItemRecord* PlayerItems::at(ItemCell cell) const { return find_in(_items, cell); }

int PlayerItems::vnum_at(ItemCell cell) const {
    const ItemRecord* item = at(cell);
    return item ? item->vnum : 0;
}

std::vector<ItemCell> PlayerItems::filled(ItemPlace place) const {
    std::vector<ItemCell> cells;
    for (auto item = _items.lower_bound({place, 0}); item != _items.end() && item->first.place == place; ++item)
        cells.push_back(item->first);
    return cells;
}

void PlayerItems::put(ItemCell cell, ItemRecord item) {
    _items[cell] = std::move(item);
    tell(cell);
}

void PlayerItems::change(ItemCell cell, const std::function<void(ItemRecord& item)>& change_it) {
    change_it(_items[cell]);
    tell(cell);
}

void PlayerItems::remove(ItemCell cell) {
    if (_items.erase(cell)) tell(cell);
}

void PlayerItems::empty(ItemPlace place) {
    // filled returns a copy of the keys, so erasing from the map can't disturb this loop.
    for (const ItemCell cell : filled(place)) remove(cell);
}

void PlayerItems::forget() {
    while (!_items.empty()) empty(_items.begin()->first.place);
}

void PlayerItems::tell(ItemCell cell) {
    const ItemRecord* item = at(cell);
    // Carrying 5 from a cell that now holds 3 ends here, before listeners hear of the cell.
    if (in_hand && in_hand->from == cell && (!item || item->count < in_hand->count)) in_hand.reset();
    changed.emit(cell);
}
