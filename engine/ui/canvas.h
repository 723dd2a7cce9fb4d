// What a control draws with. Lengths are units of the interface, counted from the control's top left corner; colours
// are blended as one sees them.
//
//     void Gauge::draw(const Canvas& canvas) const {
//         canvas.box({{}, size()}, theme.panel);
//         canvas.rectangle({{}, {size().x * part, size().y}}, color);
//         canvas.turned(size() / 2.0f, 1, angle).picture(needle_place, "Assets/Textures/UI/needle.png");
//     }
#pragma once

#include <span>
#include <vector>

#include "engine/text/quads.h"
#include "engine/ui/drawing.h"
#include "engine/ui/picture.h"
#include "engine/ui/style.h"
#include "engine/ui/view.h"

enum class Fit {
    stretch,
    keep,   // as large as it can be with its own aspect, in the middle
    cover,  // as small as it can be without leaving anything free; what juts out is cut off
    tile,   // in its own size, again and again
};

struct PictureLook {
    Fit fit = Fit::stretch;
    bool sharp = false;  // each of its pixels stays a square
    bool mirrored = false;
    float turn = 1;  // how much of it shows, like a clock's face that fills from the top
    Color tint = {};
};

class Canvas {
public:
    Canvas(Drawing& drawing, const View& view) : _drawing(&drawing), _view(view) {}

    // ---- The same canvas, seen differently ----
    Canvas placed(const Transform2D& place) const;
    Canvas turned(Vec2 pivot, float scale, float angle = 0) const { return placed(::turned(pivot, scale, angle)); }
    Canvas tinted(Color tint) const;                            // with an alpha: fainter
    Canvas clipped(Rect rect) const;                            // of a turned one: to the upright rectangle around it
    Canvas clipped_to_circle(Vec2 middle, float radius) const;  // instead of an earlier circle

    // ---- Shapes ----
    void box(Rect rect, const BoxStyle& style) const;
    void rectangle(Rect rect, Color color) const { gradient(rect, color, color); }
    void gradient(Rect rect, Color above, Color below) const;
    void line(Vec2 from, Vec2 to, Color color, float width = 1) const;
    void disc(Vec2 middle, float radius, Color color) const;
    // In radians, clockwise, from what lies to the right.
    void arc(Vec2 middle, float radius, float from, float to, Color color, float width = 1) const;
    void polygon(std::span<const Vec2> points, Color color) const;  // without dents

    struct Point {
        Vec2 position;
        Color color;
    };
    void triangles(std::span<const Point> points) const;  // three each; their edges aren't smoothed

    // ---- Pictures and texts ----
    void picture(Rect rect, const Picture& picture, const PictureLook& look = {}) const;
    void text(Vec2 position, const Text& text, const TextLook& look = {}) const;

    // Fills it with Shaders/NAME.glsl: shader(rect, {"click_ring", {{"progress", 0.5f}, {"ring_color", GOLD}}})
    void shader(Rect rect, const ShaderUse& use) const;

    const View& view() const { return _view; }
    Drawing& drawing() const { return *_drawing; }

private:
    struct Area;
    struct Look;
    Area area(Rect rect) const;
    float smooth_margin() const;
    void fill(const Area& area, const Look& look, const DrawSettings& settings = {}) const;
    void show(Rect rect, const Picture::Place& picture, const PictureLook& look) const;
    void show_patches(Rect rect, const BoxStyle& style) const;
    void quad(const Vec2 (&positions)[4], const Color (&colors)[4]) const;
    Corner* corners(const Vec2 (&positions)[4], DrawSettings settings) const;

    Drawing* _drawing;
    View _view;
};
