/*
 * Draws one page of quickslots and turns clicks and drags into signals. The state of all slots
 * lies in _slots under global numbers, while the widgets exist once per visible position and are
 * refilled when the page changes. Player actions change nothing here: they only emit used,
 * assigned, moved or emptied, and the picture follows when a listener calls the set_quickslot
 * methods.
 */
#include "src/UI/Display/quickslot_bar.h"

#include "src/Player/player_items.h"
#include "src/UI/Kit/classic_style.h"

namespace {

constexpr float SLOT_SIZE = 42;
constexpr Color BRIGHT = {2, 1.7f, 1.3f};  // the cells' picture is dark
constexpr Color COOLING = {0.4f, 0.3f, 0.3f, 0.7f};

ButtonStyle slot_style() {
    // The first picture that loads makes the cell; if neither does, the theme's own slot style
    // serves.
    for (const std::string file : {"bio/gold_slot.png", "belt_inventory/slot_normal.png"})
        if (const Picture cell = ClassicStyle::_carica_texture_ui("Assets/Textures/UI/" + file)) {
            const BoxStyle box = {.picture = cell, .tint = BRIGHT};
            BoxStyle lit = box;
            lit.tint = BRIGHT * Color(1.25f, 1.25f, 1.25f);
            return {.normal = {box}, .hover = {lit}, .pressed = {box}, .disabled = {box}};
        }
    return theme.slot;
}

const ButtonStyle& page_style() {
    const auto look = [](Color fill, Color border, Color text) {
        return ButtonStyle::Look{{.fill = fill, .border = border, .border_width = 1, .radius = 2}, text};
    };
    // Built on first use and shared by the page buttons.
    static const ButtonStyle style = {
        .normal = look({0.14f, 0.1f, 0.06f}, {0.42f, 0.32f, 0.16f}, {0.7f, 0.64f, 0.5f}),
        .hover = look({0.25f, 0.18f, 0.08f}, {0.65f, 0.5f, 0.2f}, ClassicStyle::GOLD),
        .pressed = look({0.4f, 0.3f, 0.13f}, {0.8f, 0.64f, 0.3f}, ClassicStyle::GOLD),
    };
    return style;
}

// What a drag from this bar carries: the global number of the slot it left. Having its own type,
// it can't be mistaken for new content, so drop can tell a move from an assignment.
struct CarriedQuickslot {
    int from;
};

label small_text(const std::string& name, Place place, float size, Color color) {
    return {.name = name, .place = place, .font_size = size, .color = color, .outline = 1.5f, .shadow = {1, 1}};
}

}  // namespace

std::optional<std::pair<std::string, int>> quickslot_content(const std::any& thing) {
    if (const auto* data = std::any_cast<QuickslotDragData>(&thing))
        if (data->type == "skill" || data->type == "item" || data->type == "emotion") return {{data->type, data->id}};
    // Only things lying in the bag count; an item picked up from another place falls through to
    // none.
    if (const auto* item = std::any_cast<CarriedItem>(&thing))
        if (item->from.place == ItemPlace::bag) return {{"item", item->from.number}};
    return {};
}

QuickslotBar::QuickslotBar(PlayerItems& items) : Row({.name = "QuickslotsContainer", .gap = 3}), _items(items) {
    add(column{.name = "QSWrapper", .gap = 2}(
        row{.name = "QSPageRow", .gap = 3}(each(QS_PAGES, [this](int page) { return page_button(page); })),
        row{.name = "QSSlotRow", .gap = 3}(each(QS_SLOTS_PER_PAGE, [this](int index) { return slot(index); }))
    ));
    // Has to come last: it writes to the page buttons, slot buttons and labels that the lines
    // above create.
    show_page(0);
}

std::unique_ptr<Button> QuickslotBar::page_button(int page) {
    return _qs_page_buttons[size_t(page)] = button{
               .name = fill_text("QSPage_%d", page),
               .place = pinned({0, 0}),
               .min_size = {18, 14},
               .text = std::to_string(page + 1),
               .font_size = 10,
               .style = page_style(),
               .focusable = false,
               .pressed = {this, &QuickslotBar::show_page, page},
           };
}

