// Colours and links in what players and servers write: "|cffffc700|Hitem:13:0|h[Spada]|h|r".
#pragma once

#include <string>
#include <string_view>

#include "engine/text/runs.h"

TextRuns from_chat_codes(std::string_view message);
std::string without_codes(std::string_view message);  // what one reads of it
std::string in_color(Color color, const std::string& message);
std::string in_own_direction(const std::string& line);  // "Ada : ...": an Arabic answer reads well behind a Latin name

// Nobody may write a second line that seems to be another's. So a message is one line, and where that has to go on
// below it begins further in.
std::string in_one_line(std::string text);
constexpr float CHAT_HANGING = 12;
