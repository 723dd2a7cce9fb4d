/*
 * Shows one kind of special storage at a time in a single grid, with a button for each kind and
 * tabs for the pages. imposta_categoria and show_mall decide on the place, and show_place brings
 * button, tabs and grid into line with it. The mall takes two steps: choosing it emits
 * mall_wanted, and show_mall fills the grid later. show_place dereferences _items, which starts as
 * null, so it has to be set before the window is first shown.
 */
#include "src/UI/Storage/inventario_speciale_ui.h"

#include <algorithm>

#include "src/Chat/testi_gioco.h"

using namespace Kalvo2Ui;

namespace {

const std::string FOLDER = "Assets/Textures/UI/game/special_inventory/";

struct SpecialStorageCategory {
    ItemPlace place;
    const char* icon;
    Vec2 at;  // on the picture behind the buttons
};
// The order counts: a row's index plus one makes its tooltip's key, so stones, at index 2, get
// STORAGE_3. A place without a row has no button for show_place to press.
constexpr SpecialStorageCategory CATEGORIE[] = {
    {ItemPlace::materials, "upp_storage", {5, 5}},
    {ItemPlace::books, "book_storage", {41, 5}},
    {ItemPlace::stones, "stone_storage", {82, 5}},
    {ItemPlace::change_items, "change_storage", {119, 5}},
    {ItemPlace::costumes, "costume_storage", {5, 40}},
    {ItemPlace::storage, "normal_storage", {42, 40}},
    {ItemPlace::mall, "ishop_storage", {81, 40}},
};

ButtonStyle cell_style() {
    const BoxStyle cell = {.picture = sub_public("Slot_Base"), .kept = 3};
    return {.normal = {cell}, .hover = {cell}};
}

}  // namespace

InventarioSpecialeUI::InventarioSpecialeUI()
    : DraggableWindow({.name = "InventarioSpecialeUI", .place = centred, .visible = false}) {
    const auto group = std::make_shared<ButtonGroup>();
    const auto category = [&](int index) {
        const auto& [place, icon, at] = CATEGORIE[index];
        const auto state = [&](int which) { return Picture(fill_text("%s%s_%d.png", FOLDER, icon, which)); };
        return _buttons[place] = button{
                   .place = top_left(at),
                   .min_size = {32, 32},
                   .tooltip = interfaccia(fill_text("STORAGE_%d", index + 1)),
                   .visible = place != ItemPlace::mall,  // the server opens that one by itself
                   .style = picture_looks(state(0), state(1), state(2)),
                   .group = group,
                   .pressed = {this, &InventarioSpecialeUI::imposta_categoria, place},
               };
    };
    add(board{.title = interfaccia("INVENTORY_TITLE"), .close = {this, &InventarioSpecialeUI::hide_window}}(column{
        .gap = 6}(
        panel{.place = centred, .pointer = Pointer::ignore, .style = {}}(
            _cells =
                item_grid{
                    .columns = ItemCell::COLUMNS,
                    .rows = ItemCell::ROWS,
                    .side = 32,
                    .gap = 0,
                    .style = cell_style(),
                    .pressed = {this, &InventarioSpecialeUI::_on_cell},
                },
            _waiting = label{.place = centred, .visible = false, .text = "..."}
        ),
        _pages = tabs{.place = centred, .changed = {this, &InventarioSpecialeUI::imposta_pagina}},
        picture_box{.place = centred, .min_size = {158, 78}, .picture = FOLDER + "bg_buttons.png"}(
            each(std::ssize(CATEGORIE), category)
        )
    )));
}

void InventarioSpecialeUI::show_window() {
    show_place(_place);
    DraggableWindow::show_window();
}

void InventarioSpecialeUI::hide_window() {
    DraggableWindow::hide_window();
    // Closing has to emit mall_left too, and the next opening must not begin in the mall. This
    // can't go round in circles, as choosing materials doesn't hide the window.
    if (_place == ItemPlace::mall) imposta_categoria(ItemPlace::materials);
}

// ---- What it shows ----

void InventarioSpecialeUI::imposta_categoria(ItemPlace place) {
    _cells->put_back();
    if (_place == ItemPlace::mall && place != ItemPlace::mall) mall_left.emit();
    if (place == ItemPlace::storage) {  // opens in a window of its own
        // Comes before hide_window, which would otherwise still find the mall here and emit
        // mall_left a second time.
        _place = ItemPlace::materials;
        hide_window();
        return storage_wanted.emit();
    }
    show_place(place);
    // Has to follow show_place, which hides the dots.
    _waiting->visible = place == ItemPlace::mall;
    if (place == ItemPlace::mall) mall_wanted.emit();
}

void InventarioSpecialeUI::show_mall(int pages) {
    _cells->put_back();
    // Set directly, as going through imposta_categoria would emit mall_wanted again.
    _place = ItemPlace::mall;
    if (!visible) show_window();
    show_place(ItemPlace::mall, pages);
}

void InventarioSpecialeUI::show_place(ItemPlace place, int pages) {
    constexpr const char* ROMANI[] = {"I", "II", "III", "IV"};
    _place = place;
    _waiting->visible = false;
    _buttons[place]->down = true;
    // 0 pages still give one tab, and 7 give four. imposta_pagina reads these titles, so they must
    // be there before it is called.
    _pages->titles = std::vector<std::string>(ROMANI, ROMANI + std::clamp(pages, 1, int(std::size(ROMANI))));
    for (int page = 0; page < std::ssize(*_pages->titles); ++page)
        _pages->title(page).tooltip = interfaccia(fill_text("INVENTORY_PAGE_BUTTON_TOOLTIP_%d", page + 1));
    _cells->follow(*_items, place);
    imposta_pagina(0);
}

void InventarioSpecialeUI::imposta_pagina(int page) {
    // With two tabs, page 5 becomes page 1, and the grid begins at cell PAGE.
    const int shown = std::clamp(page, 0, int(std::ssize(*_pages->titles)) - 1);
    _pages->chosen = shown;
    _cells->first = shown * ItemCell::PAGE;
}

// ---- What the player does ----

void InventarioSpecialeUI::_on_cell(int cell) {
    if (_place != ItemPlace::mall) return _cells->pick_up(cell);
    // In the mall a click asks at once for the thing to go into the bag; an empty cell does
    // nothing.
    if (_cells->at(cell)) _items->send_wanted.emit({ItemPlace::mall, cell}, ItemPlace::bag);
}
