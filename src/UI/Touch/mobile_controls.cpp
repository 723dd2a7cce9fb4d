#include "src/UI/Touch/mobile_controls.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <numbers>
#include <ranges>

#include "engine/platform/platform.h"
#include "engine/ui/canvas.h"
#include "src/Client/Player/quickslots.h"
#include "src/Client/game_client.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Kit/classic_style.h"
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Touch/layout_editor.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/UI/Touch/mobile_layout.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/world_manager.h"

namespace {

constexpr int ABOVE_WINDOWS = 50;
constexpr float EDGE = 12;
constexpr double REPEAT_AFTER = 0.35;

Rect square(Vec2 middle, float half_width) { return {middle - half_width, Vec2(2 * half_width)}; }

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
    const int most_rows = std::clamp(int(std::floor((room + 8) / DOWN)), 1, 4);
    const int columns = (count + most_rows - 1) / most_rows;
    for (int i = 0; i < count; ++i) {
        const float from_right = float(columns - i % columns) - 0.5f;
        buttons[size_t(i)]->stand_at(
            {map.end().x - across * from_right, top + RADIUS + float(i / columns) * DOWN},
            RADIUS
        );
    }
}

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
    for (touch_button& each : std::views::reverse(all)) {
        TouchButton& made = add(std::move(each));
        // A finger can't pull anything out of a quickslot, since its press uses that. So what is dropped where it lies
        // already leaves it.
        made.assigned.connect(this, [this](int slot, const std::string& type, int id) {
            if (holds(gc, slot, type, id)) gc.quickslots._on_quickslot_emptied(slot);
            else gc.quickslots._on_quickslot_assigned(slot, type, id);
        });
        _buttons.insert(_buttons.begin(), &made);
    }
    _layout();
}

TouchButton* MobileControls::button(std::string_view id) const {
    const auto found = std::ranges::find(_buttons, id, &TouchButton::name);
    return found == _buttons.end() ? nullptr : *found;
}

void MobileControls::_trigger(std::string_view id) {
    action_pressed.emit(std::string(id));
    if (const TouchButton* pressed = button(id)) pressed->fire(gc);
}

// ---- Fingers ----

bool MobileControls::raw_touch(const TouchEvent& event) {
    const bool another_points = _pointing && _pointing != event.finger;  // then the first one doesn't
    if (event.kind == TouchEvent::press) return comes_down(event) || another_points;
    const auto known = _touches.find(event.finger);
    if (known == _touches.end()) return points(event) || another_points;
    const bool leaves_pointer = known->second.does == Touch::turns_camera && !another_points;
    if (event.kind == TouchEvent::motion) moves(known->second, event.position);
    else lifts(_touches.extract(known).mapped(), event.position);
    return !leaves_pointer;
}

bool MobileControls::comes_down(const TouchEvent& event) {
    constexpr Vec2 NOWHERE = {-1e6f, -1e6f};
    // It may have been lifted meanwhile.
    if (auto unheard = _touches.extract(event.finger)) lifts(unheard.mapped(), NOWHERE);
    if (_pointing == event.finger) points({.kind = TouchEvent::release, .finger = event.finger, .position = NOWHERE});
    Control* there = screen.hit(event.position);
    auto* button = dynamic_cast<TouchButton*>(there);
    const bool of_others = there && there != this && !button;
    if (_editor || !is_shown(this) || of_others) return points(event);
    _touches[event.finger] = {
        .does = button  ? Touch::presses
                : there ? Touch::walks
                        : Touch::turns_camera,
        .button = button,
        .began_at = event.position,
        .point = event.position,
        .began_ms = platform.milliseconds(),
        .until_repeat = REPEAT_AFTER,
    };
    if (button) {
        show_pressed();
        _trigger(button->name);
    } else if (there) {
        _joy_active = true;
        _joy_center = event.position;
        push_stick(event.position);
    }
    return there;
}

// The first finger does as a pointer, unless it walks, fights or turns the camera. Then another one may press what lies
// in a window: so one thumb answers a question while the other one walks.
bool MobileControls::points(const TouchEvent& event) {
    const bool first_is_busy = _touches.contains(0);
    if (event.kind == TouchEvent::press && first_is_busy && !_pointing) _pointing = event.finger;
    if (_pointing != event.finger) return false;
    if (event.kind == TouchEvent::release) _pointing.reset();
    tree().input.pointer({.kind = PointerEvent::Kind(event.kind), .position = event.position, .by_touch = true});
    return true;
}

