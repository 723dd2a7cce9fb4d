/*
 * Builds the pet window once and from then on just writes new values into it. The constructor
 * keeps references to the labels, bars and buttons that change later, and the setters write
 * through them, in any order. A press on the summon button leaves as a request signal; the window
 * itself changes when set_pet_summoned() is called.
 */
#include "src/Spare/Windows/pet_info_ui.h"

#include <algorithm>

#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

PetInfoUI::PetInfoUI()
    : DraggableWindow({.name = "PetInfoUI", .place = centred, .min_size = {280, 340}, .visible = false}) {
    const auto ability = [this](int slot) {
        return panel{.share = 1, .pointer = Pointer::ignore, .style = slot_bar()}(
            _abilities[slot] = label{.font_size = FONT_SIZE, .align = Align::centre, .ellipsis = true}
        );
    };
    add(board{.title = "Animale", .close = {this, &PetInfoUI::hide_window}}(column{.gap = 7}(
        _name = label{.font_size = 16, .color = GOLD, .align = Align::centre},
        _level = label{.align = Align::centre},
        row{}(small_text("HP"), _hp = value()),
        _hp_bar = bar({0.35f, 0.7f, 0.3f}, {0.16f, 0.4f, 0.15f}),
        row{}(small_text("Esperienza"), _exp = value()),
        _exp_bar = bar({0.35f, 0.6f, 0.9f}, {0.15f, 0.3f, 0.55f}),
        barra_orizzontale{},
        heading("Abilita'"),
        row{}(each(ABILITY_SLOTS, ability)),
        _auto_loot = button{.text = "Auto-Raccolta", .style = theme.toggle_switch},
        _summon = button{.text = "Evoca", .pressed = {this, &PetInfoUI::_on_summon_pressed}}
    )));
    // The setters use the references that add() has just filled, so they can't run any earlier.
    set_pet_info("", 0, 0, 0, 0);
    set_abilities({});
}

void PetInfoUI::set_pet_info(const std::string& pet_name, int level, int hp, int hp_max, double exp_percent) {
    // exp_percent is a share from 0 to 1, and what lies outside is pulled in. 0.456 becomes 45.6:
    // the bar gets that, while the text cuts it to "45%".
    const double percent = std::clamp(exp_percent, 0.0, 1.0) * 100;
    _name->text = pet_name.empty() ? "Nessun animale" : pet_name;
    _level->text = fill_text("Lv. %d", level);
    _hp->text = fill_text("%d / %d", hp, hp_max);
    _hp_bar->most = float(hp_max);
    _hp_bar->value = float(hp);
    _exp->text = fill_text("%d%%", int(percent));
    _exp_bar->value = float(percent);
}

void PetInfoUI::set_pet_summoned(bool summoned) {
    _summoned = summoned;
    _summon->text = summoned ? "Richiama" : "Evoca";
    _summon->tint = summoned ? Color(1.4f, 0.75f, 0.65f) : Color();
}

void PetInfoUI::set_abilities(const std::vector<std::string>& names) {
    for (size_t slot = 0; slot < _abilities.size(); ++slot) {
        const bool known = slot < names.size();
        // Given {"Morso", ""}, the slots show "Morso", "-" and "-", and only the third is dim, as
        // the list doesn't reach it.
        _abilities[slot]->text = known && !names[slot].empty() ? names[slot] : "-";
        _abilities[slot]->color = known ? theme.text : DIM;
    }
}

void PetInfoUI::set_auto_loot(bool enabled) { _auto_loot->down = enabled; }

void PetInfoUI::_on_summon_pressed() {
    // _summoned stays as it is here, so until set_pet_summoned() is called another press sends the
    // same request again.
    if (_summoned) pet_unsummon_requested.emit();
    else pet_summon_requested.emit();
}
