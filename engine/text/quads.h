// A text as rectangles to draw, each with its picture on one of the `glyph_pages`.
//
// They are counted in pixels from the text's top left corner; on a whole pixel of the screen that makes them
// crisp. They stay good until the text, its looks, the scale or the pages' edition changes: keep them.
#pragma once

#include <limits>
#include <vector>

#include "engine/core/geometry.h"
#include "engine/text/text.h"

struct TextLook {
    Color color = {};   // of runs that have none of their own
    float outline = 0;  // the width of the pen that goes round each letter: half of it shows
    Color outline_color = {0, 0, 0, 0.9f};
    Vec2 shadow = {0, 0};  // how far it falls; {0, 0}: none
    Color shadow_color = {0, 0, 0, 0.8f};
    friend bool operator==(const TextLook&, const TextLook&) = default;
};

struct TextQuad {
    int page;
    Rect on_page;
    Rect place;
    Color color;
};

// The part of a long text that can be seen, in units of the interface.
struct TextView {
    float top = 0;
    float bottom = std::numeric_limits<float>::infinity();
};

// `scale` is that of the interface. What only grows for a moment is stretched instead: each scale needs pictures of
// its own.
std::vector<TextQuad> quads_of(const Text& text, float scale, const TextLook& look = {}, TextView view = {});