void MobileControls::moves(Touch& touch, Vec2 point) {
    if (touch.does == Touch::walks) push_stick(point);
    if (touch.does == Touch::turns_camera) turn_camera(touch, point);
    touch.point = point;
}

void MobileControls::lifts(const Touch& touch, Vec2 point) {
    constexpr float TAP_MAX_MOVE = 24;
    constexpr i64 TAP_MAX_MS = 400;
    if (touch.does == Touch::presses) show_pressed();
    if (touch.does == Touch::walks) release_stick();
    if (touch.does != Touch::turns_camera || other_on_world(touch)) return;
    const bool stayed = glm::distance(touch.began_at, point) <= TAP_MAX_MOVE;
    const bool short_enough = platform.milliseconds() - touch.began_ms <= TAP_MAX_MS;
    if (stayed && short_enough && gc.world_manager && !screen.hit(point)) gc.world_manager->handle_tap(point);
}

const MobileControls::Touch* MobileControls::other_on_world(const Touch& touch) const {
    for (const auto& [finger, other] : _touches)
        if (other.does == Touch::turns_camera && &other != &touch) return &other;
    return nullptr;
}

void MobileControls::turn_camera(const Touch& touch, Vec2 point) {
    constexpr float CLOSEST = 1;  // two fingers in one place have no distance that could change
    auto* camera = gc.world_manager ? gc.world_manager->child<Camera3DController>() : nullptr;
    if (!camera) return;
    const Touch* other = other_on_world(touch);
    if (!other) return camera->touch_orbit(point - touch.point);
    const float distance = glm::distance(point, other->point);
    if (distance > CLOSEST) camera->touch_zoom_rapporto(glm::distance(touch.point, other->point) / distance);
}

void MobileControls::show_pressed() {
    for (TouchButton* button : _buttons)
        button->pressed = std::ranges::any_of(_touches, [button](const auto& touch) {
            return touch.second.does == Touch::presses && touch.second.button == button;
        });
}

void MobileControls::forget(const std::function<bool(const Touch&)>& which) {
    for (auto& [finger, touch] : _touches)
        if (which(touch)) touch.does = Touch::nothing;
    show_pressed();
}

void MobileControls::rilascia_tutto() {
    forget([](const Touch&) { return true; });
    release_stick();
}

// ---- The stick ----

bool MobileControls::takes(Vec2 own_point) const {
    constexpr float THUMBS_MISS = 1.6f, LEFT_HAND = 0.45f;
    const float reach = THUMBS_MISS * _joy_radius;
    const float furthest = std::max(LEFT_HAND * screen.size.x, _joy_rest.x + reach);
    const bool reached = own_point.x < furthest && glm::distance(own_point, _joy_center) <= reach;
    return reached && !_window_open && !window_at(own_point);
}

// Large ones reach below the stick and the buttons.
bool MobileControls::window_at(Vec2 point) const {
    return std::ranges::any_of(gc.ui_container.children<DraggableWindow>(), [point](DraggableWindow* window) {
        const Control* there = window->visible ? window->hit(window->in_parent().undone(point)) : nullptr;
        const bool covers_screen = window->place == fill_parent;  // the bag keeps clicks from the world around it
        return there && (there != window || !covers_screen);
    });
}

// One that only reaches below the rim can be read all the same.
bool MobileControls::window_below(Vec2 middle, float radius) const {
    constexpr Vec2 INSIDE[] = {{0, 0}, {-0.5f, 0}, {0.5f, 0}, {0, -0.5f}, {0, 0.5f}};
    return std::ranges::any_of(INSIDE, [&](Vec2 way) { return window_at(middle + radius * way); });
}

void MobileControls::push_stick(Vec2 finger) {
    constexpr float TREMBLES = 0.15f;
    Vec2 way = (finger - _joy_center) / _joy_radius;
    const float length = glm::length(way);
    if (length > 1) way /= length;
    _knob = _joy_center + way * _joy_radius;
    if (gc.world_manager) gc.world_manager->analog_move = length < TREMBLES ? Vec2() : way;
    looks_changed(*this);
}

void MobileControls::release_stick() {
    forget([](const Touch& touch) { return touch.does == Touch::walks; });
    _joy_active = false;
    if (gc.world_manager) gc.world_manager->analog_move = {};
    _layout();
}

// ---- Every frame ----

void MobileControls::update(double delta) {
    if (!is_shown(this)) return rilascia_tutto();  // somebody tells a story
    if (_area != safe_area(EDGE)) _layout();
    show_what_is_needed();
    repeat_held(delta);
}

