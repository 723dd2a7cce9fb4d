#include "engine/ui/controls.h"

#include <algorithm>

namespace {

// Until texts are shaped, a letter is taken to be half as wide as it is high.
Vec2 text_size(const std::string& text, float font_size) { return {text.size() * font_size * 0.5f, font_size * 1.3f}; }

// Rows and columns are the same thing along another axis.
using Axis = float Vec2::*;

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

// ---- Texts and buttons ----

Vec2 Label::content_size() const { return text_size(text, font_size); }

Vec2 RichText::content_size() const {
    std::string all;
    for (const TextRun& run : *runs.operator->()) all += run.text;
    return text_size(all, theme.font_size);
}

Vec2 Button::content_size() const {
    const Vec2 padding = {2 * style->padding, 2 * style->padding};
    return text_size(text, font_size) + padding;
}

void Button::press() {
    if (disabled) return;
    if (toggled.is_heard()) {
        down = !down;
        toggled.emit(down);
    }
    pressed.emit();
}

bool Button::pointer_input(const PointerEvent& event) {
    if (event.kind == PointerEvent::release && contains(event.position)) press();
    return event.kind != PointerEvent::motion;
}

// ---- Containers ----

Vec2 Row::content_size() const { return line_size(shown_children(), gap, &Vec2::x, &Vec2::y); }
void Row::arrange() { arrange_line(shown_children(), size(), gap, &Vec2::x, &Vec2::y); }

Vec2 Column::content_size() const { return line_size(shown_children(), gap, &Vec2::y, &Vec2::x); }
void Column::arrange() { arrange_line(shown_children(), size(), gap, &Vec2::y, &Vec2::x); }

Vec2 Grid::content_size() const {
    const int rows = (static_cast<int>(shown_children().size()) + columns - 1) / columns;
    const Vec2 cell = Control::content_size();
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
