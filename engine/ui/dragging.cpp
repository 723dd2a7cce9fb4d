#include "engine/ui/dragging.h"

#include "engine/core/tree.h"

namespace {

constexpr int ABOVE_WINDOWS = 125;

DropArea* area_for(const std::any& thing, Vec2 point) {
    for (Control* control = screen.hit(point); control; control = control->around()) {
        auto* area = dynamic_cast<DropArea*>(control);
        if (area && (!area->accepts || area->accepts(thing))) return area;
    }
    return nullptr;
}

// Lives as long as something is dragged, and hears the pointer before everybody else.
class Drag : public Layer, public RawInput, public EveryFrame {
public:
    Drag(std::any thing, std::unique_ptr<Control> picture)
        : Layer(ABOVE_WINDOWS, "Drag"), _thing(std::move(thing)), _picture(add(std::move(picture))) {
        _picture.pointer = Pointer::ignore;
        follow(tree().input.pointer_position());
        screen.dragged = _picture;
    }

private:
    bool cancelled() const { return screen.dragged != &_picture; }
    void update(double) override {
        if (cancelled()) free();
    }
    void follow(Vec2 pointer) {
        _picture.place = Place{.own_point = {0.5f, 0.5f}, .offset = pointer};
        screen.hovered = screen.hit(pointer);
    }

    bool raw_pointer(const PointerEvent& event) override {
        if (cancelled() || event.kind == PointerEvent::wheel) return false;
        follow(event.position);
        if (event.kind != PointerEvent::release) return true;
        screen.dragged = nullptr;
        free();
        if (DropArea* area = area_for(_thing, event.position)) area->dropped.emit(_thing);
        return true;
    }

    const std::any _thing;
    Control& _picture;
};

}  // namespace

void start_drag(std::any thing, std::unique_ptr<Control> picture) {
    screen.dragged = nullptr;
    screen.held = nullptr;  // the release won't be a click
    tree().root().add<Drag>(std::move(thing), std::move(picture));
}
