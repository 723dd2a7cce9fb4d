/*
 * Opens the bag next to a window and, where there isn't room for both or fingers are used, puts
 * the window at the left edge and scales it; also passes a window's marks on to the bag.
 */
#include "src/Client/bag_beside.h"

#include <algorithm>

#include "src/Client/game_client.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/uses_bag_items.h"
#include "src/UI/Touch/mobile_hud.h"

void open_bag_beside(GameClient& gc, DraggableWindow& window) {
    constexpr float RIM = 12, SMALLEST = 0.6f, LARGEST = 1.3f;
    if (!gc.inventory_ui) return;
    gc.inventory_ui->open_beside(Ref<Control>(window));
    window.move_to_end();
    const float bag = gc.mobile_hud ? gc.mobile_hud->put_bag_beside(window) : screen.size.x - gc.inventory_ui->width();
    const Vec2 size = window.wanted_size();
    // The right edge of a centred window: 600 wide on a screen of 1280 it ends at 940, so a bag
    // that begins at 940 or later leaves it as it is.
    if (!gc.mobile_hud && (screen.size.x + size.x) / 2 <= bag) return;  // there is room for both
    const Vec2 fitting = Vec2(bag - 2 * RIM, screen.size.y - 2 * RIM) / size;
    window.place = Place{.parent_point = {0, 0.5f}, .own_point = {0, 0.5f}, .offset = {RIM, 0}};
    window.pivot = Vec2(0, 0.5f);
    window.scale = std::clamp(std::min(fitting.x, fitting.y), SMALLEST, gc.mobile_hud ? LARGEST : 1);
}

void show_bag_marks(GameClient& gc, UsesBagItems& window) {
    window.marked_in_bag.connect(&gc, [&gc](int cell, const CellMark& mark) {
        if (gc.inventory_ui) gc.inventory_ui->cells->mark(cell, mark);
    });
}
