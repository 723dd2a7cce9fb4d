/*
 * Scales and places windows for use with fingers, and finds the margins that keep clear of the
 * screen's unusable edges. Both ways of enlarging a window go through `fitting`, so neither makes
 * it larger than the screen has room for.
 */
#include "src/UI/Kit/touch_ui.h"

#include <algorithm>

#include "src/Services/audio_manager.h"
#include "src/UI/Kit/draggable_window.h"

namespace {

// As large as wanted, or as the screen allows.
float fitting(const Control& window, float wanted) {
    constexpr float RIM = 12;
    // On a screen of 800 by 600, a window of 400 by 490 may grow by 788 / 400 = 1.97 and 588 / 490
    // = 1.2, so a wanted 1.4 becomes 1.2.
    const Vec2 most = (screen.size - RIM) / window.wanted_size();
    return std::min({wanted, most.x, most.y});
}

}  // namespace

void centre_on_screen(Control& window, float touch_scale) {
    window.place = centred;
    window.pivot = Vec2(0.5f);
    window.scale = fitting(window, is_touch_ui() ? touch_scale : 1);
}

void enlarge_for_fingers(Control& window) {
    constexpr float USUAL = 1, LARGER = 1.4f;
    if (!is_touch_ui() || window.place == fill_parent) return;
    const bool has_own_size = window.scale != USUAL;
    // Growing from the point it is placed by keeps the window where it stands.
    if (!has_own_size) window.pivot = window.place->own_point;
    window.scale = fitting(window, has_own_size ? *window.scale : LARGER);
    move_on_screen(window, {});
}

void widen_for_fingers(Button& small, float by) {
    if (!is_touch_ui()) return;
    Button& around_it = small.add(button{
        .place = stretched({0, 0}, {1, 1}, -by),
        .style = {},
        .focusable = false,
        .pressed = {&small, &Button::press},
    });
    around_it.notes.set(AudioMuto{});
}

Sides margini_sicuri(Sides least) {
    if (!is_touch_ui() || platform.safe_area.size.x <= 0) return least;
    // From pixels to screen units: 90 pixels at 3 per unit are 30, which wins over a least margin
    // of 16.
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
