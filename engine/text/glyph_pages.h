// Pictures of glyphs, made when they are first asked for, at the true size of the pixels, side by side on pages
// that the graphics card gets as textures.
//
//     glyph_pages.begin_frame();      // once a frame, before anything is drawn
//     ...                             // quads_of() puts on the pages what it needs
//     for (int page = 0; page < glyph_pages.count(); ++page)
//         if (const auto rows = glyph_pages.take_new_rows(page)) ...  // into the texture of that page
//
// begin_frame() empties the pages when there are too many, and only then; `edition` tells. Rectangles that were
// made in an earlier edition have to be made again, so nothing that is on the screen ever loses its letters.
#pragma once

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/core/geometry.h"
#include "engine/text/font_face.h"

// Lengths are in pixels here.
struct GlyphLook {
    const FontFace* face;
    u32 number;         // in the font file
    float size;         // of the font
    float outline = 0;  // above 0: not the glyph but the line around it, drawn with a pen of that width
    float shift = 0;    // to the right, less than a pixel
    friend bool operator==(const GlyphLook&, const GlyphLook&) = default;
};

struct GlyphPicture {
    int page = 0;
    Rect on_page = {};     // empty for a blank
    Rect around_pen = {};  // where it goes; the pen stands on the baseline
};

class GlyphPages {
public:
    static constexpr int SIZE = 1024;  // of a page, each way

    GlyphPages();
    ~GlyphPages();

    void begin_frame();
    u32 edition = 0;

    const GlyphPicture& picture(const GlyphLook& look);
    const GlyphPicture& solid();  // for lines and boxes, so that they can be drawn together with the letters

    struct Rows {
        int top, count;
        BytesView pixels;  // whole rows; 0 to 255 is how much of a pixel is covered
    };
    int count() const { return static_cast<int>(_pages.size()); }
    std::optional<Rows> take_new_rows(int page);

private:
    struct Page;
    struct Hash {
        size_t operator()(const GlyphLook& look) const;
    };
    GlyphPicture draw(const GlyphLook& look);
    GlyphPicture put_on_page(int width, int height, const u8* pixels, int pitch);

    std::vector<std::unique_ptr<Page>> _pages;
    std::unordered_map<GlyphLook, GlyphPicture, Hash> _pictures;
    int _most_pages = 8;
    bool _just_emptied = false;
};
inline GlyphPages glyph_pages;
