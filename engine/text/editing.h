// What a text field asks of its text: from a point to a place and back. A place is the number of bytes before it
// in Text::plain(), so `text.insert(place, typed)` puts in what was typed there.
#pragma once

#include <string>
#include <vector>

#include "engine/text/text.h"

struct TextRange {
    size_t from = 0;
    size_t end = 0;
    friend bool operator==(TextRange, TextRange) = default;
};

// ---- Places and points ----
size_t place_at(const Text& text, Vec2 point);  // the one whose caret is the nearest
Rect caret_at(const Text& text, size_t place);  // without width
std::vector<Rect> areas_of(const Text& text, TextRange selected);
std::string link_at(const Text& text, Vec2 point);  // empty if there is none

// ---- Steps ----
size_t place_before(const Text& text, size_t place);  // steps over a whole cluster, as Backspace does
size_t place_after(const Text& text, size_t place);
size_t place_left_of(const Text& text, size_t place);  // as the arrow keys go: in an Arabic paragraph left is onwards
size_t place_right_of(const Text& text, size_t place);
size_t word_before(const Text& text, size_t place);  // where the word begins, or the one before
size_t word_after(const Text& text, size_t place);   // where the next word begins
TextRange word_at(const Text& text, size_t place);   // what a double click selects
TextRange line_at(const Text& text, size_t place);   // where Home and End go
