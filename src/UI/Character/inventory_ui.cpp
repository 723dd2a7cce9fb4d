/*
 * Runs the bag window: it builds the layout for the mouse, picks that or the touch layout, and
 * turns presses on cells into actions. All pages share one grid, and turning a page just changes
 * the cell it starts from. A pressed item is offered to the other open windows first and is picked
 * up if none takes it. The context menu covers using, examining, dropping and splitting, mostly by
 * emitting signals for others to act on.
 */
#include "src/UI/Character/inventory_ui.h"

#include <algorithm>
#include <ranges>

#include "engine/core/tree.h"
#include "engine/text/numbers.h"
#include "src/Chat/testi_gioco.h"
#include "src/Services/items.h"
#include "src/Services/locale.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/kalvo2_ui.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Kit/uses_bag_items.h"

using Kalvo2Ui::barra_titolo;

namespace {

constexpr float WIDTH = 262;
constexpr float HEIGHT = 456;                     // nine rows with the title above, and pages and gold below
constexpr float BELOW_MAP = 196, ABOVE_EXP = 64;  // what the display needs of the screen's edge
constexpr Color GOLD = {0.85f, 0.7f, 0.35f};

BoxStyle flat(Color fill, Color border = {0.45f, 0.35f, 0.2f, 0.9f}) {
    return {.fill = fill, .border = border, .border_width = 1, .radius = 2};
}

// The classic style may be absent, and then a flat dark one stands in. Padding is cleared in both
// cases, so that the contents keep their distances from the panel's edge.
BoxStyle board() {
    std::optional<BoxStyle> style = ClassicStyle::_crea_stylebox_board();
    if (!style) style = flat({0.08f, 0.06f, 0.04f, 0.92f});
    style->padding = {};
    return *style;
}

ButtonStyle page_style() {
    return {
        .normal = {flat({0.18f, 0.12f, 0.06f, 0.9f}), GOLD},
        .hover = {flat({0.3f, 0.22f, 0.08f, 0.95f}), GOLD},
        .pressed = {flat({0.35f, 0.25f, 0.1f, 0.95f}), GOLD},
    };
}

}  // namespace

InventoryUI::InventoryUI(PlayerItems& items)
    : DraggableWindow({.name = "InventoryUI", .visible = false}), _items(items) {
    // This has to come first: the layout sets cells, the gold label and the page buttons, which
    // the rest of the constructor uses.
    add(is_touch_ui() ? panel_for_fingers() : panel_for_mouse());
    cells->pressed.connect(this, &InventoryUI::_on_cell_pressed);
    cells->pressed_otherwise.connect(this, &InventoryUI::_on_cell_pressed_otherwise);
    _menu = add<PopupMenu>("InventoryContextMenu");
    _menu->pressed.connect(this, &InventoryUI::_on_menu);
    if (is_touch_ui()) _menu->font_size = 18, _menu->row_gap = 12;
    cells->follow(items, ItemPlace::bag);
    set_page(0);
    set_gold(0);
}

