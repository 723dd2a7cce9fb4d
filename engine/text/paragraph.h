// One paragraph of a text: shaped once, which is the costly part, and then wrapped whenever its room changes.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/text/font_face.h"
#include "engine/text/runs.h"

struct Glyph {
    const FontFace* face;
    u32 number;   // in its font file
    float size;   // of the font
    Vec2 offset;  // from where its cluster begins, on the baseline
};

// What no caret may split: a letter with its marks, or a ligature.
struct Cluster {
    u32 place;  // its first byte in the paragraph
    u32 run;
    u32 first_glyph, end_glyph;
    float width;
    float x;   // of its left side, in its line
    u8 level;  // of the nesting of directions; odd ones are written from right to left
    bool blank;
    bool may_begin_line;

    bool right_to_left() const { return level % 2 == 1; }
};

struct TextLine {
    u32 first, end;      // its clusters
    float width = 0;     // without blanks that hang over the edge
    Vec2 position = {};  // of its top left corner in the text

    float inside(float x) const { return std::clamp(x, 0.0f, width); }
};

struct Ellipsis {
    std::vector<Glyph> glyphs;
    u32 run = 0;
    float width = 0;
    float x = 0;
};

class Paragraph {
public:
    Paragraph(TextRuns paragraph_runs, const Font& text_font);
    void wrap(const TextBox& box, int most_lines, bool more_follows);

    TextRuns runs;
    Font font;
    u32 length = 0;  // in bytes
    bool right_to_left = false;
    float ascent = 0;
    float line_height = 0;
    float natural_width = 0;
    std::vector<Cluster> clusters;  // in the order in which one reads them
    std::vector<Glyph> glyphs;

    std::vector<TextLine> lines;  // none until it is wrapped
    Ellipsis ellipsis;            // of the last line, if that had to be cut

private:
    u32 line_end(u32 from, float width) const;
    u32 fitting(u32 from, u32 end, float width) const;
    u32 without_blanks(u32 from, u32 end) const;
    void cut(TextLine& line, float width);
    void place_clusters(TextLine& line, float width);
    float width_of(u32 from, u32 end) const;
    std::vector<int> from_left_to_right(const TextLine& line) const;
};
