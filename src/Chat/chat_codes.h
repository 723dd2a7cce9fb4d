// Colours and links in what players and servers write: "|cffffc700|Hitem:13:0|h[Spada]|h|r".
#pragma once

#include <string>
#include <string_view>

#include "engine/text/runs.h"

TextRuns from_chat_codes(std::string_view message);
std::string without_codes(std::string_view message);  // what one reads of it
std::string in_color(Color color, const std::string& message);

// Whoever sees any one line knows whether somebody's words begin there, and whose they are: the name is bold, which no
// word of his can be. One from the right stands on the right, but not where "Odo: I pay" would then come first.
TextRuns spoken(TextRuns speaker, TextRuns words);  // {{.text = "Ada:"}}, {{.text = "Ciao"}}
TextRuns spoken(TextRuns line);                     // "Ada : Ciao", as servers send it

constexpr float CHAT_HANGING = 12;  // so much further in goes a message on
