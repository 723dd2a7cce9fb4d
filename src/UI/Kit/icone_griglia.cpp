/*
 * Draws item pictures over a grid of buttons, so that a tall item can cover several cells of a
 * column. Items are stored under their topmost cell. shown() works out areas and tints from the
 * buttons as they are now; update() compares these with the last ones and asks for a redraw if
 * they differ, and draw() paints them.
 */
#include "src/UI/Kit/icone_griglia.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/ui/canvas.h"
#include "src/Services/items.h"

namespace {

constexpr float TEXT_SIZE = 13;

}  // namespace

IconeGriglia::IconeGriglia(std::vector<Ref<Button>> cells, int columns)
    : Control(control{.name = "IconeAlte", .pointer = Pointer::ignore}),
      celle(std::move(cells)),
      colonne(std::max(columns, 1)) {}

// Returns the height that the item really got. A cell outside the grid changes nothing and gives
// 1.
int IconeGriglia::imposta(int cell, int vnum, const std::string& text) {
    const int cells = int(celle.size());
    if (cell < 0 || cell >= cells) return 1;
    // Shortened until entra() accepts it; shown() relies on that when it looks up the lowest cell.
    int height = item_height(vnum);
    while (!entra(cell, height, colonne, cells)) --height;
    const Picture icon = item_icon(vnum);
    // An item with neither picture nor text would be invisible.
    const std::string shown = icon || !text.empty() ? text : "?";
    _items[cell] = {icon, height, Text({{.text = shown}}, {.size = TEXT_SIZE})};
    looks_changed(*this);
    return height;
}

void IconeGriglia::svuota(int cell) {
    if (_items.erase(cell)) looks_changed(*this);
}

// An empty cell counts as 1 high.
int IconeGriglia::taglia_in(int cell) const {
    const auto item = _items.find(cell);
    return item == _items.end() ? 1 : item->second.height;
}

int IconeGriglia::proprietario(int cell) const {
    // Looks one and two rows up, enough for items three high. With 5 columns and such an item in
    // cell 2, cell 12 first finds cell 7, which is too short, then cell 2, as 3 > 2.
    for (int rows = 1; rows <= 2 && cell >= rows * colonne; ++rows)
        if (taglia_in(cell - rows * colonne) > rows) return cell - rows * colonne;
    return cell;
}

// ---- Drawing ----

std::map<int, IconeGriglia::Shown> IconeGriglia::shown() const {
    std::map<int, Shown> found;
    const Transform2D own = to_screen();
    for (const auto& [cell, item] : _items) {
        const Button* first = celle[size_t(cell)];
        // Three high in cell 2 of 5 columns ends in cell 12.
        const Button* last = celle[size_t(cell + (item.height - 1) * colonne)];
        if (!first || !last || !first->visible) continue;
        // From the first button's upper left to the last one's lower right, gaps included, brought
        // from screen into own coordinates.
        const Vec2 from = own.undone(first->on_screen()), to = own.undone(last->on_screen(last->size()));
        found[cell] = {{from, to - from}, first->tint * first->own_tint};
    }
    return found;
}

// The grid may be laid out anew, or somebody tints a cell.
void IconeGriglia::update(double) {
    if (_items.empty() || !visible_in_tree()) return;
    // _shown serves only this comparison; draw() computes the areas afresh.
    if (auto now_shown = shown(); now_shown != _shown) {
        _shown = std::move(now_shown);
        looks_changed(*this);
    }
}

void IconeGriglia::draw(const Canvas& canvas) const {
    for (const auto& [cell, seen] : shown()) {
        const Item& item = _items.at(cell);
        const auto& [area, tint] = seen;
        canvas.picture(area, item.icon, {.fit = Fit::keep, .tint = tint});
        // In the lower right corner, 3 in from the edge. The text takes only the alpha of the
        // tint: it fades with its cell but stays white.
        const Vec2 corner = area.end() - item.text.natural_size() - Vec2(3, 0);
        canvas.text(corner, item.text, {.color = {1, 1, 1, tint.a}, .outline = 4, .outline_color = {0, 0, 0, tint.a}});
    }
}
