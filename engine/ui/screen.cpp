// The screen as a whole: its layers, and which control gets what the player does.
#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/ui/control.h"

// ---- Layers ----

void Layer::entered() {
    std::erase(screen.layers, this);  // it may have left and come back
    screen.layers.push_back(this);
}

std::vector<Layer*> Screen::from_top() {
    std::erase(layers, nullptr);
    std::vector<Layer*> sorted(layers.begin(), layers.end());
    std::ranges::sort(sorted, [](const Layer* a, const Layer* b) {
        return a->number != b->number ? a->number > b->number : b->before(*a);
    });
    return sorted;
}

namespace {

// How far what the player writes has to rise, with its layer, to be seen above a phone's keyboard.
float covered_by_keyboard(const Control& field, const Layer& layer) {
    constexpr float AIR = 12;
    const float keyboard = float(platform.keyboard_height) / screen.pixels_per_unit;
    const float lowest = field.on_screen(field.size()).y - layer.position().y + AIR;
    return keyboard > 0 ? std::clamp(std::round(lowest - (screen.size.y - keyboard)), 0.0f, keyboard) : 0;
}

Control* layer_of(Control* control) {
    while (control && control->around()) control = control->around();
    return control;
}

}  // namespace

void Screen::lay_out() {
    follow_focus();
    // Wrapped texts learn their width in the first round, so the second knows their height. Texts in a box whose own
    // width depends on that take one more.
    constexpr int MOST_ROUNDS = 4;
    const Control* rises = layer_of(focus);
    for (Layer* layer : from_top()) {
        for (int round = 0; round < MOST_ROUNDS && (round == 0 || !layer->_laid_out); ++round)
            layer->lay_out(layer->position(), size);  // where it is: it may have risen already
        layer->lay_out({0, layer == rises ? -covered_by_keyboard(*focus, *layer) : 0}, size);
    }
}

Control* Screen::hit(Vec2 point) {
    for (Layer* layer : from_top())
        if (layer->visible_in_tree())
            if (Control* found = layer->hit(layer->in_parent().undone(point))) return found;
    return nullptr;
}

// ---- Pointer ----

namespace {

bool used_by(Control& control, PointerEvent event) {
    event.position = control.to_screen().undone(event.position);
    bool used = false;
    guarded([&] { used = control.pointer_input(event); });
    return used;
}

}  // namespace

bool Screen::pointer_input(const PointerEvent& event) {
    const bool finger_left = event.by_touch && event.kind == PointerEvent::release;
    hovered = finger_left ? nullptr : hit(event.position);
    if (held) {
        if (event.by_touch && event.kind == PointerEvent::motion) hand_over_drag(event.position);
        used_by(*held, event);
        if (event.kind == PointerEvent::release) held = nullptr;
        return true;
    }
    if (event.kind == PointerEvent::release) return false;  // so was its press

    if (event.kind == PointerEvent::press) {
        _pressed_at = event.position;
        if (hovered != focus) focus = nullptr;
    }
    bool stopped = false;
    for (Control* control = hovered; control; control = control->around()) {
        if (control->pointer == Pointer::ignore) continue;
        const bool used = used_by(*control, event);
        stopped = stopped || control->pointer == Pointer::stop;
        // The wheel turns what lies around a button too, but never the world behind the window.
        const bool goes_on = event.kind == PointerEvent::wheel || !stopped;
        if (!used && goes_on) continue;
        if (event.kind == PointerEvent::press) held = control;
        return true;
    }
    return stopped;
}

// A finger that slides over the buttons of a list wants to move the list.
void Screen::hand_over_drag(Vec2 finger) {
    if (dragged) return;
    for (Control* outer = held->around(); outer; outer = outer->around()) {
        if (!outer->takes_drag(finger - _pressed_at)) continue;
        constexpr Vec2 NOWHERE = {-1e6f, -1e6f};  // so that it doesn't count as a click
        used_by(*held, {.kind = PointerEvent::release, .position = NOWHERE, .by_touch = true});
        held = outer;
        return;
    }
}

// ---- Keys ----

void Screen::follow_focus() {
    if (focus && !focus->visible_in_tree()) focus = nullptr;
    if (!focus && platform.keyboard) platform.hide_keyboard();  // whoever asked for it may be gone
    if (focus == _had_focus) return;
    const Ref<Control> before = std::exchange(_had_focus, focus);
    platform.hide_keyboard();
    for (const Ref<Control>& control : {before, focus})
        if (control) guarded([&] { control->focus_changed(); });
}

bool Screen::keeps_keys() const {
    for (const Control* control = focus; control; control = control->around())
        if (control->keeps_keys()) return true;
    return false;
}

bool Screen::key_input(const KeyEvent& event) {
    follow_focus();
    if (!focus) return false;
    bool used = false;
    guarded([&] { used = focus->key_input(event); });
    if (used || event.key != Key::tab || !event.pressed) return used;
    move_focus(tree().input.held(Key::shift));
    return true;
}

void Screen::text_input(std::string_view text) {
    follow_focus();
    if (focus) guarded([&] { focus->text_input(text); });
}

void Screen::text_preview(std::string_view text, int cursor) {
    follow_focus();
    if (focus) guarded([&] { focus->text_preview(text, cursor); });
}

// Tab stays inside the window: the outermost control that stops the pointer.
void Screen::move_focus(bool backwards) {
    Control* outermost = focus;
    Control* window = nullptr;
    for (Control* outer = focus->around(); outer; outer = outer->around()) {
        outermost = outer;
        if (outer->pointer == Pointer::stop) window = outer;
    }
    std::vector<Control*> stops = (window ? window : outermost)->descendants<Control>();
    std::erase_if(stops, [this](const Control* control) {
        return control != focus && !(control->takes_keys() && control->visible_in_tree());
    });
    if (backwards) std::ranges::reverse(stops);
    const auto present = std::ranges::find(stops, static_cast<Control*>(focus));
    if (present != stops.end()) focus = present + 1 == stops.end() ? stops.front() : *(present + 1);
    follow_focus();
}
