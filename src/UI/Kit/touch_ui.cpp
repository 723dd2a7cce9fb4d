#include "src/UI/Kit/touch_ui.h"

#include <algorithm>

void centre_on_screen(Control& window, float touch_scale) {
    constexpr float RIM = 12;
    const Vec2 fitting = (screen.size - RIM) / window.wanted_size();
    window.place = centred;
    window.pivot = Vec2(0.5f);
    window.scale = std::min({is_touch_ui() ? touch_scale : 1, fitting.x, fitting.y});
}
