/*
 * Pins down how patterns in the manner of printf are filled with typed values. Both entry points
 * refuse a pattern that does not fit its values: fill_text hands the pattern back unchanged,
 * try_fill gives nullopt.
 */
#include "engine/text/fill.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

TEST(Fill, FillsOnlyWhatFits) {
    EXPECT_EQ(fill_text("%02d:%02d", 2, 57), "02:57");
    // The sign counts towards the width, and a fraction is cut off for %d, not rounded.
    EXPECT_EQ(fill_text("%03d|%4s|%-4s|%d", -5, "ab", "cd", 7.9), "-05|  ab|cd  |7");
    EXPECT_EQ(fill_text("%.1f %.0f %s %s %%", 4.26, 2.6, 7.5, 3.0), "4.3 3 7.5 3.0 %");
    EXPECT_EQ(fill_text("%+d %+d 0x%02X %x", 3, -3, 10, 255), "+3 -3 0x0A ff");
    for (const char* pattern : {"%d items", "%s %s", "none", "%", "%5", "%9999999d", "%n", "%.99f", "%*d"})
        EXPECT_EQ(fill_text(pattern, "many"), pattern);
}

// Some rows go beyond C: a negative number in hexadecimal keeps its minus, widths and precisions
// count letters instead of bytes, and %r adds quotes. Halves are rounded to even, so 2.5 becomes
// 2.
TEST(Fill, WritesWhatPrintfWrites) {
    const struct {
        const char* pattern;
        std::vector<FillValue> values;
        const char* text;
    } cases[] = {
        {"%05d|%-5d|% d|%+ d|%.3d|%hhd", {-42, 42, 5, 5, 7, 1.9}, "-0042|42   | 5|+5|007|1"},
        {"%#x %X %o %u %i", {255, -255, 8, 3, 4}, "ff -FF 10 3 4"},
        {"%5.2f|%+.0f|%06.1f|%f", {3, 2.5, -1.25, 1e300 * 1e300}, " 3.00|+2|-001.2|inf"},
        {"%*d|%-*d|%.*f|%*s", {5, 42, 3, 1, 1, 0.25, -9, "a"}, "   42|1  |0.2|a"},
        {"%s %s %s %g", {0.1, 1e15, 1e16, -2.0}, "0.1 1000000000000000.0 10000000000000000 -2.0"},
        {"%5s|%.2s|%05s|%r", {"è", "ìàè", "a", "b"}, "    è|ìà|    a|'b'"},
        {"%c%c%3c", {65, "è", 0x263A}, "Aè  ☺"},
        {"%s %d %s", {true, true, false}, "true 1 false"},
        {"%d", {std::numeric_limits<long long>::min()}, "-9223372036854775808"},
        {"%5%%d", {1}, "%1"},
    };
    for (const auto& [pattern, values, text] : cases) EXPECT_EQ(try_fill(pattern, values), text) << pattern;
}

// Too few or too many values are refused alike. 1e19 is past the largest signed 64-bit number,
// about 9.22e18, and a width taken from the values has to be a number within limits.
TEST(Fill, RefusesWhatDoesNotFit) {
    const std::pair<const char*, std::vector<FillValue>> cases[] = {
        {"%d", {}},
        {"%d", {1, 2}},
        {"%d", {1e19}},
        {"%x", {std::nan("")}},
        {"%c", {"two"}},
        {"%c", {0}},
        {"%*d", {"5", 1}},
        {"%*d", {1000, 1}},
        {"%1000d", {1}},
        {"%.99999999999999999999f", {1}},
        {"%(name)s", {"a"}},
        {"%l", {1}},
    };
    for (const auto& [pattern, values] : cases) EXPECT_EQ(try_fill(pattern, values), std::nullopt) << pattern;
}

}  // namespace
