// Fingers need larger things than a mouse.
#pragma once

#include "engine/ui/control.h"
#include "src/Services/touch_ui.h"

class Button;

// Puts a window or dialog into the middle of the screen: with `touch_scale` where it is used with fingers, and smaller
// where the screen has no room for it.
void centre_on_screen(Control& window, float touch_scale = 1);

// The same where it stands. Whatever has a size of its own for fingers keeps that, unless the screen is too small.
void enlarge_for_fingers(Control& window);

// A measure of something that is larger where it is used with fingers.
inline float for_fingers(float usual, float larger) { return is_touch_ui() ? larger : usual; }

// A finger may miss it by so much. For small buttons with room around them.
void widen_for_fingers(Button& button, float by);

// The screen's margins, and what lies between them: free of a phone's notches and round corners, and at least so wide.
Sides margini_sicuri(Sides least = 16);
Rect safe_area(Sides least);