std::unique_ptr<Panel> InventoryUI::panel_for_mouse() {
    // It looks like the crosses of other windows, but takes clicks beside its enamel, too.
    const BoxStyle enamel = {
        .fill = {0.62f, 0.31f, 0.19f},
        .fill_below = Color(0.54f, 0.25f, 0.15f),
        .border = {0.72f, 0.41f, 0.23f},
        .border_width = 1,
        .radius = 2,
    };
    const ButtonStyle letter = {
        .normal = {.text = {0.96f, 0.86f, 0.75f}},
        .hover = {.text = {1, 1, 1}},
        .pressed = {.text = {0.8f, 0.6f, 0.5f}},
    };
    const auto page = [this](int number) {
        return page_button(
            number,
            {.min_size = {24, 18}, .text = std::to_string(number + 1), .font_size = 11, .style = page_style()}
        );
    };
    button storage = storage_button();
    // Both anchors are the lower right corner and the last two numbers are insets from it, so the
    // button is 35 - 14 = 21 wide and 24 - 3 = 21 high. The shop button has the same size and lies
    // 25 further left.
    storage.place = stretched({1, 1}, {1, 1}, {-35, -24, 14, 3});
    button shop = shop_button();
    shop.place = stretched({1, 1}, {1, 1}, {-60, -24, 39, 3});
    // The panel hangs at the middle of the right edge, moved down by (196 - 64) / 2 = 66. That
    // centres it in the room between the map above and the bar below, not on the whole screen.
    return panel{
        .name = "Panel",
        .place =
            {
                .parent_point = {1, 0.5f},
                .own_point = {1, 0.5f},
                .offset = {0, (BELOW_MAP - ABOVE_EXP) / 2},
            },
        .min_size = {WIDTH, HEIGHT},
        .style = board(),
    }(
        barra_titolo{
            .name = "TitleBar",
            .place = stretched({0, 0}, {1, 0}, {8, 7, 7, -30}),
        },
        label{
            .place = stretched({0, 0}, {1, 0}, {0, 6, 0, -28}),
            .text = translated("INVENTORY_TITLE"),
            .font_size = 16,
            .font = Kalvo2Ui::TITLE_FONT,
            .bold = true,
            .align = Align::centre,
        },
        cells =
            item_grid{
                .name = "InventoryGrid",
                .place = {.parent_point = {0.5f, 0}, .own_point = {0.5f, 0}, .offset = {0, 34}},
                .columns = ItemCell::COLUMNS,
                .rows = ItemCell::ROWS,
            },
        row{.name = "PageBar", .place = {.parent_point = {0.5f, 1}, .own_point = {0.5f, 0}, .offset = {0, -43}}}(
            each(ItemCell::BAG_PAGES, page)
        ),
        _gold_label =
            label{
                .name = "GoldLabel",
                .place = pinned({0, 1}, {14, -6}),
                .font_size = 12,
                .color = GOLD,
                .shadow = {1, 1},
            },
        std::move(storage),
        std::move(shop),
        panel{.place = pinned({1, 0}, {-10, 10}), .min_size = {15, 15}, .pointer = Pointer::ignore, .style = enamel},
        button{
            .name = "CloseButton",
            .place = pinned({1, 0}, {-4, 4}),
            .min_size = {28, 24},
            .text = "X",
            .font_size = 12,
            .bold = true,
            .style = letter,
            .focusable = false,
            .pressed = {this, &InventoryUI::hide_window},
        }
    );
}

// On a small screen it covers the map rather than lose its foot.
void InventoryUI::arrange() {
    // The base class lays out the panel first, and its result is then corrected. With a height of
    // 600 the 456 high panel would start at 300 - 228 + 66 = 138, but the lowest start that spares
    // the bottom is 600 - 64 - 456 = 80, so it moves up. With 500 that would be -20, and the outer
    // max keeps the title on the screen at 0.
    DraggableWindow::arrange();
    if (is_touch_ui()) return;
    Panel& panel = *child<Panel>();
    const float lowest = size().y - ABOVE_EXP - panel.size().y;
    panel.lay_out({panel.position().x, std::max(0.0f, std::min(panel.position().y, lowest))}, panel.size());
}

// The button goes to the caller, who adds it to a panel; _page_buttons keeps just a reference, by
// which set_page finds it later. The page number is bound to the press here, so the look passed in
// needs no handler.
std::unique_ptr<Button> InventoryUI::page_button(int page, button look) {
    look.focusable = false;
    look.pressed.connect(this, &InventoryUI::set_page, page);
    return _page_buttons[size_t(page)] = std::move(look);
}

namespace {

// The name is completed to three files for the three looks: "storage" gives storage_0.png,
// storage_1.png and storage_2.png.
button picture_button(const std::string& picture, const char* tooltip) {
    const std::string file = "Assets/Textures/UI/game/new_inventory/" + picture;
    return {
        .tooltip = interfaccia(tooltip),
        .style = picture_looks(file + "_0.png", file + "_1.png", file + "_2.png"),
        .focusable = false,
    };
}

}  // namespace

// It comes without a place, as does the shop's button, because each of the two layouts puts them
// somewhere else.
button InventoryUI::storage_button() {
    button made = picture_button("storage", "SPECIAL_STORAGE");
    made.name = "NewInvButton";
    made.pressed.connect(this, [this] { magazzino_speciale_premuto.emit(); });
    return made;
}

button InventoryUI::shop_button() {
    button made = picture_button("shop", "OFFLINE_SHOP_TITLE");
    made.name = "OfflineShopButton";
    made.pressed.connect(this, [this] { negozio_premuto.emit(); });
    return made;
}

// Numbers out of range are clamped to the first or last page. All page buttons must exist by now,
// since each is set down or up again. Page 2 starts the grid at cell 2 * ItemCell::PAGE.
void InventoryUI::set_page(int page) {
    current_page = std::clamp(page, 0, ItemCell::BAG_PAGES - 1);
    for (int i = 0; i < ItemCell::BAG_PAGES; ++i) _page_buttons[size_t(i)]->down = i == current_page;
    cells->first = current_page * ItemCell::PAGE;
}

