/*
 * Stacks the loading screen from back to front, with the slide behind a dark band that carries the
 * bar and the texts. LoadingOverlay fills in the picture and the texts through the public members,
 * while progress comes through show_percent, which stores it for paint_bar. Positions are worked
 * out anew from the current size in each arrange.
 */
#include "src/UI/Display/loading_window.h"

#include <algorithm>

#include "engine/data/rgb.h"
#include "src/UI/Intro/intro_style.h"
#include "src/UI/Kit/touch_ui.h"

namespace {

constexpr Color BACKDROP = {0.02f, 0.01f, 0.01f}, BAND = rgb(0, 0, 0, 180), BAND_EDGE = rgb(255, 255, 255, 64);
constexpr Color GOLD = rgb(255, 233, 176), STEP = rgb(230, 230, 230), TIP = rgb(184, 184, 184);
constexpr Color HINT = rgb(140, 140, 140);
constexpr Color BAR_BORDER = rgb(255, 255, 255, 80), BAR_BACK = rgb(21, 21, 26), BAR_FILL = rgb(224, 169, 60);
constexpr Color BAR_GLOSS = rgb(255, 255, 255, 56), BAR_HEAD = rgb(255, 240, 192);

constexpr float BAR_HEIGHT = 10, HEAD_WIDTH = 6, BORDER = 2;

}  // namespace

LoadingWindow::LoadingWindow() : Control(control{.name = "LoadingWindow"}) {
    // Parts added later lie over earlier ones, so this is seen only where the slide draws nothing.
    add(panel{.style = BoxStyle{.fill = BACKDROP}});
    slide = add(picture_box{.name = "BackGround", .fit = Fit::cover});
    _band = add(panel{.style = BoxStyle{.fill = BAND}});
    _edge = add(panel{.style = BoxStyle{.fill = BAND_EDGE}});
    _bar = add(painting{.paint = {this, &LoadingWindow::paint_bar}});
    title = add(IntroStyle::titolo({.font_size = 28, .color = GOLD}));
    step = add(IntroStyle::etichetta({.font_size = 19, .color = STEP}));
    percentage = add(IntroStyle::etichetta({.font_size = 19, .color = GOLD, .align = Align::right}));
    tip = add(IntroStyle::etichetta({.font_size = 18, .color = TIP, .align = Align::centre, .wrap = true}));
    escape_hint = add(IntroStyle::etichetta({.font_size = 16, .color = HINT, .align = Align::right}));
    way_back = add(IntroStyle::bottone("esci", {.font_size = 16}));
}

// Expects 0 to 100, to which set_passo limits it; more would draw the filling beyond the bar's
// end.
void LoadingWindow::show_percent(double percent) {
    _percent = percent;
    percentage->text = fill_text("%d%%", percent);
    // The bar reads _percent only while painting, so it has to be told that its look has changed.
    looks_changed(*_bar);
}

void LoadingWindow::arrange() {
    // Backdrop and slide keep the places they get here; the other parts are placed below.
    Control::arrange();
    const Vec2 all = size();
    const Sides edge = margini_sicuri();
    const float inner = all.x - edge.left - edge.right;

    // A screen 1080 high gets a band of 183.6; at 720 it would be 122.4, so the minimum of 150
    // holds and the band starts at 570.
    const float height = std::max(150.0f, 0.17f * all.y), top = all.y - height;
    _band->lay_out({0, top}, {all.x, height});
    _edge->lay_out({0, top}, {all.x, 1});
    title->lay_out({edge.left, top + 0.08f * height}, {inner, 36});

    // A width of 1280 gives a bar of 537.6; 1920 would give 806.4 and is held at 720, starting at
    // x = 600.
    const float width = std::clamp(0.42f * all.x, 320.0f, 720.0f);
    const Vec2 bar = {(all.x - width) / 2, top + 0.55f * height};
    _bar->lay_out(bar, {width, BAR_HEIGHT});
    step->lay_out(bar - Vec2(0, 30), {0.8f * width, 26});
    // Its box overlaps that of the step, but the text is aligned right, so only a long step
    // reaches it.
    percentage->lay_out(bar + Vec2(0.5f * width, -30), {0.5f * width, 26});
    tip->lay_out({edge.left + 20, bar.y + 22}, {inner - 40, 26});
    constexpr float ROOM_FOR_BOTH = 1200;  // on a narrower screen, the hint would cover the end of a long tip
    const float hint = all.x < ROOM_FOR_BOTH ? top + 0.08f * height + 8 : all.y - edge.bottom - 28;
    escape_hint->lay_out({0.5f * all.x, hint}, {0.5f * all.x - edge.right - 14, 24});
    // A long caption widens the button beyond 200, and it grows to the left because its right edge
    // is fixed.
    const Vec2 fingers = {std::max(200.0f, way_back->wanted_size().x), IntroStyle::TOCCO};
    way_back->lay_out({all.x - edge.right - fingers.x, top + 0.08f * height}, fingers);
}

void LoadingWindow::paint_bar(const Canvas& canvas, Vec2 size) const {
    const Vec2 fill = {size.x * float(_percent) / 100, size.y};
    // Right after the start the filling is narrower than the head: 3.6 at 0.5 percent of 720. The
    // head shrinks with it, or it would stick out on the left.
    const Vec2 head = {std::min(HEAD_WIDTH, fill.x), size.y};
    // Painted first and 2 larger on each side, so the opaque background leaves only a rim of it.
    canvas.rectangle({Vec2(-BORDER), size + Vec2(2 * BORDER)}, BAR_BORDER);
    canvas.rectangle({{}, size}, BAR_BACK);
    canvas.rectangle({{}, fill}, BAR_FILL);
    canvas.rectangle({{}, {fill.x, fill.y / 2}}, BAR_GLOSS);
    canvas.rectangle({{fill.x - head.x, 0}, head}, BAR_HEAD);
}
