/*
 * Shows, raises, drags and closes windows. A press in the title strip begins a drag, motion passes
 * through move_on_screen(), and the release ends it. CatenaEsc learns of each showing, and its
 * Escape comes back to esc_premuto().
 */
#include "src/UI/Kit/draggable_window.h"

#include <glm/common.hpp>

#include "src/UI/Kit/catena_esc.h"
#include "src/UI/Kit/touch_ui.h"

void DraggableWindow::show_window() {
    visible = true;
    enlarge_for_fingers(shown_board());
    move_to_end();
    CatenaEsc::in_cima(*this);
}

Control& DraggableWindow::shown_board() {
    // Only a window that fills its parent is searched, for the first visible child that doesn't
    // fill it in turn.
    for (Control* child : children<Control>())
        if (place == fill_parent && child->visible && child->place != fill_parent) return *child;
    return *this;
}

void DraggableWindow::toggle_window() {
    if (visible) hide_window();
    else show_window();
}

bool DraggableWindow::esc_premuto() {
    // Pressing the button runs whatever listens to it. One that is disabled or unheard would leave
    // the window open, so that is hidden directly.
    if (_close_btn && !_close_btn->disabled && _close_btn->pressed.is_heard()) _close_btn->press();
    else hide_window();
    return true;
}

void DraggableWindow::set_close_button(Button& button) {
    if (!_close_btn) _close_btn = button;
}

// ---- Dragging ----

bool DraggableWindow::pointer_input(const PointerEvent& event) {
    if (event.kind == PointerEvent::motion) {
        if (_dragging) move_on_screen(*this, event.movement);
        return _dragging;
    }
    if (event.button != 1 || event.kind == PointerEvent::wheel) return false;
    // The release is used up only if it ends a drag.
    if (event.kind == PointerEvent::release) return std::exchange(_dragging, false);
    _dragging = Rect{{}, {size().x, _title_bar_height}}.contains(event.position);
    if (_dragging) move_to_end();
    return _dragging;
}

// One that is larger than the screen can be moved until its other end shows, but never so far up that its title bar is
// out of reach.
void move_on_screen(Control& window, Vec2 way) {
    const Rect stands = window.place->in({{}, screen.size}, window.wanted_size());
    // Scaling works around the pivot and shifts the visible corner: 200 wide, pivot 0.5 and scale
    // 1.5 put it 50 further left.
    const Vec2 corner = stands.position + *window.pivot * stands.size * (1 - window.scale);
    const Vec2 room = screen.size - stands.size * *window.scale;
    // On a screen 1000 wide, a window drawn 1200 wide may have its left edge from -200 to 0.
    const Vec2 least = {std::min(0.0f, room.x), 0};
    const Vec2 moved = glm::clamp(corner + way, least, glm::max(Vec2(), room)) - corner;
    Place place = window.place;
    // Both offsets move alike, which keeps the size.
    place.offset += moved;
    place.end_offset += moved;
    window.place = place;
}
