// What the server means by the words behind a text's key: 12, I27001 (an item), Y1500000 (money), E7:20 (a bonus).
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/text/fill.h"

// Nothing when one of them names what doesn't exist.
std::optional<std::vector<FillValue>> server_arguments(const std::vector<std::string_view>& words);
