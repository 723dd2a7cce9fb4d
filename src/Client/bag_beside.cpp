#include "src/Client/bag_beside.h"

#include <algorithm>

#include "src/Client/game_client.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/touch_ui.h"

void open_bag_beside(GameClient& gc, DraggableWindow& window) {
    if (!gc.inventory_ui) return;
    gc.inventory_ui->open_beside(Ref<Control>(window));
    window.move_to_end();
    if (!is_touch_ui()) return;
    constexpr float RIM = 12, SMALLEST = 0.6f, LARGEST = 1.3f;
    const Vec2 room = {screen.size.x - gc.inventory_ui->width() - 2 * RIM, screen.size.y - 2 * RIM};
    const Vec2 fitting = room / window.wanted_size();
    window.place = Place{.parent_point = {0, 0.5f}, .own_point = {0, 0.5f}, .offset = {RIM, 0}};
    window.pivot = Vec2(0, 0.5f);
    window.scale = std::clamp(std::min(fitting.x, fitting.y), SMALLEST, LARGEST);
}
