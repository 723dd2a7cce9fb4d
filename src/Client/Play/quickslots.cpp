/*
 * Keeps the slots' entries in gc._quickslot_data, draws them in the bar and on the touch controls,
 * and carries out what they hold. An entry is a type and a number: a cell for an item, a position
 * in the skill window for a skill, an action for an emotion. What the server tells goes through
 * set() and swap(), which store and then draw; what the player does is sent to the server. Changed
 * items and cooldowns lead to show() as well, so that all drawing is done there.
 */
#include "src/Client/Play/quickslots.h"

#include <utility>

#include "src/Client/Play/skill_use.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Player/skill_positions.h"
#include "src/Services/items.h"
#include "src/Services/skill_database.h"
#include "src/Services/skill_icon.h"
#include "src/UI/Character/azioni_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Touch/mobile_controls.h"

namespace {

// In his bag, or on him: a sword stays on its slot while he wears it.
std::optional<ItemCell> item_cell(const QuickslotEntry& entry) {
    constexpr int INVENTORY = 1;
    return entry.type == QuickslotEntry::item ? cell_at(INVENTORY, entry.value) : std::nullopt;
}

int action_in(const QuickslotEntry& entry) { return entry.type == QuickslotEntry::emotion ? entry.value : 0; }

}  // namespace

Quickslots::Quickslots(GameClient& game_client) : Node("Quickslots"), gc(game_client) {
    // The entry holds a cell and not the item, so the slot must be drawn again when that cell's
    // content changes.
    gc.items.changed.connect(this, &Quickslots::item_changed);
}

int Quickslots::skill_in(int position) const {
    const QuickslotEntry& entry = gc._quickslot_data.at(size_t(position));
    // The number in the entry is a position, not a skill's ID, and must be translated before the
    // skill's data can be looked up.
    return entry.type == QuickslotEntry::skill ? id_skill_da_posizione(gc, entry.value) : 0;
}

// ---- What the server tells ----

void Quickslots::set(int position, QuickslotEntry entry) {
    // A position past the end is ignored, and so nothing is drawn for it.
    if (position >= std::ssize(gc._quickslot_data)) return;
    gc._quickslot_data[size_t(position)] = entry;
    show(position);
}

void Quickslots::swap(int a, int b) {
    auto& slots = gc._quickslot_data;
    if (std::max(a, b) >= std::ssize(slots)) return;
    std::swap(slots[size_t(a)], slots[size_t(b)]);
    show(a);
    show(b);
}

// ---- What shows ----

void Quickslots::show_all() {
    for (int position = 0; position < std::ssize(gc._quickslot_data); ++position) show(position);
}

void Quickslots::show(int position) {
    // Without a display the data is still kept; show_all() draws it once there is one.
    if (!gc.game_hud) return;
    const auto cell = item_cell(gc._quickslot_data[size_t(position)]);
    const ItemRecord* item = cell ? gc.items.at(*cell) : nullptr;
    const int skill = skill_in(position), action = action_in(gc._quickslot_data[size_t(position)]);
    // The entry has one type, so at most one of the three pictures applies. For an empty slot, or
    // an item that is gone, skill is 0 and its picture stays.
    Picture icon = skill_icon(skill);
    if (item) icon = item_icon(item->vnum);
    if (action) icon = AzioniUI::icona(action);
    if (gc.mobile_controls) gc.mobile_controls->show_quickslot(position, icon);
    QuickslotBar& bar = *gc.game_hud->quickslots;
    bar.set_quickslot_icon(position, icon);
    // A number shows from two on; a single item has none.
    bar.set_quickslot_label(position, item && item->count > 1 ? std::to_string(item->count) : "");
    bar.set_quickslot_cooldown(position, _cooling.contains(skill));
}

void Quickslots::item_changed(ItemCell cell) {
    // All slots are looked at, because several can point to the same cell. Slots without an item
    // never equal a cell.
    for (int position = 0; position < std::ssize(gc._quickslot_data); ++position)
        if (item_cell(gc._quickslot_data[size_t(position)]) == cell) show(position);
}

void Quickslots::update(double) {
    std::set<int> cooling = gc.skills.cooling();
    // Compared in each frame, but drawn only when a skill has begun or ended its cooldown.
    if (cooling == _cooling) return;
    // Must come before show_all(), since show() reads _cooling.
    _cooling = std::move(cooling);
    show_all();
}

// ---- What the player does ----

// Potions would be gone before he lets go, and a blessing off again.
bool Quickslots::is_used_again_while_held(int slot) const {
    const int skill = skill_in(slot);
    // Skill 0, for a slot without one, gives false, so items and emotions aren't repeated.
    return skill && !SkillDatabase::ha_flag(skill, "TOGGLE");
}

void Quickslots::_on_quickslot_used(int slot) {
    const auto cell = item_cell(gc._quickslot_data[size_t(slot)]);
    // If the cell is empty by now, nothing is used, and the slot ends at the log line below.
    if (cell && gc.items.at(*cell)) return gc.items.use_wanted.emit(*cell);
    if (const int action = action_in(gc._quickslot_data[size_t(slot)])) return void(AzioniUI::esegui(gc, action));
    if (const int skill = skill_in(slot)) return gc.skill_use.usa_skill_id(skill, slot);
    log_line("[Quickslot] F%d - nessuna skill assegnata", slot + 1);
}

// It shows at once, as the server will keep it.
void Quickslots::_on_quickslot_assigned(int global_slot, const std::string& dtype, int did) {
    const bool skill = dtype == "skill";
    const int type = skill                ? QuickslotEntry::skill
                     : dtype == "emotion" ? QuickslotEntry::emotion
                                          : QuickslotEntry::item;
    // The reverse of skill_in(): the caller gives a skill's ID, while the slot and the server take
    // its position in the window.
    const int value = skill ? posizione_da_id_skill(gc, did) : did;
    // A skill that his window doesn't hold has no position, so neither the server nor the slot
    // hears of it.
    if (skill && value <= 0) return log_line("[QS] skill %d non e' nella finestra abilita' del PG", did);
    gc.network_manager.send_quickslot_add(global_slot, type, value);
    set(global_slot, {type, value});
}

// Unlike an assignment this isn't shown at once: the slots change when swap() is called. Emptying
// one is only sent, too.
void Quickslots::_on_quickslot_moved(int from, int to) { gc.network_manager.send_quickslot_swap(from, to); }
void Quickslots::_on_quickslot_emptied(int slot) { gc.network_manager.send_quickslot_del(slot); }
