/*
 * Builds one round button, puts it on the screen, judges touches and drops, and draws it. A
 * quickslot number of zero or more gives it two labels and a framed square for its content;
 * otherwise it is a disc with a picture or, without one, a caption. Others set the state through
 * pressed, content, unlearned and show_waiting, and drawing only reads it. stand_at has to come
 * before touches are judged, because the radius starts at zero.
 */
#include "src/UI/Touch/touch_button.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "engine/core/turn.h"
#include "engine/text/fill.h"
#include "engine/ui/canvas.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Kit/classic_style.h"

namespace {

constexpr Color PALE = {1, 0.95f, 0.75f}, LIT = {1.3f, 1.3f, 1.3f}, DIM = {0.4f, 0.4f, 0.4f};
constexpr Color DARK = {0.08f, 0.06f, 0.05f, 0.75f};
// A square with its corners exactly on the circle would have about 0.71 of the diameter as its
// side, so at 0.76 the corners stick out a little.
constexpr float SQUARE_IN_CIRCLE = 0.76f;  // so that squares beside each other don't touch

}  // namespace

TouchButton::TouchButton(touch_button options) : Live(std::move(options)) {
    if (quickslot >= 0) {
        add(label{
            .place = {.parent_point = Vec2(0.5f + SQUARE_IN_CIRCLE / 2), .own_point = {1, 1}, .offset = {-3, 0}},
            .text = std::to_string(quickslot + 1),
            .font_size = 13,
            .color = ClassicStyle::GOLD,
            .outline = 2,
        });
        // Made for quickslots alone, so show_waiting, which writes into it, may be called only on
        // those.
        add(_seconds = label{.place = centred, .font_size = 20, .bold = true, .outline = 3});
    } else if (!picture) {
        add(label{.text = caption, .font_size = 11, .color = PALE, .align = Align::centre, .wrap = true, .outline = 2});
    }
}

void TouchButton::stand_at(Vec2 middle, float its_radius) {
    center = middle, radius = its_radius;
    // A middle of (100, 100) and a radius of 30 give the corner (70, 70) and a size of 60.
    lay_out(center - radius, Vec2(2 * radius));
}

bool TouchButton::takes(Vec2 own_point) const {
    constexpr float THUMBS_MISS = 1.15f;
    // The point counts from the button's own corner, so the middle lies at (radius, radius). With
    // a radius of 40 a finger still hits it 46 away.
    return glm::distance(own_point, Vec2(radius)) <= radius * THUMBS_MISS;
}

bool TouchButton::drop(const std::any& thing, Vec2) {
    const auto dropped = quickslot >= 0 ? quickslot_content(thing) : std::nullopt;
    // The button doesn't take over the content itself; it only reports it, and whoever listens
    // sets content.
    if (dropped) assigned.emit(quickslot, dropped->first, dropped->second);
    return dropped.has_value();
}

// ---- How it looks ----

void TouchButton::show_waiting(double seconds, double part_over) {
    // Rounded up, so that 2.1 seconds read 3 and the last moment reads 1 rather than 0.
    _seconds->text = seconds > 0 ? std::to_string(int(std::ceil(seconds))) : "";
    _ready = float(part_over);
}

void TouchButton::draw(const Canvas& canvas) const {
    constexpr float BEYOND_FRAME = 1.12f;  // some pictures are round, and some have a square frame
    if (quickslot >= 0) return draw_quickslot(canvas);
    const Vec2 middle = size() / 2.0f;
    const float rim = size().x / 2 - 1;
    canvas.disc(middle, rim, DARK);
    if (picture) {
        const bool has_own = pressed && picture_pressed;
        const Color tint = pressed && !has_own ? LIT : under_bars ? DIM : Color();
        // The picture is 12 percent larger than the button, and the circle cuts off what sticks
        // out.
        const Vec2 half = size() * BEYOND_FRAME / 2.0f;
        canvas.clipped_to_circle(middle, rim)
            .picture({middle - half, 2.0f * half}, has_own ? picture_pressed : picture, {.tint = tint});
    }
    // With a rim of 50 the bars are 45 wide and 8 high, and their middles lie 16 apart.
    for (const float y : {-0.32f, 0.0f, 0.32f})
        if (under_bars)
            canvas.box({middle + rim * Vec2(-0.45f, y - 0.08f), rim * Vec2(0.9f, 0.16f)}, {.fill = PALE, .radius = 2});
    canvas.arc(middle, rim - 1, 0, WHOLE_TURN, pressed ? PALE : ClassicStyle::BORDER, pressed ? 3 : 2);
}

// What one still waits for is dark, and gets light like a clock's face.
void TouchButton::draw_quickslot(const Canvas& canvas) const {
    constexpr Color UNLEARNED = {0.45f, 0.45f, 0.45f}, WAITING = {0.38f, 0.38f, 0.38f};
    static const Picture FRAME = {"Assets/Textures/UI/public.png", {{0, 348}, {32, 32}}};
    const Rect whole = {size() * (1 - SQUARE_IN_CIRCLE) / 2.0f, size() * SQUARE_IN_CIRCLE};
    const float rim = whole.size.x / 10;
    const Rect inside = {whole.position + rim, whole.size - 2 * rim};
    const Color tint = unlearned ? UNLEARNED : Color();
    canvas.picture(whole, FRAME);
    if (*content) {
        // The dark picture lies whole below, and the bright one covers the part of the turn that
        // is over. At 1 nothing dark is needed.
        if (_ready < 1) canvas.picture(inside, *content, {.fit = Fit::keep, .tint = tint * WAITING});
        canvas.picture(inside, *content, {.fit = Fit::keep, .turn = _ready, .tint = tint});
    }
    if (pressed) canvas.box(whole, {.border = PALE, .border_width = 3, .radius = 3});
}
