#include "practice/service/bag.h"

namespace practice {

namespace {

constexpr int WIDTH = 5;
constexpr int PAGE = WIDTH * 9;

bool covers(int cell, int height, int other) {
    const int below = other - cell;
    return below >= 0 && below % WIDTH == 0 && below / WIDTH < height && other / PAGE == cell / PAGE;
}

}  // namespace

const Item* Bag::at(int cell) const {
    const auto found = _items.find(cell);
    return found == _items.end() ? nullptr : &found->second;
}

void Bag::remove(int cell, u32 count) {
    const auto found = _items.find(cell);
    if (found->second.count > count) found->second.count -= count;
    else _items.erase(found);
}

bool Bag::fits(const ItemKind& kind, int cell, int moved_from) const {
    if (cell >= CELLS) return kind.wear && cell == worn(*kind.wear) && !at(cell);
    const int last = cell + (kind.height - 1) * WIDTH;
    if (cell < 0 || last / PAGE != cell / PAGE) return false;
    for (const auto& [taken, item] : _items) {
        if (taken == moved_from || taken >= CELLS) continue;
        if (covers(cell, kind.height, taken) || covers(taken, item.kind->height, cell)) return false;
    }
    return true;
}

std::optional<int> Bag::place_for(const Item& item) const {
    for (const auto& [cell, other] : _items)
        if (cell < CELLS && other.kind == item.kind && other.count + item.count <= item.kind->most) return cell;
    for (int cell = 0; cell < CELLS; ++cell)
        if (fits(*item.kind, cell)) return cell;
    return {};
}

std::optional<int> Bag::cell_with(const ItemKind& kind) const {
    for (const auto& [cell, item] : _items)
        if (cell < CELLS && item.kind == &kind) return cell;
    return {};
}

}  // namespace practice
