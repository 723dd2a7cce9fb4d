/*
 * Shows the quickslots and turns their use into requests. The server's news comes in through set()
 * and swap(), which write the session's table, note the skill numbers and redraw the slots. A
 * change in the bag redraws the slots that point to that cell. What the player assigns is only
 * sent to the server; the table here waits for set().
 */
#include "src/Client/quickslots.h"

#include <utility>

#include "src/Client/game_client.h"
#include "src/Client/item_requests.h"
#include "src/Client/skill_positions.h"
#include "src/Network/network_manager.h"
#include "src/Services/items.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/quickslot_bar.h"

Quickslots::Quickslots(GameClient& game_client) : Node("Quickslots"), gc(game_client) {
    gc.items.changed.connect(this, &Quickslots::item_changed);
}

// ---- What the server tells ----

void Quickslots::set(int position, QuickslotEntry entry) {
    if (position < std::ssize(gc._quickslot_data)) gc._quickslot_data[size_t(position)] = entry;
    _update_quickslot_ui(position, entry);
}

void Quickslots::swap(int a, int b) {
    auto& slots = gc._quickslot_data;
    // Both positions have to lie in the table, or nothing is swapped.
    if (std::max(a, b) >= std::ssize(slots)) return;
    std::swap(slots[size_t(a)], slots[size_t(b)]);
    for (const int position : {a, b}) _update_quickslot_ui(position, slots[size_t(position)]);
}

void Quickslots::_update_quickslot_ui(int position, const QuickslotEntry& entry) {
    std::vector<int>& skills = gc._quickslot_skill;
    // Grows the list as far as this position needs and never shrinks it: with 3 entries, position
    // 12 makes it 13 long, and the new ones are 0.
    skills.resize(std::max(skills.size(), size_t(position) + 1));
    // For a skill the entry's value is a position, not the skill's number, so it is translated; a
    // slot with anything else gets 0.
    skills[size_t(position)] = entry.type == QuickslotEntry::skill ? id_skill_da_posizione(gc, entry.value) : 0;
    show(position, entry);
}

// ---- What shows ----

void Quickslots::show_all() {
    int position = 0;
    for (const QuickslotEntry& entry : gc._quickslot_data) show(position++, entry);
}

void Quickslots::show(int position, const QuickslotEntry& entry) {
    if (!gc.game_hud) return;
    const bool holds_item = entry.type == QuickslotEntry::item;
    // An entry names a cell of the bag, not the item, so the item is looked up at each drawing. If
    // the cell is empty, icon and label are cleared.
    const ItemRecord* item = holds_item ? gc.items.at({ItemPlace::bag, entry.value}) : nullptr;
    QuickslotBar& bar = *gc.game_hud->quickslots;
    bar.set_quickslot_icon(position, item ? item_icon(item->vnum) : Picture());
    bar.set_quickslot_label(position, item && item->count > 1 ? std::to_string(item->count) : "");
}

void Quickslots::item_changed(ItemCell cell) {
    if (cell.place != ItemPlace::bag) return;
    int position = 0;
    for (const QuickslotEntry& entry : gc._quickslot_data) {
        // The loop goes on after a match, because several slots may point to the same cell.
        if (entry.type == QuickslotEntry::item && entry.value == cell.number) show(position, entry);
        ++position;
    }
}

// ---- What the player does ----

void Quickslots::_on_quickslot_used(int slot) {
    const QuickslotEntry& entry = gc._quickslot_data[size_t(slot)];
    // Acts on items alone, and sends nothing when the cell has become empty.
    if (entry.type == QuickslotEntry::item && gc.items.at({ItemPlace::bag, entry.value}))
        gc.item_requests._on_item_used(entry.value);
}

void Quickslots::_on_quickslot_assigned(int global_slot, const std::string& dtype, int did) {
    const bool skill = dtype == "skill";
    const int type = skill                ? QuickslotEntry::skill
                     : dtype == "emotion" ? QuickslotEntry::emotion
                                          : QuickslotEntry::item;
    // The way back from the translation in _update_quickslot_ui(): a skill is sent as its
    // position, an item or emotion as the number given.
    const int value = skill ? posizione_da_id_skill(gc, did) : did;
    if (skill && value <= 0) return log_line("[QS] skill %d non e' nella finestra abilita' del PG", did);
    gc.network_manager.send_quickslot_add(global_slot, type, value);
}
