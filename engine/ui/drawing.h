// What a canvas has collected for the graphics card: quads, and what holds for many of them at once.
//
// Quads that follow each other with the same settings form one run, which is one call of the driver. A part of a
// drawing can be taken over into the next one, without drawing it again.
#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/render/texture.h"
#include "engine/ui/view.h"

// A shader of one's own, with what it is told.
struct ShaderUse {
    using Value = std::variant<float, Vec2, Color>;
    std::string name;  // Shaders/NAME.glsl, see Shaders/canvas_item.glsl
    std::vector<std::pair<std::string, Value>> parameters = {};
};

// How quads are filled. Nearly all are of the usual way, so that boxes, pictures and texts go together; a program that
// could do all of this at once is far too slow without a graphics card.
enum class Filling {
    usual,    // a rounded box with a border, filled with a colour or a picture
    shadow,   // of such a box; the border's width is how far it reaches
    arc,      // hanging below its middle: radius and half its width, and in `picture` sine and cosine of half its angle
    tiles,    // a picture again and again
    turn,     // a picture that shows from the top clockwise; the border's width says how much
    sharp,    // a picture whose pixels stay squares
    reduced,  // a picture that is shown much smaller than it is
};

// What must be the same for all quads of a run.
struct DrawSettings {
    Filling filling = Filling::usual;
    std::shared_ptr<const Texture> texture = {};  // null: goes with any
    std::shared_ptr<const ShaderUse> shader = {};
    Clip clip = {};
};

// Colours go up to 16, in steps that nobody sees.
struct PackedColor {
    u16 r = 0, g = 0, b = 0, a = 0;
    PackedColor() = default;
    PackedColor(Color color) : r(packed(color.r)), g(packed(color.g)), b(packed(color.b)), a(packed(color.a)) {}
    static u16 packed(float value) { return value <= 0 ? 0 : value >= 15.9f ? 65535 : u16(value * 4096 + 0.5f); }
};

struct Corner {
    Vec2 position = {};     // on the screen, in pixels
    Vec2 from_middle = {};  // of the box
    Vec2 on_picture = {};   // in pixels of the texture
    PackedColor fill = {};  // between the corners it changes smoothly
    PackedColor edge = {};
    i16 box[4] = {};  // half its width and height, radius of its corners, width of its border: in eighths of a pixel
    i16 picture[4] = {};  // left, top, right, bottom: nothing else of the texture shows. All 0: there is none
};
inline constexpr i16 ENDLESS = 32767;     // as half the size of a box: its edges don't matter
inline constexpr float ARC_UNIT = 32000;  // a sine of 1
inline constexpr float FULL_TURN = 4000;

class Drawing {
public:
    struct Run {
        DrawSettings settings;
        u32 end;  // the first corner behind it
    };
    float pixels_per_unit = 1;    // of the interface as a whole
    std::vector<Corner> corners;  // four a quad, around it
    std::vector<Run> runs;

    u32 size() const { return static_cast<u32>(corners.size()); }
    Corner* add(const DrawSettings& settings, u32 count);  // room for so many corners
    void take_over(const Drawing& other, u32 first, u32 end);
    void clear() { corners.clear(), runs.clear(); }

private:
    Run& run_with(const DrawSettings& settings);
};
