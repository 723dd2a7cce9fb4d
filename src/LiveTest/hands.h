// What a player does with his fingers, for tests of the running game: it hears them like his own.
//
//     tap(*gc.inventory_ui->cells);
//     put_finger({600, 300}), drag_finger({600, 180}), lift_finger({600, 180});
//     write(*field, "hello"), press_key(Key::enter);
//
// Points are those of the interface. The first finger also does what wants a mouse.
#pragma once

#include <string_view>

#include "engine/core/keys.h"
#include "engine/ui/line_edit.h"

void put_finger(Vec2 point, int finger = 0);
void drag_finger(Vec2 point, int finger = 0);
void lift_finger(Vec2 point, int finger = 0);
void tap(Vec2 point);
void tap(const Control& control);  // its middle

Rect area_on_screen(const Control& control);
Vec2 middle_of(const Control& control);  // on the screen
constexpr Vec2 NOWHERE = {-1, -1};       // where nothing can be touched

void press_key(Key key);                             // and lets it go again
void write(LineEdit& field, std::string_view text);  // in place of what stood there
