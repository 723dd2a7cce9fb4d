// How controls look, as plain data.
#pragma once

#include <optional>
#include <string>

#include "engine/core/geometry.h"
#include "engine/ui/picture.h"

// Something at each side of a box: {8}, {10, 6} for the sides and for above and below, or all four.
struct Sides {
    float left = 0, top = 0, right = 0, bottom = 0;

    constexpr Sides() = default;
    constexpr Sides(float all) : Sides(all, all) {}
    constexpr Sides(float beside, float above_and_below) : Sides(beside, above_and_below, beside, above_and_below) {}
    constexpr Sides(float at_left, float at_top, float at_right, float at_bottom)
        : left(at_left), top(at_top), right(at_right), bottom(at_bottom) {}

    constexpr Vec2 corner() const { return {left, top}; }
    constexpr Vec2 both() const { return {left + right, top + bottom}; }
    friend bool operator==(const Sides&, const Sides&) = default;
};

// A filled box with a border and a shadow; with a picture, that is drawn instead.
struct BoxStyle {
    Color fill = {0, 0, 0, 0};
    std::optional<Color> fill_below = {};  // to which `fill` changes on the way down
    Color border = {0, 0, 0, 0};
    float border_width = 0;
    float radius = 0;
    Color shadow = {0, 0, 0, 0};  // for windows; a hundred cells with one would cost as many calls of the driver
    float shadow_size = 0;
    Sides padding = {};  // between the edge and what lies inside

    Picture picture = {};
    Sides kept = {};     // bands of the picture that keep their size while the rest stretches
    bool tiled = false;  // the rest repeats instead
    bool middle = true;  // false: only the bands are drawn
    Color tint = {};
    friend bool operator==(const BoxStyle&, const BoxStyle&) = default;
};

// A tick box or a switch beside a button's text, which shows whether the button is down.
struct MarkStyle {
    enum Kind { none, tick, knob } kind = none;
    float size = 18;  // its height
    BoxStyle off = {}, on = {};
    Color color = {};                           // of the tick or knob
    Picture picture_off = {}, picture_on = {};  // instead of all that
    friend bool operator==(const MarkStyle&, const MarkStyle&) = default;
};

// A control that one can press looks different in each state.
struct ButtonStyle {
    struct Look {
        BoxStyle box = {};
        Color text = {};
        friend bool operator==(const Look&, const Look&) = default;
    };
    Look normal = {}, hover = {}, pressed = {}, disabled = {};
    std::optional<Look> hover_pressed = {};  // none: as `pressed`
    MarkStyle mark = {};
    BoxStyle focus = {};  // above the others, around the control that hears the keys
    friend bool operator==(const ButtonStyle&, const ButtonStyle&) = default;
};

// Where one writes.
struct FieldStyle {
    BoxStyle normal = {}, focus = {};
    Color text = {}, placeholder = {}, caret = {}, selection = {};
    friend bool operator==(const FieldStyle&, const FieldStyle&) = default;
};

struct ScrollBarStyle {
    float width = 8;
    BoxStyle track = {}, thumb = {}, thumb_hover = {};
    friend bool operator==(const ScrollBarStyle&, const ScrollBarStyle&) = default;
};

struct ItemListStyle {
    BoxStyle hover = {}, selected = {};  // of a row
    Color selected_text = {};
    friend bool operator==(const ItemListStyle&, const ItemListStyle&) = default;
};

// What controls use when their options say nothing else.
struct Theme {
    std::string font = "Noto Sans";
    float font_size = 14;
    Color text = {0.894f, 0.863f, 0.808f};
    BoxStyle panel;
    BoxStyle hover_text;
    BoxStyle bar_under, bar_fill, knob;  // of progress bars and sliders
    Color line = {};                     // that separates
    ButtonStyle flat_button, slot, tab, check_box, toggle_switch, menu_entry;
    ButtonStyle button;
    FieldStyle field;
    ScrollBarStyle scroll_bar;
    ItemListStyle item_list;
};

// A button that is a picture, with another one for each state. Those left out look like the first.
ButtonStyle picture_looks(const Picture& normal, Picture hover = {}, Picture pressed = {}, Picture disabled = {});

Theme dark_gold();
inline Theme theme = dark_gold();
