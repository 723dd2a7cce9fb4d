// One of the character's own windows at a time, as large as there is room for it.
#include <algorithm>

#include "src/Client/game_client.h"
#include "src/UI/Character/character_status_ui.h"
#include "src/UI/Character/equipment_ui.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Character/skill_tree_ui.h"
#include "src/UI/Display/system_menu.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/UI/Social/messenger_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/UI/Touch/mobile_hud.h"

namespace {

constexpr float SCALA_FINESTRA_MAX = 1.6f;
constexpr float SCALA_FINESTRA_MIN_TOCCO = 1.2f;  // a smaller one had better cover the map

constexpr float BESIDE_MAP = 10;
constexpr const char* CROSS = "MobileClose";

std::vector<DraggableWindow*> managed_windows(const Windows& windows) {
    return {
        windows.inventory_ui,
        windows.equipment_ui,
        windows.character_status_ui,
        windows.skill_tree_ui,
        windows.settings_ui,
        windows.system_menu,
        windows.messenger_ui,
    };
}

void add_cross(DraggableWindow& window, Control& board) {
    constexpr float SIDE = 48, INWARDS = 2;  // on the screen
    Ref<Button> cross = board.child<Button>(CROSS);
    if (!cross)
        cross = board.add(button{
            .name = CROSS,
            .style = Kalvo2Ui::pulsante_sub("close_button_0"),
            .focusable = false,
            .pressed = {&window, [&window] { window.hide_window(); }},
        });
    cross->place = pinned({1, 0}, Vec2(-INWARDS, INWARDS) / *board.scale);
    cross->min_size = Vec2(SIDE) / *board.scale;
    cross->move_to_end();
}

}  // namespace

bool MobileHUD::finestra_aperta() const { return is_shown(_finestra_attiva); }

// Of several that have just opened the last one stays.
void MobileHUD::watch_windows() {
    DraggableWindow* newest = nullptr;
    for (DraggableWindow* window : managed_windows(gc))
        if (window && window->visible && window != _finestra_attiva) newest = window;
    if (!newest) {
        if (!finestra_aperta()) _finestra_attiva = nullptr;
        else if (is_made_anew(_finestra_attiva->shown_board())) fit(*_finestra_attiva);
        return;
    }
    for (DraggableWindow* window : managed_windows(gc))
        if (window && window->visible && window != newest) window->hide_window();
    _finestra_attiva = *newest;
    fit(*newest);
}

// Some fill themselves only once they are open, or show pages of different sizes.
bool MobileHUD::is_made_anew(const Control& board) const {
    return board.wanted_size() != _fitted_size || !board.child(CROSS);
}

float MobileHUD::windows_end() const {
    float end = rect_minimappa().position.x;
    const auto buttons = gc.mobile_controls ? gc.mobile_controls->group("menu") : std::nullopt;
    const bool at_the_right = buttons && buttons->position.x > screen.size.x / 2;  // unless the player has moved them
    if (at_the_right) end = std::min(end, buttons->position.x);
    return end - BESIDE_MAP;
}

void MobileHUD::fit(DraggableWindow& window) {
    constexpr float SMALLEST = 4;
    Control& board = window.shown_board();
    _fitted_size = board.wanted_size();
    if (std::min(_fitted_size.x, _fitted_size.y) <= SMALLEST) return;  // nothing to see yet
    const auto scale_in = [this](Rect room, float most) {
        return std::min({room.size.x / _fitted_size.x, room.size.y / _fitted_size.y, most});
    };
    Rect room = _area;
    Rect beside_map = room;
    beside_map.size.x = rect_minimappa().position.x - BESIDE_MAP - room.position.x;
    float scale = scale_in(beside_map, SCALA_FINESTRA_MAX);
    if (scale < SCALA_FINESTRA_MIN_TOCCO) scale = scale_in(room, SCALA_FINESTRA_MIN_TOCCO);
    else room = beside_map;

    const float half = _fitted_size.x * scale / 2;
    Vec2 middle = room.position + room.size / 2.0f;
    middle.x = std::max(std::min(middle.x, windows_end() - half), _area.position.x + half);
    board.place = Place{.own_point = Vec2(0.5f), .offset = middle};
    board.pivot = Vec2(0.5f);
    board.scale = scale;
    add_cross(window, board);
    if (&window == gc.inventory_ui && is_shown(_beside_bag)) move_bag_aside();
}

float MobileHUD::put_bag_beside(Control& window) {
    _beside_bag = window;
    watch_windows();  // it makes the bag as large as fingers need it
    return move_bag_aside();
}

float MobileHUD::move_bag_aside() {
    Control& bag = gc.inventory_ui->shown_board();
    bag.place = Place{.parent_point = {0, 0.5f}, .own_point = {1, 0.5f}, .offset = {windows_end(), 0}};
    bag.pivot = Vec2(1, 0.5f);
    return windows_end() - bag.wanted_size().x * bag.scale;
}

// What stands in the middle of the screen moves to the left if it would lie below the buttons for windows. Where the
// player drags it then, it stays.
void MobileHUD::keep_clear_of_buttons() {
    const float room = windows_end();
    for (DraggableWindow* window : gc.ui_container.children<DraggableWindow>()) {
        if (!window->visible) continue;
        Control& board = window->shown_board();
        const Place& place = board.place;
        const bool in_the_middle = place.parent_point.x == 0.5f && place.own_point.x == 0.5f && place.offset.x == 0;
        const float width = board.wanted_size().x;
        if (!in_the_middle || (screen.size.x + width * board.scale) / 2 <= room) continue;
        const float fitting = (room - _area.position.x) / width;
        if (fitting < 1) continue;  // it needs the whole screen, and hides them
        board.scale = std::min<float>(board.scale, fitting);
        move_on_screen(board, {room - (screen.size.x + width * board.scale) / 2, 0});
    }
}
