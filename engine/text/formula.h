// Works out formulas that stand in the game's content.
//
//     evaluate("8 + 100 * k", "k", 0.5)     // 58
//     evaluate("max(3, 20 - 4 * k)", ...)   // abs, ceil, floor, max, min, pow, round, sqrt
//
// Nothing where the text isn't one, or has no result: "8 +", "1 / 0".
#pragma once

#include <optional>
#include <string_view>

std::optional<double> evaluate(std::string_view formula, std::string_view variable, double value);