std::unique_ptr<DropArea> QuickslotBar::slot(int index) {
    label key = small_text("KeyLabel", pinned({1, 1}, {-4, -1}), 9, ClassicStyle::TEXT);
    key.text = fill_text("F%d", index + 1);
    Shown& shown = _shown[size_t(index)];
    // Takes new content as well as a slot dragged from this same bar. drop relies on this check
    // and doesn't repeat it.
    return drop_area{
        .name = fill_text("DropArea_%d", index),
        .accepts = [](const std::any& thing
                   ) { return quickslot_content(thing) || std::any_cast<CarriedQuickslot>(&thing); },
        .dropped = {this, &QuickslotBar::drop, index},
    }(quickslot_buttons[size_t(index)] =
          button{
              .name = fill_text("Quickslot_%d", index),
              .min_size = Vec2(SLOT_SIZE),
              .style = slot_style(),
              .focusable = false,
              .pressed = {this, &QuickslotBar::press, index},
              .pulled = {this, &QuickslotBar::drag, index},
          }(shown.icon = picture_box{.place = stretched({0, 0}, {1, 1}, 5), .min_size = {1, 1}, .fit = Fit::keep},
            std::move(key),
            shown.label = small_text("SkillLvl", pinned({0, 0}, {4, 1}), 9, {0.5f, 1, 0.5f}),
            shown.cooldown = small_text("CooldownLabel", centred, 12, {1, 0.3f, 0.3f})));
}

// ---- What the player does ----

// What he has picked up in his bag he puts down here.
void QuickslotBar::press(int index) {
    // With something suitable in hand a click puts it down; otherwise, even with something
    // unsuitable in hand, the click uses the slot.
    if (!_items.in_hand || !quickslot_content(*_items.in_hand)) return use(index);
    // The hand is emptied before drop emits its signal, so listeners already find it empty.
    drop(index, *std::exchange(_items.in_hand, std::nullopt));
}

void QuickslotBar::drag(int index) {
    // The global number is fixed when the drag begins, so turning the page on the way doesn't
    // change which slot is meant.
    const int from = global(index);
    const Picture& icon = _slots[size_t(from)].icon;
    if (!icon) return;
    const auto let_go = [this, from](Vec2 point, const Control*) {
        // The point is brought into the bar's own coordinates first. Let go outside the bar, the
        // slot is emptied; between two slots, still inside, nothing happens.
        if (!contains(to_screen().undone(point))) emptied.emit(from);
    };
    start_drag(CarriedQuickslot{from}, picture_box{.min_size = {32, 32}, .picture = icon}, {this, let_go});
}

void QuickslotBar::drop(int index, const std::any& thing) {
    const int to = global(index);
    if (const auto* carried = std::any_cast<CarriedQuickslot>(&thing)) {
        // Back on its own slot: no signal.
        if (carried->from != to) moved.emit(carried->from, to);
        return;
    }
    // Dereferenced without a test, because accepts and press have both made sure that there is
    // content.
    const auto [type, id] = *quickslot_content(thing);
    assigned.emit(to, type, id);
}

// ---- What shows ----

void QuickslotBar::show_page(int page) {
    // Adding QS_PAGES first keeps the remainder from being negative one step below zero: -1
    // becomes 3, and 4 becomes 0. A page below -4 would still come out negative and must not be
    // passed.
    _qs_page = (page + QS_PAGES) % QS_PAGES;
    for (int i = 0; i < QS_PAGES; ++i) _qs_page_buttons[size_t(i)]->down = i == _qs_page;
    for (int i = 0; i < QS_SLOTS_PER_PAGE; ++i) show_slot(i);
}

void QuickslotBar::show_slot(int index) {
    const Slot& slot = _slots[size_t(global(index))];
    const Shown& shown = _shown[size_t(index)];
    shown.icon->picture = slot.icon;
    shown.label->text = slot.label;
    shown.cooldown->text = slot.cooling ? "CD" : "";
    quickslot_buttons[size_t(index)]->own_tint = slot.cooling ? COOLING : Color();
    shown.icon->tint = slot.cooling ? COOLING : Color();
}

// The setters all go through here. Numbers out of range are ignored, and the widgets are touched
// only if the slot is on the visible page: 12 is page 1, position 3. On other pages the new state
// waits in _slots for show_page.
void QuickslotBar::change(int global_slot, const std::function<void(Slot& slot)>& change_it) {
    if (global_slot < 0 || global_slot >= SLOTS) return;
    change_it(_slots[size_t(global_slot)]);
    if (global_slot / QS_SLOTS_PER_PAGE == _qs_page) show_slot(global_slot % QS_SLOTS_PER_PAGE);
}

void QuickslotBar::set_quickslot_icon(int global_slot, const Picture& icon) {
    change(global_slot, [&](Slot& slot) { slot.icon = icon; });
}
void QuickslotBar::set_quickslot_label(int global_slot, const std::string& text) {
    change(global_slot, [&](Slot& slot) { slot.label = text; });
}
void QuickslotBar::set_quickslot_cooldown(int global_slot, bool is_cooling) {
    change(global_slot, [&](Slot& slot) { slot.cooling = is_cooling; });
}
