/*
 * Draws and drives an upright scroll bar and an area that shifts its content beside one. Layout
 * goes through arrange(), which measures the content, sets the bar's page, most and value, and
 * places everything; the bar's value is the one record of how far the area has scrolled. The thumb
 * and the wheel reach the area through the bar's moved signal, which ends in scroll_to(), as does
 * the finger. Wishes outlive a layout until update() has counted them down.
 */
#include "engine/ui/scrolling.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/ui/canvas.h"

// ---- Bar ----

Rect ScrollBar::thumb() const {
    // Both callers rule out most <= 0 first, since the place divides by it. A bar 202 high with
    // page 200 and most 600 has a track of 200 and a thumb of 50, which at value 300 begins at 1 +
    // 150 / 2 = 76.
    constexpr float SHORTEST = 20, RIM = 1;
    const float track = size().y - 2 * RIM;
    const float length = std::clamp(track * page / (most + page), std::min(SHORTEST, track), track);
    return {{RIM, RIM + (track - length) * value / most}, {size().x - 2 * RIM, length}};
}

void ScrollBar::draw(const Canvas& canvas) const {
    if (most <= 0) return;
    canvas.box({{}, size()}, style->track);
    canvas.box(thumb(), screen.hovered == this || screen.held == this ? style->thumb_hover : style->thumb);
}

void ScrollBar::move_to(float wanted) {
    if (step > 0) wanted = std::round(wanted / step) * step;
    wanted = std::clamp(wanted, 0.0f, std::max(0.0f, float(most)));
    if (wanted == value) return;
    value = wanted;
    moved.emit(wanted);
}

bool ScrollBar::pointer_input(const PointerEvent& event) {
    if (most <= 0) return false;
    const Rect handle = thumb();
    const float y = event.position.y;
    if (event.kind == PointerEvent::wheel) {
        constexpr float NOTCH = 48;
        move_to(value - event.movement.y * (step > 0 ? step : NOTCH));
        return true;
    }
    if (event.kind == PointerEvent::press) {
        _grip = y - handle.position.y;
        // Beside the thumb: one page on, and the thumb can be dragged from there.
        if (!handle.contains({handle.position.x, y})) {
            move_to(value + (_grip < 0 ? -*page : *page));
            _grip = handle.size.y / 2;
        }
        return true;
    }
    const float way = size().y - handle.size.y;
    if (event.kind == PointerEvent::motion && screen.held == this && way > 0) move_to((y - _grip) / way * most);
    return false;
}

// ---- Area ----

Scroll::Scroll(scroll options) : Live(std::move(options)), _to_end(follows_end) {
    clipping = Clipping::rect;
    updating = false;
}

// A window that clears its list may free the bar with it.
ScrollBar& Scroll::bar() {
    if (!_bar) _bar = add(scroll_bar{.moved = {this, &Scroll::scroll_to}});
    return *_bar;
}

void Scroll::arrange() {
    float height = 0;
    for (const Control* child : shown_children())
        if (child != &bar()) height = std::max(height, child->wanted_size().y);
    bar().page = size().y;
    bar().most = std::max(0.0f, height - size().y);
    // END is cut down to most, so this holds the end while content grows; otherwise it pulls the
    // value back when content shrinks.
    bar().value = std::min(_to_end ? END : *bar().value, *bar().most);
    place_content();
    if (_to_show) scroll_to_wish();
}

void Scroll::place_content() {
    // The bar's room stays free without it too, or texts would wrap differently as soon as it comes.
    constexpr float GAP = 4;
    const float bar_width = bar().wanted_size().x;
    const Vec2 room = {std::max(0.0f, size().x - bar_width - GAP), bar().page + bar().most};
    for (Control* child : shown_children())
        if (child != &bar()) child->lay_out({0, -bar().value}, room);
    bar().lay_out({size().x - bar_width, 0}, {bar_width, size().y});
}

void Scroll::scroll_to(float height) {
    _to_show = nullptr;
    // Without follows_end this lasts until the wish runs out, long enough for scroll_to(END) to
    // reach rows that were just added.
    _to_end = height >= bar().most && (height > 0 || follows_end);  // there may be nothing in it yet
    bar().value = std::clamp(height, 0.0f, *bar().most);
    keep_wish();
    place_content();
}

void Scroll::show(const Control& inside, Rect part) {
    _to_end = false;
    _to_show = const_cast<Control*>(&inside);
    _part_to_show = part;
    keep_wish();
    layout_changed(*this);
}

void Scroll::keep_wish() {
    _wish_frames = 2;
    updating = true;
}

void Scroll::scroll_to_wish() {
    const Rect part = _part_to_show.size.y > 0 ? _part_to_show : Rect{{}, _to_show->size()};
    const float top = to_screen().undone(_to_show->on_screen(part.position)).y;
    const float end = to_screen().undone(_to_show->on_screen(part.end())).y;
    // Down by what sticks out below, but by no more than `top`, so that a part higher than the
    // view shows its beginning: one from 150 to 400 in a view of 200 moves by 150, not 200.
    const float way = top < 0 ? top : std::clamp(end - size().y, 0.0f, top);
    // Set here and not through scroll_to(), which would drop the wish before its second frame.
    bar().value = std::clamp(bar().value + way, 0.0f, *bar().most);
    place_content();
}

// ---- Wheel and finger ----

bool Scroll::pointer_input(const PointerEvent& event) {
    if (event.kind == PointerEvent::wheel) return bar().pointer_input(event);
    // A whole height passes as an upright way, so a touch takes hold at once and stops a scroll
    // that still runs on.
    if (event.kind == PointerEvent::press) return event.by_touch && takes_drag({0, size().y});
    if (screen.held != this) return false;
    if (event.kind == PointerEvent::release) _by_finger = false;
    const float way = -event.movement.y / to_screen().scale();
    _finger_way += way;
    scroll_to(bar().value + way);
    return true;
}

bool Scroll::takes_drag(Vec2 way) {
    constexpr float TREMBLING = 8;
    if (bar().most <= 0 || std::abs(way.y) < std::max(TREMBLING, std::abs(way.x))) return false;
    _speed = _finger_way = 0;
    _by_finger = updating = true;
    return true;
}

void Scroll::update(double delta) {
    if (_wish_frames > 0 && --_wish_frames == 0) {
        _to_show = nullptr;
        _to_end = _to_end && follows_end;
    }
    if (_by_finger) {
        // Half old and half new: 8 units in a sixtieth of a second are 480 a second, so from rest
        // the speed becomes 240.
        if (delta > 0) _speed = (_speed + std::exchange(_finger_way, 0) / float(delta)) / 2;
        return;
    }
    constexpr float SLOWEST = 20, FRICTION = 4;
    // From 400 a second the speed falls to SLOWEST after ln(20) / 4, about 0.75 seconds, whatever
    // the frame rate.
    if (std::abs(_speed) > SLOWEST) scroll_to(bar().value + _speed * float(delta));
    else updating = _wish_frames > 0;
    _speed *= std::exp(-FRICTION * float(delta));
}
