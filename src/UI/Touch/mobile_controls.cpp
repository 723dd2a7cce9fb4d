/*
 * Builds the stick and buttons for fingers, places them, and decides in every frame which of them
 * show. The constructor makes a TouchButton from each description and _layout() gives them their
 * places; update() lays out again when the safe area has changed, then settles what is visible and
 * last repeats held presses. A button's opens_window decides its group, and each group is shifted
 * by its stored offset, held inside the safe area. While the layout editor is there, no window
 * hides anything, so that all groups can be seen.
 */
#include "src/UI/Touch/mobile_controls.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <ranges>

#include "engine/core/find.h"
#include "engine/core/turn.h"
#include "engine/ui/canvas.h"
#include "src/Client/Play/quickslots.h"
#include "src/Client/game_client.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Touch/layout_editor.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/UI/Touch/mobile_layout.h"

namespace {

constexpr int ABOVE_WINDOWS = 50;
constexpr float EDGE = 12;

Rect square(Vec2 middle, float half_width) { return {middle - half_width, Vec2(2 * half_width)}; }

// Needs at least one button: for an empty list the two ends stay swapped and the size comes out
// negative.
Rect bounds(const std::vector<TouchButton*>& buttons) {
    Vec2 from = screen.size, to = {};
    for (const TouchButton* button : buttons) {
        from = glm::min(from, button->center - button->radius);
        to = glm::max(to, button->center + button->radius);
    }
    return {from, to - from};
}

// Below the map, and as far down as there is room.
void put_in_grid(const std::vector<TouchButton*>& buttons, Rect map, float lower_edge) {
    constexpr float RADIUS = 25, DOWN = 58, GAP = 6;
    const int count = int(buttons.size());
    const float top = map.end().y + GAP, across = map.size.x / 3;
    const float room = lower_edge - GAP - top;
    // The last row needs only its diameter of 50 and not the full 58, hence the 8 added: a room of
    // 166 holds three rows, as 174 / 58 = 3. One row is used even where there is no room.
    const int most_rows = std::clamp(int(std::floor((room + 8) / DOWN)), 1, 4);
    // Rounded up: seven buttons in at most three rows take (7 + 2) / 3 = 3 columns.
    const int columns = (count + most_rows - 1) / most_rows;
    for (int i = 0; i < count; ++i) {
        // Rows fill from left to right: with three columns the middles lie 2.5, 1.5 and 0.5
        // columns from the map's right edge. A fourth column would stick out to the left of the
        // map.
        const float from_right = float(columns - i % columns) - 0.5f;
        buttons[size_t(i)]->stand_at(
            {map.end().x - across * from_right, top + RADIUS + float(i / columns) * DOWN},
            RADIUS
        );
    }
}

// The slot is used as an index unchecked, so it has to be a valid one. A type that is neither
// "skill" nor "emotion" is compared as an item.
bool holds(const GameClient& gc, int slot, const std::string& type, int id) {
    const QuickslotEntry& entry = gc._quickslot_data[size_t(slot)];
    if (type == "skill") return gc.quickslots.skill_in(slot) == id;
    return entry.type == (type == "emotion" ? QuickslotEntry::emotion : QuickslotEntry::item) && entry.value == id;
}

}  // namespace

// Earlier buttons lie above: a finger is heard by the topmost one.
MobileControls::MobileControls(GameClient& game_client) : Layer(ABOVE_WINDOWS, "MobileControls"), gc(game_client) {
    pointer = Pointer::stop;
    std::vector<touch_button> all = touch_actions();
    std::ranges::move(touch_windows(), std::back_inserter(all));
    // Actions come first in the list and so are added last, which puts them above the buttons for
    // windows.
    for (touch_button& each : std::views::reverse(all)) {
        TouchButton& made = add(std::move(each));
        // A finger can't pull anything out of a quickslot, since its press uses that. So what is dropped where it lies
        // already leaves it.
        made.assigned.connect(this, [this](int slot, const std::string& type, int id) {
            if (holds(gc, slot, type, id)) gc.quickslots._on_quickslot_emptied(slot);
            else gc.quickslots._on_quickslot_assigned(slot, type, id);
        });
        // At the front, so that _buttons has the order of the descriptions although they are made
        // backwards.
        _buttons.insert(_buttons.begin(), &made);
    }
    _layout();
}

TouchButton* MobileControls::button(std::string_view id) const {
    const auto* found = find_in(_buttons, id, &TouchButton::name);
    return found ? *found : nullptr;
}

