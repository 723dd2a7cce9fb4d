/*
 * Keeps a short column of lines that fade and go by themselves. tell() appends a line with its
 * time, and update() removes those that are too old, so _lines runs from oldest to newest.
 */
#include "src/Spare/Windows/kill_feed.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "src/UI/Kit/touch_ui.h"
#include "src/UI/Touch/mobile_hud.h"

namespace {

// On a screen for fingers buttons lie below the map, so there is room only beside it.
Place beside_map() {
    constexpr float GAP = 12;
    return pinned({1, 0}, {MobileHUD::rect_minimappa().position.x - GAP - screen.size.x, 8});
}

}  // namespace

KillFeed::KillFeed(Place where, Color color)
    : Column(column{.place = is_touch_ui() ? beside_map() : where, .gap = 4}), _color(color) {}

void KillFeed::tell(const std::string& line) {
    // Makes room first, so a sixth line drives out the oldest before its time.
    if (_lines.size() == MAX_KILL_FEED) {
        _lines.front().label->free();
        _lines.pop_front();
    }
    _lines.push_back(
        {add(label{
             .text = line,
             .font_size = for_fingers(theme.font_size, 17),
             .color = _color,
             .align = Align::right,
             .outline = 1,
         }),
         now()}
    );
}

void KillFeed::update(double) {
    constexpr double LASTS = 5, FADES = 1;
    // Looking at the front is enough, because the oldest line stands there.
    while (!_lines.empty() && now() - _lines.front().told >= LASTS) {
        _lines.front().label->free();
        _lines.pop_front();
    }
    for (const Line& line : _lines) {
        // Full strength for four seconds, then fading: after 4.5 seconds 0.5 is left, which is
        // also the opacity.
        const double left = LASTS - (now() - line.told);
        line.label->tint = Color(1, 1, 1, float(std::min(left / FADES, 1.0)));
    }
}
