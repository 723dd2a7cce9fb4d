/*
 * Draws a list of rows of equal height and keeps the selection in the items themselves. Drawing
 * and pointer input both rely on `row_height()`, so what is seen and what is hit agree. A release
 * of the pointer and the arrow keys both go through `press()`, which changes the selection and
 * then emits `pressed`; `select()` changes it silently.
 */
#include "engine/ui/item_list.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/ui/canvas.h"
#include "engine/ui/scrolling.h"

float ItemList::row_height() const {
    constexpr float LINE = 1.4f;
    // Rounded up to whole pixels: size 16 gives 22.4, so 23, and the padding on top.
    return std::ceil(font_size * LINE) + style->hover.padding.both().y;
}

int ItemList::row_at(float height) const {
    // Rounding down, not towards 0, makes a height just above the list -1 and not row 0.
    const int row = static_cast<int>(std::floor(height / row_height()));
    return row < count() ? row : -1;
}

Vec2 ItemList::content_size() const { return {0, float(count()) * row_height()}; }

void ItemList::draw(const Canvas& canvas) const {
    // Each row keeps its Text from one drawing to the next, found by its number.
    _shaped.resize(items->size());
    const Sides padding = style->hover.padding;
    for (int row = 0; row < count(); ++row) {
        const ListItem& item = (*items)[row];
        const Rect place = row_place(row);
        if (item.selected) canvas.box(place, style->selected);
        else if (row == _under_pointer && screen.hovered == this) canvas.box(place, style->hover);

        Rect inside = {place.position + padding.corner(), place.size - padding.both()};
        if (item.icon) {
            const float side = inside.size.y;
            canvas.picture({inside.position, {side, side}}, item.icon, {.fit = Fit::keep});
            // The text moves right by the square icon and one more padding, and its width shrinks
            // by as much, so the ellipsis comes in time.
            inside.position.x += side + padding.left;
            inside.size.x -= side + padding.left;
        }
        Text& text = _shaped[row];
        text.set({{.text = item.text}}, {.family = theme.font, .size = font_size});
        text.fit({.width = inside.size.x, .ellipsis = true, .most_lines = 1});
        const Color color = item.color.value_or(item.selected ? style->selected_text : theme.text);
        canvas.text(inside.position + Vec2(0, (inside.size.y - text.size().y) / 2), text, {.color = color});
    }
    if (screen.focus == this) canvas.box({{}, size()}, theme.button.focus);
}

void ItemList::select(int row, bool selected) {
    if (row < 0 || row >= count()) return;
    items.change([&](std::vector<ListItem>& all) {
        // With a single choice, the others are cleared before the row is set. Taking a selection
        // away leaves the other rows alone.
        if (selected && !several)
            for (ListItem& item : all) item.selected = false;
        all[row].selected = selected;
    });
}

std::vector<int> ItemList::selected() const {
    std::vector<int> rows;
    for (int row = 0; row < count(); ++row)
        if ((*items)[row].selected) rows.push_back(row);
    return rows;
}

void ItemList::press(int row) {
    if (row < 0 || row >= count()) return;
    // With a single choice, pressing the selected row leaves it selected; with several, it
    // switches the row.
    select(row, !several || !(*items)[row].selected);
    pressed.emit(row);
}

bool ItemList::pointer_input(const PointerEvent& event) {
    const int row = contains(event.position) ? row_at(event.position.y) : -1;
    // `exchange` gives back the former row, so moving within one row draws nothing again.
    if (std::exchange(_under_pointer, row) != row) looks_changed(*this);
    if (event.kind == PointerEvent::press) screen.focus = this;
    // Letting go outside gives row -1, which `press()` ignores.
    if (event.kind == PointerEvent::release) press(row);
    return event.kind == PointerEvent::press;
}

bool ItemList::key_input(const KeyEvent& event) {
    const bool upwards = event.key == Key::up;
    // With several selected there is no single row to move from, so the arrows are left to others.
    if (!event.pressed || several || items->empty() || !(upwards || event.key == Key::down)) return false;
    const std::vector<int> chosen = selected();
    const int present = chosen.empty() ? -1 : chosen.front();
    // With nothing chosen, both arrows lead to row 0: down from -1 gives 0, and up gives -2, which
    // is limited to 0. At either end the same row is pressed again.
    const int row = std::clamp(present + (upwards ? -1 : 1), 0, count() - 1);
    press(row);
    // Keeps the chosen row in view when the list lies in a Scroll.
    if (auto* around = ancestor<Scroll>()) around->show(*this, row_place(row));
    return true;
}
