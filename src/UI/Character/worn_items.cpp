/*
 * Adds taking off to an item grid: by right button, or on touch screens by a double tap.
 */
#include "src/UI/Character/worn_items.h"

#include <utility>

#include "engine/core/tree.h"
#include "src/UI/Kit/touch_ui.h"

WornItems::WornItems(item_grid look, PlayerItems& items) : ItemGrid(std::move(look)), _items(items) {
    constexpr int RIGHT = 2;
    pressed.connect(this, &WornItems::tap);
    pressed_otherwise.connect(this, [this](int slot, int button) {
        if (button == RIGHT) take_off(slot);
    });
    follow(items, ItemPlace::worn);
}

void WornItems::tap(int slot) {
    constexpr double SOON = 0.4;
    if (!is_touch_ui()) return pick_up(slot);
    const bool twice = slot == _tapped && now() - _tapped_at < SOON;
    // Forgetting the slot after a double tap makes a quick third tap count as a first one again.
    _tapped = twice ? -1 : slot;
    _tapped_at = now();
    if (twice && at(slot)) take_off(slot);
}
