#include "engine/ui/control.h"

#include <algorithm>

#include "engine/core/log.h"

void layout_changed(Control& control) {
    for (Control* changed = &control; changed; changed = dynamic_cast<Control*>(changed->parent())) {
        changed->_laid_out = false;
        changed->_wanted.reset();
    }
}

bool Control::visible_in_tree() const {
    if (!in_tree()) return false;
    for (const Node* node = this; node; node = node->parent())
        if (const auto* control = dynamic_cast<const Control*>(node); control && !control->visible) return false;
    return true;
}

// ---- Layout ----

std::vector<Control*> Control::shown_children() const {
    std::vector<Control*> shown = children<Control>();
    std::erase_if(shown, [](const Control* child) { return !child->visible; });
    return shown;
}

Vec2 Control::wanted_size() const {
    if (!_wanted) {
        const Vec2 least = min_size;
        const Vec2 content = content_size();
        _wanted = {std::max(least.x, content.x), std::max(least.y, content.y)};
    }
    return *_wanted;
}

void Control::lay_out(Vec2 position, Vec2 size) {
    _position = position;
    if (_laid_out && size == _size) return;
    _size = size;
    _laid_out = true;
    arrange();
}

Vec2 Control::content_size() const {
    Vec2 largest;
    for (const Control* child : shown_children()) {
        const Vec2 wanted = child->wanted_size();
        largest = {std::max(largest.x, wanted.x), std::max(largest.y, wanted.y)};
    }
    return largest + Vec2{2 * padding(), 2 * padding()};
}

void Control::arrange() {
    const Vec2 corner = {padding(), padding()};
    const Vec2 inside = _size - corner - corner;
    for (Control* child : shown_children()) {
        const Place at = child->place;
        const Vec2 size = at.fills ? inside : child->wanted_size();
        child->lay_out(corner + at.parent_point * inside - at.own_point * size + at.offset, size);
    }
}

// ---- Pointer ----

Vec2 Control::on_screen(Vec2 own_point) const {
    const Vec2 point = _position + own_point * scale;
    const auto* around = dynamic_cast<const Control*>(parent());
    return around ? around->on_screen(point) : point;
}

bool Control::contains(Vec2 own_point) const {
    return own_point.x >= 0 && own_point.y >= 0 && own_point.x < _size.x && own_point.y < _size.y;
}

Control* Control::hit(Vec2 own_point) {
    const std::vector<Control*> shown = shown_children();
    for (size_t i = shown.size(); i-- > 0;)  // the last child lies on top
        if (Control* found = shown[i]->hit((own_point - shown[i]->_position) / shown[i]->scale)) return found;
    return pointer != Pointer::ignore && contains(own_point) ? this : nullptr;
}

// ---- The screen ----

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

void Screen::lay_out() {
    for (Layer* layer : from_top()) layer->lay_out({}, size);
}

Control* Screen::hit(Vec2 point) {
    for (Layer* layer : from_top())
        if (layer->visible_in_tree())
            if (Control* found = layer->hit(point)) return found;
    return nullptr;
}

bool Screen::pointer_input(const PointerEvent& event) {
    const auto used_by = [event](Control& control) {
        const Vec2 corner = control.on_screen();
        const float scale = control.on_screen({1, 1}).x - corner.x;
        PointerEvent own_event = event;
        own_event.position = (event.position - corner) / scale;
        bool used = false;
        guarded([&] { used = control.pointer_input(own_event); });
        return used;
    };
    if (held) {
        used_by(*held);
        if (event.kind == PointerEvent::release) held = nullptr;
        return true;
    }
    if (event.kind == PointerEvent::release) return false;  // so was its press

    for (Control* control = hit(event.position); control; control = dynamic_cast<Control*>(control->parent())) {
        if (control->pointer == Pointer::ignore) continue;
        if (!used_by(*control) && control->pointer == Pointer::pass) continue;
        if (event.kind == PointerEvent::press) held = control;
        return true;
    }
    return false;
}
