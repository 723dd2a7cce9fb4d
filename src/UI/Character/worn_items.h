// What the character wears, each thing in its place. The right button takes it off, and so do two taps.
//
//     add(worn_items(item_grid{.places = {{{42, 40}, {32, 64}}, ...}}, gc.items))  // by wear slot
#pragma once

#include "src/UI/Kit/item_grid.h"

enum class WearSlot { BODY, HEAD, SHOES, WRIST, WEAPON, NECK, EAR, UNIQUE1, UNIQUE2, ARROW, SHIELD };

class WornItems : public ItemGrid {
public:
    WornItems(item_grid look, PlayerItems& items);

private:
    void tap(int slot);
    void take_off(int slot) { _items.use_wanted.emit({ItemPlace::worn, slot}); }

    PlayerItems& _items;
    int _tapped = -1;
    double _tapped_at = 0;
};

inline std::unique_ptr<WornItems> worn_items(item_grid look, PlayerItems& items) {
    return std::make_unique<WornItems>(std::move(look), items);
}