// The signal goes out even for an id that no button has. Its listeners run before the button
// fires, and the button is looked up after they are done.
void MobileControls::_trigger(std::string_view id) {
    action_pressed.emit(std::string(id));
    if (const TouchButton* pressed = button(id)) pressed->fire(gc);
}

// ---- Every frame ----

void MobileControls::update(double delta) {
    // Nothing is laid out while hidden; a safe area that changed meanwhile is noticed in the first
    // frame that shows the layer again.
    if (!is_shown(this)) return rilascia_tutto();  // somebody tells a story
    if (_area != safe_area(EDGE)) _layout();
    show_what_is_needed();
    // Comes after the visibility check, which forgets touches on hidden buttons, so that a button
    // that has just vanished isn't repeated.
    repeat_held(delta);
}

// Beside an open window only those that open others, and where one may drop what he drags out of it.
void MobileControls::show_what_is_needed() {
    _window_open = !_editor && gc.mobile_hud && gc.mobile_hud->finestra_aperta();
    for (TouchButton* button : _buttons) {
        const bool takes_dragged = button->quickslot >= 0 && screen.dragged;
        const bool is_needed = !_window_open || button->opens_window;
        const bool in_the_way = !_editor && window_below(button->center, button->radius);
        // During a drag a quickslot shows even beside or beneath a window, since it is where the
        // dragged thing may be dropped.
        button->visible = takes_dragged || (is_needed && !in_the_way);
        if (button->quickslot < 0) continue;
        const int skill = gc.quickslots.skill_in(button->quickslot);
        // As long as the skills aren't known nothing counts as unlearned; a level of 0 would say
        // nothing yet.
        button->unlearned = skill > 0 && gc.skills.are_known() && gc.skills[skill].level == 0;
        button->show_waiting(gc.skills.cooldown_left(skill), gc.skills.cooldown_over(skill));
    }
    // The stick isn't drawn beside an open window, so a walk must not go on without it.
    if (_window_open && _joy_active) release_stick();
    // Tested where the stick rests, and not during a walk: a finger that already walks keeps its
    // stick in sight.
    _stick_covered = !_editor && !_joy_active && window_below(_joy_rest, _joy_radius);
    forget([](const Touch& touch) { return touch.button && !touch.button->visible; });
}

// Large ones reach below the stick and the buttons.
bool MobileControls::window_at(Vec2 point) const {
    // A hit on the window itself counts unless it fills its parent; then one of its parts has to
    // be hit.
    return std::ranges::any_of(gc.ui_container.children<DraggableWindow>(), [point](DraggableWindow* window) {
        const Control* there = window->visible ? window->hit(window->in_parent().undone(point)) : nullptr;
        const bool covers_screen = window->place == fill_parent;  // the bag keeps clicks from the world around it
        return there && (there != window || !covers_screen);
    });
}

// One that only reaches below the rim can be read all the same.
bool MobileControls::window_below(Vec2 middle, float radius) const {
    // A button of radius 40 is tested in its middle and at 20 from it in four directions.
    constexpr Vec2 INSIDE[] = {{0, 0}, {-0.5f, 0}, {0.5f, 0}, {0, -0.5f}, {0, 0.5f}};
    return std::ranges::any_of(INSIDE, [&](Vec2 way) { return window_at(middle + radius * way); });
}

void MobileControls::show_quickslot(int slot, const ::Picture& icon) {
    for (TouchButton* button : _buttons)
        if (button->quickslot == slot) button->content = icon;
}

// ---- Places ----

void MobileControls::_layout() {
    _area = safe_area(EDGE);
    // Returns the offset for the caller to apply, and remembers it for moved().
    const auto put = [this](std::string_view name, Rect usual) {
        return _moved[name] = MobileLayout::scostamento_dentro(name, usual, _area);
    };
    _joy_radius = 1.15f * MobileLayout::unit();
    const Vec2 usual = {_area.position.x + 1.5f * _joy_radius, _area.end().y - 1.4f * _joy_radius};
    _joy_rest = usual + put("joystick", square(usual, _joy_radius));
    // During a walk the stick stays where the finger came down; just its resting place changes.
    if (!_joy_active) _joy_center = _knob = _joy_rest;

    const std::vector<TouchButton*> actions = buttons("azioni");
    // With a unit of 80 the attacking button's middle lies 108 left of and above the area's lower
    // right corner; the others are placed from there.
    const Vec2 attack = _area.end() - 1.35f * MobileLayout::unit();
    for (TouchButton* button : actions)
        button->stand_at(
            attack + button->from_attack * MobileLayout::unit(),
            button->half_width * MobileLayout::unit()
        );
    // Uses the actions' usual places, before their offset is applied, so moving them doesn't
    // rearrange the menu.
    put_in_grid(buttons("menu"), MobileHUD::rect_minimappa(), bounds(actions).position.y);

    // Offsets are added to the centres set just above. Without that fresh start they would pile up
    // with each layout.
    for (const std::string_view name : {"azioni", "menu"}) {
        const Vec2 way = put(name, bounds(buttons(name)));
        for (TouchButton* button : buttons(name)) button->stand_at(button->center + way, button->radius);
    }
    if (_editor) {
        _editor->lay_out({}, screen.size);
        _editor->place_buttons();
    }
    looks_changed(*this);
}

