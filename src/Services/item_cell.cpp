#include "src/Services/item_cell.h"

#include <algorithm>

namespace {

// What is worn lies behind the bag. The belt shares its window with the companion, who is meant when packets name it.
constexpr struct {
    ItemPlace place;
    int window;
    int first = 0;
} PLACES[] = {
    {ItemPlace::worn, 1, ItemCell::BAG_CELLS},
    {ItemPlace::bag, 1},
    {ItemPlace::dragon_souls, 2},
    {ItemPlace::storage, 4},
    {ItemPlace::materials, 6},
    {ItemPlace::books, 7},
    {ItemPlace::stones, 8},
    {ItemPlace::change_items, 9},
    {ItemPlace::costumes, 10},
    {ItemPlace::switchbot, 11},
    {ItemPlace::companion, 13},
    {ItemPlace::belt, 13},
};

}  // namespace

WirePlace wire_place(ItemCell cell) {
    for (const auto& [place, window, first] : PLACES)
        if (place == cell.place) return {window, first + cell.number};
    return {0, cell.number};
}

std::optional<ItemCell> cell_at(int window, int cell) {
    for (const auto& [place, known_window, first] : PLACES)
        if (known_window == window && cell >= first) return ItemCell{place, cell - first};
    return {};
}
