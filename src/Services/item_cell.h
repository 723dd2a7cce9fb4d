// Where the player's items can lie, and how the server numbers these places. Nobody else knows its numbers:
//
//     if (const auto cell = cell_at(packet.window, packet.cell)) gc.items.remove(*cell);
//     const auto [window, cell] = wire_place({ItemPlace::worn, 4});  // 1 and 364
#pragma once

#include <compare>
#include <optional>

enum class ItemPlace {
    bag,
    worn,     // by wear slot
    storage,  // of the account
    materials,
    books,
    stones,
    change_items,
    costumes,
    mall,  // bought, and not fetched yet
    switchbot,
    companion,  // what he wears
    belt,
    dragon_souls,  // 36 of each of five grades
};

struct ItemCell {
    static constexpr int COLUMNS = 5, ROWS = 9, PAGE = COLUMNS * ROWS;  // of the bag and of every storage
    static constexpr int BAG_PAGES = 8, BAG_CELLS = BAG_PAGES * PAGE;

    ItemPlace place = ItemPlace::bag;
    int number = 0;  // within its place, from 0 on
    friend auto operator<=>(const ItemCell&, const ItemCell&) = default;
};

struct WirePlace {
    int window = 0;  // 0: packets about this place name none
    int cell = 0;
};
WirePlace wire_place(ItemCell cell);
std::optional<ItemCell> cell_at(int window, int cell);  // none: not a place of the player's
