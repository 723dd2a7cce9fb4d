/*
 * Keeps items by the cell of their upper end and works out which cells are free. Cells below an
 * item are not noted anywhere, so fits() compares a new item with each of those already there.
 * place_for() builds on that; put() itself tests nothing, so ask one of them first.
 */
#include "practice/service/bag.h"

namespace practice {

namespace {

constexpr int WIDTH = Bag::WIDTH;
constexpr int PAGE = WIDTH * 9;

// On one page, an item 3 high in cell 7 covers 7, 12 and 17, but not 22.
bool covers(int cell, int height, int other) {
    const int below = other - cell;
    return below >= 0 && below % WIDTH == 0 && below / WIDTH < height && other / PAGE == cell / PAGE;
}

}  // namespace

Item Item::part(u32 how_many) const {
    Item taken = *this;
    taken.count = how_many;
    return taken;
}

const Item* Bag::at(int cell) const {
    const auto found = _items.find(cell);
    return found == _items.end() ? nullptr : &found->second;
}

// The cell must hold something. Taking as many as there are, or more, empties it.
void Bag::remove(int cell, u32 count) {
    const auto found = _items.find(cell);
    if (found->second.count > count) found->second.count -= count;
    else _items.erase(found);
}

bool Bag::fits(const ItemKind& kind, int cell, int moved_from) const {
    // Worn things need a full-sized bag, the slot of their own kind, and nothing in it yet.
    if (cell >= CELLS) return _cells == CELLS && kind.wear && cell == worn(*kind.wear) && !at(cell);
    const int last = cell + (height(kind) - 1) * WIDTH;
    // Two high in cell 41 would end in 46, on the next page, and is refused.
    if (cell < 0 || last >= _cells || last / PAGE != cell / PAGE) return false;
    for (const auto& [taken, item] : _items) {
        if (taken == moved_from || taken >= CELLS) continue;
        // Asked both ways, since either of the two may reach down into the other.
        if (covers(cell, height(kind), taken) || covers(taken, height(*item.kind), cell)) return false;
    }
    return true;
}

std::optional<int> Bag::place_for(const Item& item) const {
    // A stack takes all or nothing: 60 more don't join 150 if 200 is the most.
    for (const auto& [cell, other] : _items)
        if (cell < CELLS && other.joins(item) && other.count + item.count <= item.kind->most) return cell;
    for (int cell = 0; cell < _cells; ++cell)
        if (fits(*item.kind, cell)) return cell;
    return {};
}

std::optional<int> Bag::cell_with(const ItemKind& kind) const {
    for (const auto& [cell, item] : _items)
        if (cell < CELLS && item.kind == &kind) return cell;
    return {};
}

}  // namespace practice
