#include "src/UI/Kit/touch_ui.h"

#include <algorithm>

void centre_on_screen(Control& window, float touch_scale) {
    constexpr float RIM = 12;
    const Vec2 fitting = (screen.size - RIM) / window.wanted_size();
    window.place = centred;
    window.pivot = Vec2(0.5f);
    window.scale = std::min({is_touch_ui() ? touch_scale : 1, fitting.x, fitting.y});
}

Sides margini_sicuri(Sides least) {
    if (!is_touch_ui() || platform.safe_area.size.x <= 0) return least;
    const Vec2 before = platform.safe_area.position / screen.pixels_per_unit;
    const Vec2 after = (platform.window_size - platform.safe_area.end()) / screen.pixels_per_unit;
    return {
        std::max(least.left, before.x),
        std::max(least.top, before.y),
        std::max(least.right, after.x),
        std::max(least.bottom, after.y),
    };
}

Rect safe_area(Sides least) {
    const Sides margins = margini_sicuri(least);
    return {margins.corner(), screen.size - margins.both()};
}
