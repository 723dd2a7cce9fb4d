/*
 * Sizes, arranges and draws the basic controls, and turns pointer and key input into presses.
 * Layout goes two ways: `content_size()` tells what a control wants, and `arrange()` then hands
 * each shown child its place within the size that was given. Row and Column share one algorithm
 * and differ in the pair of axes they pass to it. A button's look is worked out anew from its own
 * flags and the shared `screen` whenever it is drawn, and pointer and keys both end in
 * `Button::press()`.
 */
#include "engine/ui/controls.h"

#include <algorithm>

#include "engine/ui/canvas.h"

namespace {

void draw_in_middle(const Canvas& canvas, Rect room, Text& text, Align align, Color color) {
    text.fit({.width = room.size.x, .align = align});
    canvas.text(room.position + Vec2(0, (room.size.y - text.size().y) / 2), text, {.color = color});
}

// Rows and columns are the same thing along another axis.
using Axis = float Vec2::*;

// Adds up along the line and takes the largest across it. The gap goes before each child but the
// first: widths 30 and 50 with a gap of 8 make 88.
Vec2 line_size(const std::vector<Control*>& children, float gap, Axis along, Axis across) {
    Vec2 total;
    for (const Control* child : children) {
        const Vec2 wanted = child->wanted_size();
        total.*along += wanted.*along + (child == children.front() ? 0 : gap);
        total.*across = std::max(total.*across, wanted.*across);
    }
    return total;
}

void arrange_line(const std::vector<Control*>& children, Vec2 space, float gap, Axis along, Axis across) {
    float shares = 0;
    for (const Control* child : children) shares += child->share;
    // Space beyond what the children want is divided by `share`. With 200 for the two of 30 and 50
    // and a gap of 8, 112 are left; shares 1 and 3 make them 58 and 134. If there is too little
    // space, nobody shrinks and the last ones run over the end.
    const float left_over = std::max(0.0f, space.*along - line_size(children, gap, along, across).*along);
    Vec2 position;
    for (Control* child : children) {
        Vec2 size = child->wanted_size();
        if (shares > 0) size.*along += left_over * child->share / shares;
        size.*across = space.*across;
        child->lay_out(position, size);
        position.*along += size.*along + gap;
    }
}

}  // namespace

// ---- Buttons ----

Vec2 Button::content_size() const {
    _shaped.set({{.text = text}}, {.size = font_size});
    return _shaped.natural_size() + style->normal.box.padding.both();
}

// The order decides: disabled beats everything, and a toggled button looks pressed wherever the
// pointer is. While any control is held, no button shows its hover look.
const ButtonStyle::Look& Button::look() const {
    const bool under_pointer = screen.hovered == this;
    if (disabled) return style->disabled;
    if (down || (under_pointer && screen.held == this)) return style->pressed;
    return under_pointer && !screen.held ? style->hover : style->normal;
}

void Button::draw(const Canvas& canvas) const {
    const Rect all = {{}, size()};
    const BoxStyle& box = look().box;
    canvas.box(all, box);
    if (screen.focus == this) canvas.box(all, style->focus);
    _shaped.set({{.text = text}}, {.size = font_size});
    // The padding is that of the present look, while `content_size()` counts with the normal one.
    // A look with other padding moves the text but not the button's size.
    const Rect inside = {box.padding.corner(), size() - box.padding.both()};
    draw_in_middle(canvas, inside, _shaped, Align::centre, look().text);
}

void Button::press() {
    if (disabled) return;
    // Having a listener for `toggled` is what makes a button stay down. `down` changes before both
    // signals, so listeners see the new state.
    if (toggled.is_heard()) {
        down = !down;
        toggled.emit(down);
    }
    pressed.emit();
}

bool Button::pointer_input(const PointerEvent& event) {
    // Only letting go above the button counts, so the player can still change their mind by moving
    // away.
    if (event.kind == PointerEvent::release && contains(event.position)) press();
    return event.kind == PointerEvent::press;
}

bool Button::key_input(const KeyEvent& event) {
    const bool presses = event.key == Key::enter || event.key == Key::keypad_enter || event.key == Key::space;
    // Repeats of a key held down are taken as well, but press nothing.
    if (presses && event.pressed && !event.repeated) press();
    return presses && event.pressed;
}

// ---- Containers ----

void Panel::draw(const Canvas& canvas) const { canvas.box({{}, size()}, style); }

Vec2 Row::content_size() const { return line_size(shown_children(), gap, &Vec2::x, &Vec2::y); }
void Row::arrange() { arrange_line(shown_children(), size(), gap, &Vec2::x, &Vec2::y); }

Vec2 Column::content_size() const { return line_size(shown_children(), gap, &Vec2::y, &Vec2::x); }
void Column::arrange() { arrange_line(shown_children(), size(), gap, &Vec2::y, &Vec2::x); }

Vec2 Grid::content_size() const {
    // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows. `columns` must not be 0.
    const int rows = (static_cast<int>(shown_children().size()) + columns - 1) / columns;
    const Vec2 cell = Control::content_size();
    // Without children there are no rows, and the height would be minus one gap; hence the limit
    // at 0.
    return {columns * (cell.x + gap) - gap, std::max(0.0f, rows * (cell.y + gap) - gap)};
}

void Grid::arrange() {
    const Vec2 cell = Control::content_size();  // the largest child's
    int number = 0;
    for (Control* child : shown_children()) {
        child->lay_out({(number % columns) * (cell.x + gap), (number / columns) * (cell.y + gap)}, cell);
        ++number;
    }
}
