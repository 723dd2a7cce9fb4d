/*
 * Draws amounts as bars and lets the player set them with a slider. Both turn the value into a
 * part between 0 and 1 with `part_of()` and measure lengths by it. For the slider, pointer and
 * keys only work out a wanted value; `move_to()` alone rounds, limits, stores and announces it.
 */
#include "engine/ui/gauges.h"

#include <algorithm>
#include <cmath>

#include "engine/text/text.h"
#include "engine/ui/canvas.h"

namespace {

float part_of(float value, float least, float most) {
    // 30 between 20 and 60 gives 0.25. An empty or reversed range gives 0 and is never divided by.
    return most > least ? std::clamp((value - least) / (most - least), 0.0f, 1.0f) : 0;
}

}  // namespace

// ---- Progress bar ----

Vec2 ProgressBar::content_size() const {
    constexpr float THICKNESS = 16;
    return under->picture ? under->picture.size() : Vec2(THICKNESS);
}

void ProgressBar::draw(const Canvas& canvas) const {
    const Rect all = {{}, size()};
    canvas.box(all, under);
    const float part = part_of(value, least, most);
    const Rect inside = {under->padding.corner(), size() - under->padding.both()};
    Rect filled = inside;
    if (upwards) {
        filled.size.y *= part;
        // Hangs the shortened filling on the lower edge, so that it grows from there.
        filled.position.y = inside.end().y - filled.size.y;
    } else {
        filled.size.x *= part;
    }
    if (part > 0 && fill->picture) canvas.clipped(filled).box(inside, fill);
    else if (part > 0) canvas.box(filled, fill);
    canvas.box(all, over);
    if (!percentage) return;
    const Text text(
        {{.text = fill_text("%d%%", int(std::lround(part * 100)))}},
        {.size = theme.font_size - 2, .bold = true}
    );
    canvas.text((size() - text.natural_size()) / 2.0f, text, {.color = theme.text, .outline = 2});
}

// ---- Slider ----

void Slider::draw(const Canvas& canvas) const {
    constexpr float TRACK = 6;
    const Canvas shown = disabled ? canvas.tinted({1, 1, 1, 0.4f}) : canvas;
    // `way` is how far the knob's left edge can go. In a slider 100 wide it is 84, and at half the
    // knob starts at 42 with its middle at 50. The track begins half a knob in, so its ends lie
    // under the knob's middle.
    const float way = size().x - KNOB, knob = way * part_of(value, least, most);
    const Vec2 corner = {KNOB / 2, (size().y - TRACK) / 2};
    shown.box({corner, {way, TRACK}}, theme.bar_under);
    if (knob > 0) shown.box({corner + Vec2(1), {knob, TRACK - 2}}, theme.bar_fill);
    BoxStyle style = theme.knob;
    if (!disabled && (screen.hovered == this || screen.held == this)) style.tint = {1.2f, 1.2f, 1.2f, 1};
    const Rect place = {{knob, (size().y - KNOB) / 2}, Vec2(KNOB)};
    shown.box(place, style);
    if (screen.focus == this) shown.box(place, theme.button.focus);
}

void Slider::move_to(float wanted) {
    // Steps count from `least`: from 10 in steps of 5, 18 becomes 20.
    if (step > 0) wanted = least + std::round((wanted - least) / step) * step;
    // Comes after the rounding, so `most` can be reached even if it is no whole number of steps
    // away. The inner max keeps the limits in order if `most` is below `least`.
    wanted = std::clamp<float>(wanted, least, std::max<float>(least, most));
    // Holding still or pushing against an end stays silent.
    if (wanted == value) return;
    value = wanted;
    changed.emit(wanted);
}

bool Slider::pointer_input(const PointerEvent& event) {
    if (disabled || event.kind == PointerEvent::wheel) return false;
    // Only button 1 begins; afterwards the slider follows the pointer while it is held, even
    // outside.
    const bool moves = event.kind == PointerEvent::press ? event.button == 1 : screen.held == this;
    // The reverse of what `draw()` does: 50 in a width of 100 is (50 - 8) / 84, the half. The
    // lower limit of 1 avoids dividing by 0 in a narrow slider.
    if (moves) move_to(least + (event.position.x - KNOB / 2) / std::max(1.0f, size().x - KNOB) * (most - least));
    return moves;
}

bool Slider::key_input(const KeyEvent& event) {
    if (event.key != Key::left && event.key != Key::right) return false;
    // Without steps, a key moves by a hundredth of the range.
    const float one = step > 0 ? step : (most - least) / 100;
    if (event.pressed) move_to(value + (event.key == Key::left ? -one : one));
    return true;
}
