// What a text says and how it is to look. All of it is plain data: nothing that a player or a server writes is
// ever read as markup.
//
//     TextRuns line = {{.text = "Ada: "}, {.text = "Spada+9", .color = GOLD, .link = "item:19"}};
#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/geometry.h"

// Sizes are in units of the interface; the scale at which a text is drawn makes pixels of them.
struct Font {
    std::string family = "Noto Sans";  // "Noto Serif" for titles
    float size = 14;
    bool bold = false;
    friend bool operator==(const Font&, const Font&) = default;
};

enum class Align { left, centre, right };

// A piece of text with its own looks. "\n" begins a new paragraph.
struct TextRun {
    std::string text = "";
    bool bold = false;
    std::optional<Color> color = {};  // none: that of the whole text
    bool struck = false;              // through its middle
    std::string link = "";            // what link_at() answers over it; it is underlined
    float font_size = 0;              // 0: that of the whole text
    std::optional<Align> align = {};  // of the paragraph that begins with this run; none: that of the whole text
    friend bool operator==(const TextRun&, const TextRun&) = default;
};
using TextRuns = std::vector<TextRun>;

inline std::string plain(const TextRuns& runs) {  // what one reads
    std::string text;
    for (const TextRun& run : runs) text += run.text;
    return text;
}

// The room that a text has.
struct TextBox {
    float width = std::numeric_limits<float>::infinity();
    bool wrap = false;
    bool ellipsis = false;  // stands for what has no room; otherwise that sticks out
    int most_lines = std::numeric_limits<int>::max();
    Align align = Align::left;  // of Arabic lines too, unless they wrap: layouts aren't mirrored
    float hanging = 0;          // how much further in the lines begin in which a paragraph goes on
    friend bool operator==(const TextBox&, const TextBox&) = default;
};
