// Colours and links in what players and servers write: "|cffffc700|Hitem:13:0|h[Spada]|h|r".
#pragma once

#include <string_view>

#include "engine/text/runs.h"

TextRuns from_chat_codes(std::string_view message);
