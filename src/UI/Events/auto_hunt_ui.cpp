/*
 * Builds the window once, then keeps the hunt's settings in its own controls: the slider holds the
 * range and the buttons hold the skills. What the player does leaves through two signals, while
 * set_active and set_settings bring in state from outside. Lamp, state text and switch are painted
 * in set_active alone, so they agree with each other.
 */
#include "src/UI/Events/auto_hunt_ui.h"

#include <algorithm>

#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/kalvo2_ui.h"

using namespace Kalvo2Ui;

namespace {

constexpr Color HUNTS = {0.15f, 0.6f, 0.15f}, RESTS = {0.6f, 0.15f, 0.15f};
constexpr Color HUNTS_TEXT = {0.45f, 0.85f, 0.45f};

// Each look fades to half its light at the bottom: RESTS has a red of 0.6, so the normal look runs
// from 0.48 to 0.24.
ButtonStyle painted(Color color) {
    ButtonStyle style = theme.button;
    const auto paint = [color](ButtonStyle::Look& look, float light) {
        look.box.fill = color * Color(light, light, light);
        look.box.fill_below = color * Color(light / 2, light / 2, light / 2);
    };
    paint(style.normal, 0.8f);
    paint(style.hover, 1.1f);
    paint(style.pressed, 0.6f);
    return style;
}

}  // namespace

AutoHuntUI::AutoHuntUI()
    : DraggableWindow({.name = "AutoHuntUI", .place = centred, .min_size = {300, 0}, .visible = false}) {
    const auto settings_changed = [this] { autohunt_settings_changed.emit(); };
    const auto range_moved = [=, this](float) {
        show_range();
        settings_changed();
    };
    // Numbers count from 0 and captions from 1. Storing the button here is what lets
    // get_skill_rotation read it later.
    const auto skill = [=, this](int number) {
        return _skills[size_t(number)] = button{
                   .share = 1,
                   .text = std::to_string(number + 1),
                   .style = theme.toggle_switch,
                   .toggled = {this, [=](bool) { settings_changed(); }},
               };
    };
    const auto press = [this] {
        // The state changes before the signal, so a listener that calls get_active gets the new
        // one.
        set_active(!_active);
        autohunt_toggled.emit(_active);
    };
    add(board{.title = testo("AUTOHUNT_TITLE"), .close = {this, &AutoHuntUI::hide_window}}(column{.gap = 10}(
        row{.gap = 8}(
            _lamp = panel{.place = centred, .min_size = {12, 12}, .pointer = Pointer::ignore},
            _state = label{.share = 1}
        ),
        _switch = button{.min_size = {0, 34}, .pressed = {this, press}},
        heading(testo("AUTOHUNT_RANGE")),
        row{.gap = 10}(
            _range = slider{.share = 1, .least = 1, .most = 15, .value = 5, .changed = {this, range_moved}},
            _range_text = label{.min_size = {44, 0}, .align = Align::right}
        ),
        heading(testo("AUTOHUNT_SKILLS_TITLE")),
        row{.gap = 8}(each(SKILLS, skill))
    )));
    // These fill the controls that the tree above has just made, so they can't come before it.
    show_range();
    set_active(false);
}

void AutoHuntUI::show_range() { _range_text->text = formatta("AUTOHUNT_RANGE_FMT", get_range_meters()); }

void AutoHuntUI::set_active(bool active) {
    _active = active;
    _lamp->style = BoxStyle{.fill = active ? HUNTS : RESTS, .border = theme.line, .border_width = 1};
    _state->text = testo(active ? "AUTOHUNT_STATE_ACTIVE" : "AUTOHUNT_STATE_NONE");
    _state->color = active ? HUNTS_TEXT : RED;
    _switch->text = testo(active ? "AUTOHUNT_STOP" : "AUTOHUNT_START");
    // The switch wears the colour of what pressing it leads to: red while the hunt runs.
    _switch->style = painted(active ? RESTS : HUNTS);
}

AutoHuntUI::Skills AutoHuntUI::get_skill_rotation() const {
    Skills chosen = {};
    std::ranges::transform(_skills, chosen.begin(), [](const Ref<Button>& skill) -> bool { return skill->down; });
    return chosen;
}

void AutoHuntUI::set_settings(int range_m, bool pickup, int potion_thresh, const std::vector<bool>& skills) {
    _range->value = float(std::clamp(range_m, 1, 15));
    show_range();
    _pickup = pickup;
    _potion_threshold = std::clamp(potion_thresh, 10, 90);
    // A shorter list leaves the remaining buttons as they are, and surplus entries are ignored.
    for (size_t i = 0; i < std::min(_skills.size(), skills.size()); ++i) _skills[i]->down = bool(skills[i]);
}
