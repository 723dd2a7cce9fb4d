/*
 * Tracks which controls need a new layout or drawing, measures and places them, and finds the one
 * under a point. A change marks everything from the control up to its layer. Layout then comes
 * back down: wanted_size() asks the children for their needs, and arrange() gives them their
 * rooms. Measured sizes are kept until layout_changed() drops them, so whatever alters a size has
 * to report it there.
 */
#include "engine/ui/control.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <ranges>

void layout_changed(Control& control) {
    for (Control* changed = &control; changed; changed = changed->around()) {
        changed->_laid_out = false;
        changed->_wanted.reset();
        changed->_to_draw = true;
    }
}

void looks_changed(Control& control) {
    // Stops at the first control already marked, which relies on everything around a marked one
    // being marked too.
    Control* changed = &control;
    while (changed && !std::exchange(changed->_to_draw, true)) changed = changed->around();
}

Control* Control::around() const { return _is_layer ? nullptr : dynamic_cast<Control*>(parent()); }

bool Control::visible_in_tree() const {
    if (!in_tree()) return false;
    // Follows parent() rather than around(), so a hidden control also hides a layer that stands
    // inside it.
    for (const Node* node = this; node; node = node->parent())
        if (const auto* control = dynamic_cast<const Control*>(node); control && !control->visible) return false;
    return true;
}

// ---- Layout ----

Rect Place::in(Rect room, Vec2 wanted) const {
    const Vec2 from = room.position + parent_point * room.size + offset;
    const Vec2 reach = room.position + parent_end * room.size + end_offset - from;
    Rect place = {from - own_point * wanted, wanted};
    for (const int axis : {0, 1}) {
        // In a room of 200 by 100, pinned({1, 0}, {-8, 8}) puts a control of 50 by 20 at {142, 8}.
        // Where the two ends differ, they alone set position and length, and own_point doesn't
        // count.
        if (parent_end[axis] == parent_point[axis] && end_offset[axis] == offset[axis]) continue;
        place.position[axis] = from[axis];
        place.size[axis] = std::max(0.0f, reach[axis]);
    }
    return place;
}

std::vector<Control*> Control::shown_children() const {
    std::vector<Control*> shown = children<Control>();
    std::erase_if(shown, [](const Control* child) { return !child->visible || child->_is_layer; });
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
    if (position != _position || size != _size) looks_changed(*this);
    _position = position;
    if (_laid_out && size == _size) return;
    const bool other_width = size.x != _size.x;
    _size = size;
    // Set before arrange(): a child whose height follows its width may call layout_changed() in
    // there, and clearing this mark must last.
    _laid_out = true;
    arrange();
    if (other_width && height_follows_width()) layout_changed(*this);  // everything around it gets a second look
}

Vec2 Control::content_size() const {
    Vec2 largest;
    for (const Control* child : shown_children()) {
        const Vec2 wanted = child->wanted_size();
        largest = {std::max(largest.x, wanted.x), std::max(largest.y, wanted.y)};
    }
    return largest + padding().both();
}

void Control::arrange() {
    const Rect inside = {padding().corner(), _size - padding().both()};
    for (Control* child : shown_children()) child->lay_out_in(inside);
}

// ---- Pointer ----

Transform2D Control::in_parent() const { return moved(_position) * turned(*pivot * _size, scale, angle); }

Transform2D Control::to_screen() const { return around() ? around()->to_screen() * in_parent() : in_parent(); }

bool Control::contains(Vec2 own_point) const {
    if (clipping == Clipping::circle) return glm::distance(own_point, _size / 2.0f) < std::min(_size.x, _size.y) / 2;
    // The right and lower edges lie outside, so controls side by side don't both claim a point.
    return own_point.x >= 0 && own_point.y >= 0 && own_point.x < _size.x && own_point.y < _size.y;
}

Control* Control::hit(Vec2 own_point) {
    // What is cut off can't be hit, children included. Without clipping, a child that juts out
    // still can.
    if (clipping != Clipping::none && !contains(own_point)) return nullptr;
    const std::vector<Control*> shown = shown_children();
    const auto hit_children = [&](bool behind) -> Control* {
        for (Control* child : std::views::reverse(shown))  // the last child lies on top
            if (child->behind_parent == behind)
                if (Control* found = child->hit(child->in_parent().undone(own_point))) return found;
        return nullptr;
    };
    if (Control* found = hit_children(false)) return found;
    // Pointer::pass counts like stop here. Children behind come last, because this control covers
    // them.
    if (pointer != Pointer::ignore && takes(own_point)) return this;
    return hit_children(true);
}