// Any name but "menu" gives the buttons that open no window, and group() passes its unknown names
// on to here.
std::vector<TouchButton*> MobileControls::buttons(std::string_view group) const {
    std::vector<TouchButton*> found = _buttons;
    std::erase_if(found, [&](const TouchButton* button) { return button->opens_window != (group == "menu"); });
    return found;
}

std::optional<Rect> MobileControls::group(std::string_view name) const {
    if (name == "joystick") return square(_joy_rest, _joy_radius);
    if (name == "chat") {
        const Control* chat = gc.mobile_hud ? &gc.mobile_hud->pannello_chat() : nullptr;
        return is_shown(chat) ? std::optional(Rect{chat->on_screen(), chat->size()}) : std::nullopt;
    }
    return bounds(buttons(name));
}

Vec2 MobileControls::moved(std::string_view name) const {
    if (name == "chat") return gc.mobile_hud ? gc.mobile_hud->scost_chat : Vec2();
    return value_in(_moved, name);
}

// ---- The player moves them ----

void MobileControls::avvia_modifica_interfaccia() {
    if (_editor) return;
    rilascia_tutto();
    // Has to be set before _layout(), which gives the editor its size and places its buttons.
    _editor = add<LayoutEditor>(*this);
    _layout();
}

void MobileControls::chiudi_modifica_interfaccia() {
    if (!_editor) return;
    // Before the layout below, which reads the offsets from the store.
    _editor->keep_places();
    _editor->free();
    places_changed();
}

void MobileControls::ripristina_interfaccia() {
    MobileLayout::ripristina_layout();
    places_changed();
}

void MobileControls::places_changed() {
    _layout();
    if (gc.mobile_hud) gc.mobile_hud->_layout();
}

std::array<Rect, 2> MobileControls::_rect_pulsanti_modifica() const {
    return _editor ? _editor->button_places() : std::array<Rect, 2>();
}

// ---- How it looks ----

void MobileControls::draw(const Canvas& canvas) const {
    constexpr Color VEIL = {0, 0, 0, 0.35f}, DARK = {0.05f, 0.04f, 0.03f, 0.45f};
    if (_editor) canvas.rectangle({{}, size()}, VEIL);
    if (_window_open || _stick_covered) return;
    canvas.disc(_joy_center, _joy_radius, DARK);
    canvas.arc(_joy_center, _joy_radius - 1, 0, WHOLE_TURN, ClassicStyle::faint(ClassicStyle::BORDER, 0.8f), 2);
    for (const Vec2& way : {Vec2(1, 0), Vec2(0, 1), Vec2(-1, 0), Vec2(0, -1)}) {
        // `beside` is `way` turned by a quarter, so one formula serves all four arrowheads: the
        // tip at 0.88 of the radius, the base at 0.78.
        const Vec2 tip = _joy_center + way * _joy_radius * 0.88f, beside = Vec2(-way.y, way.x) * _joy_radius * 0.08f;
        const Vec2 head[] = {tip, tip - way * _joy_radius * 0.1f + beside, tip - way * _joy_radius * 0.1f - beside};
        canvas.polygon(head, ClassicStyle::faint(ClassicStyle::GOLD, 0.7f));
    }
    // Loaded at the first draw and kept from then on. If it can't be had, a plain disc stands in
    // for the knob.
    static const ::Picture KNOB = ClassicStyle::_carica_texture_ui("Assets/Textures/UI/taskbar.png");
    const float knob = 0.44f * _joy_radius, shown = _joy_active ? 0.95f : 0.8f;
    if (KNOB) canvas.picture(square(_knob, knob), KNOB.part({{487, 0}, {19, 19}}), {.tint = {1, 1, 1, shown}});
    else canvas.disc(_knob, knob, ClassicStyle::faint(ClassicStyle::GOLD, shown));
}
