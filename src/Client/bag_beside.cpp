#include "src/Client/bag_beside.h"

#include <algorithm>

#include "src/Client/game_client.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Touch/mobile_hud.h"

void open_bag_beside(GameClient& gc, DraggableWindow& window) {
    if (!gc.inventory_ui) return;
    gc.inventory_ui->open_beside(Ref<Control>(window));
    window.move_to_end();
    if (!gc.mobile_hud) return;
    gc.mobile_hud->watch_windows();  // it makes the bag as large as fingers need it
    constexpr float RIM = 12, SMALLEST = 0.6f, LARGEST = 1.3f;
    Control& bag = *gc.inventory_ui->child<Panel>();
    const float bag_end = gc.mobile_hud->windows_end();
    bag.place = Place{.parent_point = {0, 0.5f}, .own_point = {1, 0.5f}, .offset = {bag_end, 0}};
    bag.pivot = Vec2(1, 0.5f);

    const float bag_width = bag.wanted_size().x * bag.scale;
    const Vec2 room = {bag_end - bag_width - 2 * RIM, screen.size.y - 2 * RIM};
    const Vec2 fitting = room / window.wanted_size();
    window.place = Place{.parent_point = {0, 0.5f}, .own_point = {0, 0.5f}, .offset = {RIM, 0}};
    window.pivot = Vec2(0, 0.5f);
    window.scale = std::clamp(std::min(fitting.x, fitting.y), SMALLEST, LARGEST);
}