// Beside an open window only those that open others, and where one may drop what he drags out of it.
void MobileControls::show_what_is_needed() {
    _window_open = !_editor && gc.mobile_hud && gc.mobile_hud->finestra_aperta();
    for (TouchButton* button : _buttons) {
        const bool takes_dragged = button->quickslot >= 0 && screen.dragged;
        const bool is_needed = !_window_open || button->opens_window;
        const bool in_the_way = !_editor && window_below(button->center, button->radius);
        button->visible = takes_dragged || (is_needed && !in_the_way);
        if (button->quickslot < 0) continue;
        const int skill = gc.quickslots.skill_in(button->quickslot);
        button->unlearned = skill > 0 && gc.skills.are_known() && gc.skills[skill].level == 0;
        button->show_waiting(gc.skills.cooldown_left(skill), gc.skills.cooldown_over(skill));
    }
    if (_window_open && _joy_active) release_stick();
    _stick_covered = !_editor && !_joy_active && window_below(_joy_rest, _joy_radius);
    forget([](const Touch& touch) { return touch.button && !touch.button->visible; });
}

void MobileControls::repeat_held(double delta) {
    std::vector<std::string> again;
    for (auto& [finger, touch] : _touches) {
        if (touch.does != Touch::presses || !touch.button->repeats || (touch.until_repeat -= delta) > 0) continue;
        touch.until_repeat = REPEAT_AFTER;
        again.push_back(touch.button->name);
    }
    for (const std::string& id : again) _trigger(id);
}

void MobileControls::show_quickslot(int slot, const ::Picture& icon) {
    for (TouchButton* button : _buttons)
        if (button->quickslot == slot) button->content = icon;
}

// ---- Places ----

void MobileControls::_layout() {
    _area = safe_area(EDGE);
    const auto put = [this](std::string_view name, Rect usual) {
        return _moved[name] = MobileLayout::scostamento_dentro(name, usual, _area);
    };
    _joy_radius = 1.15f * MobileLayout::unit();
    const Vec2 usual = {_area.position.x + 1.5f * _joy_radius, _area.end().y - 1.4f * _joy_radius};
    _joy_rest = usual + put("joystick", square(usual, _joy_radius));
    if (!_joy_active) _joy_center = _knob = _joy_rest;

    const std::vector<TouchButton*> actions = buttons("azioni");
    const Vec2 attack = _area.end() - 1.35f * MobileLayout::unit();
    for (TouchButton* button : actions)
        button->stand_at(
            attack + button->from_attack * MobileLayout::unit(),
            button->half_width * MobileLayout::unit()
        );
    put_in_grid(buttons("menu"), MobileHUD::rect_minimappa(), bounds(actions).position.y);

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
    const auto known = _moved.find(name);
    return known == _moved.end() ? Vec2() : known->second;
}

// ---- The player moves them ----

void MobileControls::avvia_modifica_interfaccia() {
    if (_editor) return;
    rilascia_tutto();
    _editor = add<LayoutEditor>(*this);
    _layout();
}

void MobileControls::chiudi_modifica_interfaccia() {
    if (!_editor) return;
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
    constexpr float WHOLE_TURN = 2 * std::numbers::pi_v<float>;
    if (_editor) canvas.rectangle({{}, size()}, VEIL);
    if (_window_open || _stick_covered) return;
    canvas.disc(_joy_center, _joy_radius, DARK);
    canvas.arc(_joy_center, _joy_radius - 1, 0, WHOLE_TURN, ClassicStyle::faint(ClassicStyle::BORDER, 0.8f), 2);
    for (const Vec2& way : {Vec2(1, 0), Vec2(0, 1), Vec2(-1, 0), Vec2(0, -1)}) {
        const Vec2 tip = _joy_center + way * _joy_radius * 0.88f, beside = Vec2(-way.y, way.x) * _joy_radius * 0.08f;
        const Vec2 head[] = {tip, tip - way * _joy_radius * 0.1f + beside, tip - way * _joy_radius * 0.1f - beside};
        canvas.polygon(head, ClassicStyle::faint(ClassicStyle::GOLD, 0.7f));
    }
    static const ::Picture KNOB = ClassicStyle::_carica_texture_ui("Assets/Textures/UI/taskbar.png");
    const float knob = 0.44f * _joy_radius, shown = _joy_active ? 0.95f : 0.8f;
    if (KNOB) canvas.picture(square(_knob, knob), KNOB.part({{487, 0}, {19, 19}}), {.tint = {1, 1, 1, shown}});
    else canvas.disc(_knob, knob, ClassicStyle::faint(ClassicStyle::GOLD, shown));
}