// On touch screens a small picture stands before the amount, so the word is left out there.
void InventoryUI::set_gold(i64 amount) { _gold_label->text = (is_touch_ui() ? "" : "Vazo: ") + grouped(amount); }

// The display and the windows below it get their clicks, as if it were no larger than its panel: only the world
// doesn't. Things can be dragged out of it anywhere.
bool InventoryUI::takes(Vec2 own_point) const {
    // The point is in this window's coordinates; it is taken to the parent's and from there back
    // into the other window's before that one is asked. Hidden windows don't count.
    const auto lies_there = [&](Control* window) {
        return window->visible && window->hit(window->in_parent().undone(in_parent()(own_point)));
    };
    std::vector<Control*> others = parent()->children<Control>();
    // The question is whether another window wants the point, so the bag must not be asked about
    // itself.
    std::erase(others, this);
    return !screen.dragged && std::ranges::none_of(others, lies_there);
}

// A bag that was already open is left alone, so it also stays open when the other window closes.
// Only a bag opened here is closed here, and not while a visible window can still use its items.
Task InventoryUI::open_beside(Ref<Control> window) {
    if (visible) co_return;
    show_window();
    // The lambda holds its own copy of the reference, because the wait goes on long after the
    // caller has returned.
    co_await until([window] { return !is_shown(window); });
    const auto has_use = [](const Control* other) {
        return other->visible && dynamic_cast<const UsesBagItems*>(other);
    };
    if (std::ranges::none_of(parent()->children<Control>(), has_use)) hide_window();
}

// ---- What the player does with them ----

void InventoryUI::_on_cell_pressed(int slot) {
    if (!cells->at(slot)) return;
    // Windows are asked from the last child to the first. The first visible one whose use_from_bag
    // returns true gets the item and ends the search, so the order of the children decides when
    // two could use it.
    for (Control* window : std::views::reverse(parent()->children<Control>())) {
        auto* user = dynamic_cast<UsesBagItems*>(window);
        if (user && window->visible && user->use_from_bag(slot)) return;
    }
    cells->pick_up(slot);
}

void InventoryUI::_on_cell_pressed_otherwise(int slot, int button) {
    constexpr int RIGHT = 2, MIDDLE = 3;
    // A resting finger stands in for the right button, which a touch screen doesn't have.
    if (button == RIGHT || button == FINGER_RESTS) open_menu(slot);
    if (button == MIDDLE) item_dropped.emit(slot);
}

namespace {

enum Action { USE, EXAMINE, DROP, SPLIT };

// Decides just the wording of the menu's first entry, equip or use; the action behind it is the
// same.
bool is_worn(const std::string& type) {
    return type == "ITEM_WEAPON" || type == "ITEM_ARMOR" || type == "ITEM_COSTUME";
}

}  // namespace

void InventoryUI::open_menu(int slot) {
    _items.in_hand.reset();
    // The menu answers later and with an action number alone, so the slot has to be remembered for
    // _on_menu.
    _menu_slot = slot;
    _menu->entries = {
        {.text = translated(is_worn(item_kind(cells->at(slot)->vnum).type) ? "MOB_INV_EQUIP" : "MOB_INV_USE"),
         .id = USE},
        {.text = translated("MOB_INV_EXAMINE"), .id = EXAMINE, .disabled = !item_inspected.is_heard()},
        {.separator = true},
        {.text = translated("MOB_INV_DROP"), .id = DROP},
    };
    const bool has_no_shift_key = is_touch_ui();
    // Index 2 is behind use and examine and before the separator. A single item gets no such
    // entry, as there is no part of it to take.
    if (has_no_shift_key && cells->at(slot)->count > 1)
        _menu->entries.insert(_menu->entries.begin() + 2, {.text = translated("MOB_INV_SPLIT"), .id = SPLIT});
    _menu->open(tree().input.pointer_position());
}

void InventoryUI::_on_menu(int action) {
    switch (action) {
        // Use, examine and drop just tell the listeners; split acts on the grid itself.
        case USE: return _items.use_wanted.emit({ItemPlace::bag, _menu_slot});
        case EXAMINE: return item_inspected.emit(_menu_slot);
        case DROP: return item_dropped.emit(_menu_slot);
        case SPLIT: return cells->pick_up_part(_menu_slot);
    }
}
