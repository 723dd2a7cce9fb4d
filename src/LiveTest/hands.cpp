/*
 * Feeds invented touches, keys and text into the tree's input, where the interface receives them.
 */
#include "src/LiveTest/hands.h"

#include "engine/core/tree.h"

void put_finger(Vec2 point, int finger) { tree().input.touch({.finger = finger, .position = point}); }
void drag_finger(Vec2 point, int finger) {
    tree().input.touch({.kind = TouchEvent::motion, .finger = finger, .position = point});
}
void lift_finger(Vec2 point, int finger) {
    tree().input.touch({.kind = TouchEvent::release, .finger = finger, .position = point});
}

void tap(Vec2 point) {
    put_finger(point);
    lift_finger(point);
}
void tap(const Control& control) { tap(middle_of(control)); }

// The size is the distance between two mapped corners, so a scaled control gives the area it
// really covers.
Rect area_on_screen(const Control& control) {
    const Vec2 corner = control.on_screen();
    return {corner, control.on_screen(control.size()) - corner};
}
Vec2 middle_of(const Control& control) { return control.on_screen(control.size() / 2.0f); }

void press_key(Key key) {
    for (const bool pressed : {true, false}) tree().input.key({.key = key, .physical = key, .pressed = pressed});
}

void write(LineEdit& field, std::string_view text) {
    // Text carries no target of its own, so the field needs the focus before it is sent.
    screen.focus = field;
    field.text = "";
    tree().input.text(text);
}
