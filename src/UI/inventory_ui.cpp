/*
 * Builds the bag's panel at the right edge of a window that covers the screen, and keeps the items
 * by cell number. The styles come from pictures where these are found and from plain colours or
 * the theme otherwise. The items lie in a map apart from the controls, with one run of numbers
 * over all pages; a number without an entry is an empty cell. The constructor has to add the
 * controls before it sets the page and the gold, since both setters write through references
 * filled while building.
 */
#include "src/UI/inventory_ui.h"

#include "engine/text/numbers.h"
#include "src/Services/locale.h"
#include "src/UI/classic_style.h"

namespace {

// Five cells and four gaps take 5 * 40 + 4 * 2 = 208 of the width.
constexpr float CELL = 40, GAP = 2, WIDTH = 262;
// The grid begins at 34 and is 9 * 40 + 8 * 2 = 376 high, so it ends at 410. The page bar begins
// at 456 - 43 = 413, so more rows or larger cells need a larger HEIGHT.
constexpr float HEIGHT = 456;                     // nine rows with the title above, and pages and gold below
constexpr float BELOW_MAP = 196, ABOVE_EXP = 64;  // what the display needs of the screen's edge
constexpr Color GOLD = {0.85f, 0.7f, 0.35f};

BoxStyle flat(Color fill, Color border = {0.45f, 0.35f, 0.2f, 0.9f}) {
    return {.fill = fill, .border = border, .border_width = 1, .radius = 2};
}

BoxStyle board() {
    std::optional<BoxStyle> style = ClassicStyle::_crea_stylebox_board();
    if (!style) style = flat({0.08f, 0.06f, 0.04f, 0.92f});
    // Cleared for the picture and the plain style alike, because the contents are placed by their
    // distance from the panel's edge.
    style->padding = {};
    return *style;
}

BoxStyle cell_style() {
    // The first picture that loads is taken, so the order is one of preference. If neither does,
    // the cell looks as in the theme.
    for (const std::string file : {"public/parameter_slot_05.png", "belt_inventory/slot_normal.png"})
        if (const Picture picture = ClassicStyle::_carica_texture_ui("Assets/Textures/UI/" + file))
            return {.picture = picture, .kept = 2};
    return theme.slot.normal.box;
}

ButtonStyle page_style() {
    return {
        .normal = {flat({0.18f, 0.12f, 0.06f, 0.9f}), GOLD},
        .hover = {flat({0.3f, 0.22f, 0.08f, 0.95f}), GOLD},
        .pressed = {flat({0.35f, 0.25f, 0.1f, 0.95f}), GOLD},
    };
}

}  // namespace

InventoryUI::InventoryUI() : DraggableWindow({.name = "InventoryUI", .visible = false}) {
    const BoxStyle cell = cell_style();
    BoxStyle lit = cell;
    // Factors above 1 make the same picture brighter, so hovering needs no second one.
    lit.tint = {1.5f, 1.4f, 1.2f};
    const ButtonStyle cells = {.normal = {cell}, .hover = {lit}, .pressed = {cell}, .disabled = {cell}};
    const ButtonStyle cross = {
        .normal = {flat({0.35f, 0.12f, 0.1f, 0.9f}, {0.55f, 0.2f, 0.15f, 0.8f}), {1, 0.7f, 0.6f}},
        .hover = {flat({0.5f, 0.15f, 0.12f, 0.95f}, {0.55f, 0.2f, 0.15f, 0.8f}), {1, 0.7f, 0.6f}},
        .pressed = {flat({0.25f, 0.08f, 0.07f, 0.95f}, {0.55f, 0.2f, 0.15f, 0.8f}), {1, 0.7f, 0.6f}},
    };
    // Centred in the height that is left between the two margins: the offsets are (196 - 64 - 456)
    // / 2 = -162 and (132 + 456) / 2 = 294, which puts the middle 66 below that of the screen.
    add(panel{
        .name = "Panel",
        .place =
            {
                .parent_point = {1, 0.5f},
                .offset = {-WIDTH, (BELOW_MAP - ABOVE_EXP - HEIGHT) / 2},
                .end_offset = {0, (BELOW_MAP - ABOVE_EXP + HEIGHT) / 2},
            },
        .style = board(),
    }(
        label{
            .place = stretched({0, 0}, {1, 0}, {0, 8, 0, -30}),
            .text = translated("INVENTORY_TITLE"),
            .font_size = 16,
            .color = GOLD,
            .align = Align::centre,
            .shadow = {1, 1},
        },
        grid{
            .name = "InventoryGrid",
            .place = {.parent_point = {0.5f, 0}, .own_point = {0.5f, 0}, .offset = {0, 34}},
            .columns = INVENTORY_COLS,
            .gap = GAP,
        }(each(SLOTS_PER_PAGE, [&](int) { return button{.min_size = Vec2(CELL), .style = cells, .focusable = false}; })
        ),
        row{.name = "PageBar", .place = {.parent_point = {0.5f, 1}, .own_point = {0.5f, 0}, .offset = {0, -43}}}(
            each(INVENTORY_PAGES, [this](int page) { return page_button(page); })
        ),
        _gold_label =
            label{
                .name = "GoldLabel",
                .place = pinned({0, 1}, {14, -6}),
                .font_size = 12,
                .color = GOLD,
                .shadow = {1, 1},
            },
        button{
            .name = "CloseButton",
            .place = pinned({1, 0}, {-4, 4}),
            .min_size = {28, 24},
            .text = "X",
            .style = cross,
            .focusable = false,
            .pressed = {this, &InventoryUI::hide_window},
        }
    ));
    set_page(0);
    set_gold(0);
}

std::unique_ptr<Button> InventoryUI::page_button(int page) {
    // Pages count from 0 inside and from 1 in the name and the text.
    return _page_buttons[size_t(page)] = button{
               .name = fill_text("Page%d", page + 1),
               .min_size = {24, 18},
               .text = std::to_string(page + 1),
               .font_size = 11,
               .style = page_style(),
               .focusable = false,
               .pressed = {this, &InventoryUI::set_page, page},
           };
}

void InventoryUI::set_page(int page) {
    // Goes through all buttons, so the one pressed before is released. A page out of range would
    // leave none down.
    for (int i = 0; i < INVENTORY_PAGES; ++i) _page_buttons[size_t(i)]->down = i == page;
}

void InventoryUI::set_gold(i64 amount) { _gold_label->text = "Vazo: " + grouped(amount); }

void InventoryUI::set_item(int slot, const ItemRecord& item) {
    // Numbers outside 0 to 359 are ignored, those of worn things too. An item already in the cell
    // is replaced.
    if (slot >= 0 && slot < TOTAL_SLOTS) _items[slot] = item;
}

// The pointer leads into the map. It holds until remove_item() is called for this cell, and
// set_item() on the same cell changes what it shows.
const ItemRecord* InventoryUI::get_item(int slot) const {
    const auto item = _items.find(slot);
    return item == _items.end() ? nullptr : &item->second;
}
