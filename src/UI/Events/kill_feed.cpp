/*
 * Stacks short lines and drops each after five seconds. New ones join at the back, so the front is
 * the oldest, and both tell and update remove only there.
 */
#include "src/UI/Events/kill_feed.h"

#include <algorithm>

#include "engine/core/tree.h"

KillFeed::KillFeed(Place where, Color color) : Column(column{.place = where, .gap = 4}), _color(color) {}

void KillFeed::tell(const std::string& line) {
    if (_lines.size() == MAX_KILL_FEED) {
        _lines.front().label->free();
        _lines.pop_front();
    }
    _lines.push_back({add(label{.text = line, .color = _color, .align = Align::right, .outline = 1}), now()});
}

void KillFeed::update(double) {
    constexpr double LASTS = 5, FADES = 1;
    while (!_lines.empty() && now() - _lines.front().told >= LASTS) {
        _lines.front().label->free();
        _lines.pop_front();
    }
    for (const Line& line : _lines) {
        const double left = LASTS - (now() - line.told);
        // Only the last second fades: at 4.6 seconds 0.4 is left, and so is the opacity.
        line.label->tint = Color(1, 1, 1, float(std::min(left / FADES, 1.0)));
    }
}
