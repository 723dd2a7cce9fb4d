/*
 * Checks that formulas with one named variable are worked out with the usual precedence, and that
 * whatever can't be read or has no finite result gives nullopt.
 */
#include "engine/text/formula.h"

#include <gtest/gtest.h>

#include <string>

namespace {

TEST(Formula, IsWorkedOut) {
    constexpr std::pair<const char*, double> FORMULAS[] = {
        {"7", 7},
        {" 8 + 100 * k ", 58},
        {"2 * (3 + k) - 4 / 2 - 1", 4},
        {"-k + -(1 - 2)", 0.5},
        {"7 % 4", 3},
        {"max(3, 20 - 4 * k) + min(1, 2)", 19},
        {"floor(7.9) + pow(2, 3) + sqrt(4) + round(k) + abs(-1) + ceil(.2)", 20},
    };
    for (const auto& [formula, result] : FORMULAS) EXPECT_EQ(evaluate(formula, "k", 0.5), result) << formula;

    // Enough open brackets to exhaust the stack if each one went a call deeper without a limit.
    const std::string deep(100'000, '(');
    for (const std::string& text : {"", "8 +", "(1", "1)", "1 2", "kk", "max(1)", "abs(1, 2)", "1 / 0", "sqrt(-1)"})
        EXPECT_EQ(evaluate(text, "k", 0.5), std::nullopt) << text;
    EXPECT_EQ(evaluate(deep, "k", 0.5), std::nullopt);
}

}  // namespace
