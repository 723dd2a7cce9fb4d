/*
 * Carries a thing across the screen and offers it to whatever lies under the pointer when it is
 * let go. `start_drag()` adds a Drag layer, which moves the picture with each pointer event and
 * keeps `screen.hovered` up to date. `screen.dragged` is the shared state that says which drag is
 * the present one. On release, the drop targets are asked from the inside outwards, and `missed`
 * is told if none accepts.
 */
#include "engine/ui/dragging.h"

#include "engine/core/tree.h"

namespace {

constexpr int ABOVE_WINDOWS = 125;

// Each target gets the point in its own coordinates. The first that accepts ends the search.
bool taken(const std::any& thing, Vec2 point, Control* there) {
    for (Control* control = there; control; control = control->around()) {
        auto* target = dynamic_cast<DropTarget*>(control);
        if (target && target->drop(thing, control->to_screen().undone(point))) return true;
    }
    return false;
}

// Lives as long as something is dragged, and hears the pointer before everybody else.
class Drag : public Layer, public RawInput, public EveryFrame {
public:
    Drag(std::any thing, std::unique_ptr<Control> picture, Missed missed)
        : Layer(ABOVE_WINDOWS, "Drag"),
          _thing(std::move(thing)),
          _picture(add(std::move(picture))),
          _missed(std::move(missed)) {
        // Otherwise the picture, which lies right under the pointer, could be hit instead of what
        // is below it.
        _picture.pointer = Pointer::ignore;
        follow(tree().input.pointer_position());
        screen.dragged = _picture;
    }

private:
    // Another drag's picture counts as well as null, so a new drag also ends the old one.
    bool cancelled() const { return screen.dragged != &_picture; }
    void update(double) override {
        if (cancelled()) free();
    }
    void follow(Vec2 pointer) {
        _picture.place = Place{.own_point = {0.5f, 0.5f}, .offset = pointer};
        screen.hovered = screen.hit(pointer);
    }

    bool raw_pointer(const PointerEvent& event) override {
        // The wheel is let through, so that one can scroll while dragging.
        if (cancelled() || event.kind == PointerEvent::wheel) return false;
        follow(event.position);
        if (event.kind != PointerEvent::release) return true;
        Control* there = screen.hovered;
        // Cleared before anybody is told, so a listener may start the next drag without having it
        // cancelled here.
        screen.dragged = nullptr;
        free();
        if (!taken(_thing, event.position, there) && _missed) _missed(event.position, there);
        return true;
    }

    const std::any _thing;
    Control& _picture;
    const Missed _missed;
};

}  // namespace

void start_drag(std::any thing, std::unique_ptr<Control> picture, Missed missed) {
    screen.dragged = nullptr;
    screen.held = nullptr;  // the release won't be a click
    tree().root().add<Drag>(std::move(thing), std::move(picture), std::move(missed));
}

bool DropArea::drop(const std::any& thing, Vec2) {
    if (accepts && !accepts(thing)) return false;
    dropped.emit(thing);
    return true;
}
