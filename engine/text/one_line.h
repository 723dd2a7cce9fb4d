// What others write, where one line of it mustn't seem to be something else.
//
//     in_one_line(" Ciao \n\n a te")  // "Ciao a te": what somebody says
//     as_seen("Odo\u200B")            // "Odo\uFFFD": what players call something, so that it doesn't look like "Odo"
//     is_word("Odo7")
#pragma once

#include <string>
#include <string_view>

#include "engine/text/runs.h"

// Blanks and line ends count as one, none stands at its beginning, nothing turns its direction or covers other lines.
std::string in_one_line(std::string_view text);
TextRuns in_one_line(TextRuns runs);

std::string as_seen(std::string_view name);
bool is_word(std::string_view text);  // letters of one living alphabet, and digits

// How one reads its letters. Digits and signs follow those around them.
struct Directions {
    bool from_left = false;
    bool from_right = false;  // Arabic, Hebrew and their like
};
Directions directions_of(std::string_view text);
