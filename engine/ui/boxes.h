// Boxes, pictures and lines: what one only looks at.
//
//     panel{.place = centred}(column{}(...))                                       // a window
//     panel{.pointer = Pointer::ignore, .style = BoxStyle{.fill = BLACK, .fill_below = CLEAR}}  // a gradient
//     picture_box{.min_size = {32, 32}, .picture = "coin.png", .fit = Fit::keep}
//     painting{.min_size = {64, 64}, .paint = {this, &Minimap::paint}}
#pragma once

#include <functional>
#include <memory>

#include "engine/core/signal.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"

// Just large enough for its content: a box with a border, a colour, a gradient, or a picture in nine pieces.
struct panel {
    CONTROL_OPTIONS(Panel, stop)
    Watched<BoxStyle> style = theme.panel;
};
class Panel : public Live<panel> {
    using Live::Live;
    void draw(const Canvas& canvas) const override;
    Sides padding() const override { return style->padding; }
};

// As large as its picture, unless `min_size` says something else.
struct picture_box {
    CONTROL_OPTIONS(PictureBox, ignore)
    Watched<Picture> picture = {};
    Visual<Fit> fit = Fit::stretch;
    Visual<bool> sharp = false;
    Visual<bool> mirrored = false;
    Visual<float> turn = 1;  // how much of it shows, like a clock's face that fills from the top
};
class PictureBox : public Live<picture_box> {
    using Live::Live;
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
};

// A line across the column, or down the row, in which it stands.
struct separator {
    CONTROL_OPTIONS(Separator, ignore)
    Watched<float> thickness = 1;
    Visual<Color> color = theme.line;
};
class Separator : public Live<separator> {
    using Live::Live;
    Vec2 content_size() const override { return Vec2(thickness); }
    void draw(const Canvas& canvas) const override;
};

// Drawn by the game. Call looks_changed(*_map) when it is to look different.
struct painting {
    CONTROL_OPTIONS(Painting, ignore)
    Callback<void(const Canvas& canvas, Vec2 size)> paint = {};
    Signal<void(const PointerEvent& event)> pointed = {};  // with Pointer::stop; after a press, motion and release too
};
class Painting : public Live<painting> {
    using Live::Live;
    void draw(const Canvas& canvas) const override { paint(canvas, size()); }
    bool pointer_input(const PointerEvent& event) override;
};

// What a 3D view draws. It is asked for its texture only while it shows:
//     view_box{.texture = [this](Vec2 size) { _preview->settings.size = size; return _preview->texture(); }}
struct view_box {
    CONTROL_OPTIONS(ViewBox, ignore)
    std::function<std::shared_ptr<const Texture>(Vec2 size)> texture = {};
};
class ViewBox : public Live<view_box>, public EveryFrame {
    using Live::Live;
    void update(double delta) override;
    void draw(const Canvas& canvas) const override;
    std::shared_ptr<const Texture> _shown;
};
