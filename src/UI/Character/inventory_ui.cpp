#include "src/UI/Character/inventory_ui.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/text/numbers.h"
#include "src/Services/audio_manager.h"
#include "src/Services/items.h"
#include "src/Services/locale.h"
#include "src/Services/tooltip_manager.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/icone_griglia.h"

namespace {

constexpr float CELL = 40, GAP = 2, WIDTH = 262;
constexpr float HEIGHT = 456;                     // nine rows with the title above, and pages and gold below
constexpr float BELOW_MAP = 196, ABOVE_EXP = 64;  // what the display needs of the screen's edge
constexpr Color GOLD = {0.85f, 0.7f, 0.35f};

BoxStyle flat(Color fill, Color border = {0.45f, 0.35f, 0.2f, 0.9f}) {
    return {.fill = fill, .border = border, .border_width = 1, .radius = 2};
}

BoxStyle board() {
    std::optional<BoxStyle> style = ClassicStyle::_crea_stylebox_board();
    if (!style) style = flat({0.08f, 0.06f, 0.04f, 0.92f});
    style->padding = {};
    return *style;
}

BoxStyle cell_style() {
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

InventoryUI::InventoryUI(PlayerItems& items)
    : DraggableWindow({.name = "InventoryUI", .visible = false}), _items(items) {
    const BoxStyle cell = cell_style();
    BoxStyle lit = cell;
    lit.tint = {1.5f, 1.4f, 1.2f};
    const ButtonStyle cells = {.normal = {cell}, .hover = {lit}, .pressed = {cell}, .disabled = {cell}};
    const ButtonStyle cross = {
        .normal = {flat({0.35f, 0.12f, 0.1f, 0.9f}, {0.55f, 0.2f, 0.15f, 0.8f}), {1, 0.7f, 0.6f}},
        .hover = {flat({0.5f, 0.15f, 0.12f, 0.95f}, {0.55f, 0.2f, 0.15f, 0.8f}), {1, 0.7f, 0.6f}},
        .pressed = {flat({0.25f, 0.08f, 0.07f, 0.95f}, {0.55f, 0.2f, 0.15f, 0.8f}), {1, 0.7f, 0.6f}},
    };
    std::vector<Ref<Button>> slots;
    auto& board_panel = add(panel{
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
        }(each(
            SLOTS_PER_PAGE,
            [&](int i) {
                auto made = button{
                    .min_size = Vec2(CELL),
                    .style = cells,
                    .focusable = false,
                    .pressed = {this, &InventoryUI::_on_cell_clicked, i},
                    .pointed = {this, &InventoryUI::_on_cell_pointed, i},
                }();
                made->notes.set(AudioMuto());
                slots.push_back(*made);
                return made;
            }
        )),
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
    _menu = add<PopupMenu>("InventoryContextMenu");
    _menu->pressed.connect(this, &InventoryUI::_on_menu);
    _icons = board_panel.add<IconeGriglia>(std::move(slots), INVENTORY_COLS);
    _items.changed.connect(this, [this](ItemCell cell) {
        if (cell.place == ItemPlace::bag) item_changed(cell.number);
    });
    set_page(0);
    set_gold(0);
}

std::unique_ptr<Button> InventoryUI::page_button(int page) {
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
    current_page = std::clamp(page, 0, INVENTORY_PAGES - 1);
    for (int i = 0; i < INVENTORY_PAGES; ++i) _page_buttons[size_t(i)]->down = i == current_page;
    for (int i = 0; i < SLOTS_PER_PAGE; ++i) show_cell(current_page * SLOTS_PER_PAGE + i);
    pick(_picked);
}

void InventoryUI::show_cell(int slot) {
    if (slot / SLOTS_PER_PAGE != current_page) return;
    const int shown_as = slot % SLOTS_PER_PAGE;
    const ItemRecord* item = item_in(slot);
    if (item) _icons->imposta(shown_as, item->vnum, item->count > 1 ? std::to_string(item->count) : "");
    else _icons->svuota(shown_as);
}

void InventoryUI::item_changed(int slot) {
    show_cell(slot);
    if (_picked == slot && !item_in(slot)) pick({});
    if (_described == slot) describe(slot);
}

void InventoryUI::set_gold(i64 amount) { _gold_label->text = "Vazo: " + grouped(amount); }

// ---- What the player does with them ----

int InventoryUI::cell_at(int visual_index) const {
    return current_page * SLOTS_PER_PAGE + _icons->proprietario(visual_index);
}

void InventoryUI::_on_cell_clicked(int visual_index) {
    const int slot = cell_at(visual_index);
    if (_picked) {
        const int from = *_picked;
        const ItemRecord* item = item_in(from);
        const int height = item ? item_height(item->vnum) : 1;
        pick({});
        if (from != slot && IconeGriglia::entra(slot % SLOTS_PER_PAGE, height, INVENTORY_COLS, SLOTS_PER_PAGE))
            item_moved.emit(from, slot);
    } else if (item_in(slot)) {
        pick(slot);
        if (auto* audio = service<AudioManager>()) audio->suona_2d("sound/ui/pick.wav", "prendi_oggetto");
    }
}

void InventoryUI::pick(std::optional<int> slot) {
    constexpr Color PICKED = {1.6f, 1.5f, 0.6f};
    _picked = slot;
    for (int i = 0; i < SLOTS_PER_PAGE; ++i)
        _icons->celle[size_t(i)]->own_tint = slot == current_page * SLOTS_PER_PAGE + i ? PICKED : Color();
}

void InventoryUI::_on_cell_pointed(int visual_index, const PointerEvent& event) {
    constexpr int RIGHT = 2, MIDDLE = 3;
    const int slot = cell_at(visual_index);
    if (event.kind != PointerEvent::press || !item_in(slot)) return;
    if (event.button == RIGHT) open_menu(slot);
    if (event.button == MIDDLE) item_dropped.emit(slot);
}

namespace {

enum Action { USE, EXAMINE, DROP };

bool is_worn(const std::string& type) {
    return type == "ITEM_WEAPON" || type == "ITEM_ARMOR" || type == "ITEM_COSTUME";
}

}  // namespace

void InventoryUI::open_menu(int slot) {
    pick({});
    _menu_slot = slot;
    _menu->entries = {
        {.text = translated(is_worn(item_kind(item_in(slot)->vnum).type) ? "MOB_INV_EQUIP" : "MOB_INV_USE"), .id = USE},
        {.text = translated("MOB_INV_EXAMINE"), .id = EXAMINE, .disabled = !item_inspected.is_heard()},
        {.separator = true},
        {.text = translated("MOB_INV_DROP"), .id = DROP},
    };
    _menu->open(tree().input.pointer_position());
}

void InventoryUI::_on_menu(int action) {
    switch (action) {
        case USE: return item_used.emit(_menu_slot);
        case EXAMINE: return item_inspected.emit(_menu_slot);
        case DROP: return item_dropped.emit(_menu_slot);
    }
}

void InventoryUI::update(double) {
    const auto& cells = _icons->celle;
    const Control* const pointed_at = screen.hovered;
    const auto hovered = std::ranges::find_if(cells, [&](const auto& cell) { return cell && cell == pointed_at; });
    const int slot = hovered == cells.end() || !visible ? -1 : cell_at(int(hovered - cells.begin()));
    if (slot != std::exchange(_described, slot)) describe(slot);
}

void InventoryUI::leaving() {
    if (std::exchange(_described, -1) >= 0) describe(-1);
}

void InventoryUI::describe(int slot) const {
    auto* tooltip = service<TooltipManager>();
    if (!tooltip) return;
    const ItemRecord* item = slot < 0 ? nullptr : item_in(slot);
    if (!item) return tooltip->hide_tooltip();
    tooltip->show_item_tooltip(*item);
}
