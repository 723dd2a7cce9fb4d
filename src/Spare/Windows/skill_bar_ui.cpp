/*
 * Runs a row of skill slots, each with its skill, the seconds left to wait, a button and the shade
 * over it. Clicks and keys meet in activate(), which emits skill_activated if the slot is ready.
 * That starts no cooldown: whoever hears the signal calls start_cooldown(), and update() counts it
 * down. Slots count from 0, so F1 is slot 0.
 */
#include "src/Spare/Windows/skill_bar_ui.h"

#include "src/Services/locale.h"

SkillBarUI::SkillBarUI() : Control({.name = "SkillBarUI", .pointer = Pointer::ignore}) {
    const auto make = [this](int slot) { return slot_button(slot); };
    add(row{.name = "SlotsContainer", .place = centred, .gap = 4}(each(NUM_SLOTS, make)));
}

std::unique_ptr<Button> SkillBarUI::slot_button(int slot) {
    Slot& made = _slots[size_t(slot)];
    const std::string key = fill_text("F%d", slot + 1);
    return made.button =
               button{
                   .min_size = {50, 50},
                   .tooltip = fill_text("Slot %d (%s)", slot + 1, key),
                   .text = key,
                   .icon_size = {46, 46},
                   .focusable = false,
                   .pressed = {this, &SkillBarUI::activate, slot},
               }(made.shade = panel{
                     .place = fill_parent,
                     .pointer = Pointer::ignore,
                     .visible = false,
                     .style = BoxStyle{.fill = {0, 0, 0, 0.6f}},
                 });
}

void SkillBarUI::set_skill(int slot, int skill_id, const Picture& icon, const std::string& skill_name) {
    if (!known(slot)) return;
    const std::string key = fill_text("F%d", slot + 1);
    Slot& own = _slots[size_t(slot)];
    // The cooldown isn't touched, so a new skill takes over the time that is left in its slot.
    own.skill = skill_id;
    own.button->icon = icon;
    own.button->text = icon ? "" : key;
    if (!skill_name.empty()) own.button->tooltip = fill_text("%s (%s)", skill_name, key);
}

void SkillBarUI::clear_skill(int slot) {
    if (!known(slot)) return;
    set_skill(slot, -1);
    start_cooldown(slot, 0);
    _slots[size_t(slot)].button->tooltip = fill_text(translated("SKILLBAR_EMPTY_SLOT"), slot + 1);
}

void SkillBarUI::start_cooldown(int slot, double seconds) {
    if (!known(slot)) return;
    // Replaces what was left rather than adding to it; zero or less means ready.
    _slots[size_t(slot)].cooldown = seconds;
    _slots[size_t(slot)].shade->visible = seconds > 0;
}

int SkillBarUI::get_skill_id(int slot) const { return known(slot) ? _slots[size_t(slot)].skill : -1; }

// For an unknown slot get_skill_id() gives -1, so && stops before _slots is read out of range.
bool SkillBarUI::is_slot_ready(int slot) const { return get_skill_id(slot) >= 0 && _slots[size_t(slot)].cooldown <= 0; }

// Goes through start_cooldown() so that the shade vanishes in the same step in which the time
// reaches 0.
void SkillBarUI::update(double delta) {
    for (int slot = 0; slot < NUM_SLOTS; ++slot)
        if (const double left = _slots[size_t(slot)].cooldown; left > 0)
            start_cooldown(slot, std::max(0.0, left - delta));
}

bool SkillBarUI::raw_key(const KeyEvent& event) {
    // F3 gives 2. Keys other than F1 to F8 fall outside the slots, and known() turns them down.
    const int slot = int(event.key) - int(Key::f1);
    if (!event.pressed || event.repeated || !known(slot) || !visible_in_tree()) return false;
    activate(slot);
    // True even where the slot was empty or still waiting.
    return true;
}

void SkillBarUI::activate(int slot) {
    if (is_slot_ready(slot)) skill_activated.emit(slot);
}
