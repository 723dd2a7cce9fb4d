#include "src/UI/Touch/touch_button.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <numbers>

#include "engine/text/fill.h"
#include "engine/ui/canvas.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Kit/classic_style.h"

namespace {

constexpr float WHOLE_TURN = 2 * std::numbers::pi_v<float>;
constexpr Color PALE = {1, 0.95f, 0.75f}, LIT = {1.3f, 1.3f, 1.3f}, DARK = {0.08f, 0.06f, 0.05f, 0.75f};

}  // namespace

TouchButton::TouchButton(touch_button options) : Live(std::move(options)) {
    if (quickslot >= 0) {
        add(label{
            .place = pinned({1, 1}, {-3, 0}),
            .text = std::to_string(quickslot + 1),
            .font_size = 13,
            .color = ClassicStyle::GOLD,
            .outline = 2,
        });
        add(_seconds = label{.place = centred, .font_size = 20, .bold = true, .outline = 3});
    } else if (!picture) {
        add(label{.text = caption, .font_size = 11, .color = PALE, .align = Align::centre, .wrap = true, .outline = 2});
    }
}

void TouchButton::stand_at(Vec2 middle, float its_radius) {
    center = middle, radius = its_radius;
    lay_out(center - radius, Vec2(2 * radius));
}

bool TouchButton::takes(Vec2 own_point) const {
    constexpr float THUMBS_MISS = 1.15f;
    return glm::distance(own_point, Vec2(radius)) <= radius * THUMBS_MISS;
}

bool TouchButton::drop(const std::any& thing, Vec2) {
    const auto dropped = quickslot >= 0 ? quickslot_content(thing) : std::nullopt;
    if (dropped) assigned.emit(quickslot, dropped->first, dropped->second);
    return dropped.has_value();
}

// ---- How it looks ----

void TouchButton::show_waiting(double seconds, double part_over) {
    _seconds->text = seconds > 0 ? std::to_string(int(std::ceil(seconds))) : "";
    _ready = float(part_over);
}

void TouchButton::draw(const Canvas& canvas) const {
    if (quickslot >= 0) return draw_quickslot(canvas);
    const Vec2 middle = size() / 2.0f;
    const float rim = size().x / 2 - 1;
    if (!picture) {
        canvas.disc(middle, rim, DARK);
        canvas.arc(middle, rim - 1, 0, WHOLE_TURN, ClassicStyle::BORDER, 2);
    }
    const bool has_own = pressed && picture_pressed;
    canvas.picture({{}, size()}, has_own ? picture_pressed : picture, {.tint = pressed && !has_own ? LIT : Color()});
    if (pressed) canvas.arc(middle, rim, 0, WHOLE_TURN, PALE, 3);
}

// What one still waits for is dark, and gets light like a clock's face.
void TouchButton::draw_quickslot(const Canvas& canvas) const {
    constexpr Color UNLEARNED = {0.45f, 0.45f, 0.45f}, WAITING = {0.38f, 0.38f, 0.38f};
    static const Picture FRAME = {"Assets/Textures/UI/public.png", {{0, 348}, {32, 32}}};
    const Rect whole = {{}, size()};
    const float rim = size().x / 10;
    const Rect inside = {Vec2(rim), size() - 2 * rim};
    const Color tint = unlearned ? UNLEARNED : Color();
    canvas.picture(whole, FRAME);
    if (*content) {
        if (_ready < 1) canvas.picture(inside, *content, {.fit = Fit::keep, .tint = tint * WAITING});
        canvas.picture(inside, *content, {.fit = Fit::keep, .turn = _ready, .tint = tint});
    }
    if (pressed) canvas.box(whole, {.border = PALE, .border_width = 3, .radius = 3});
}
