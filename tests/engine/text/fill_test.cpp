#include "engine/text/fill.h"

#include <gtest/gtest.h>

namespace {

TEST(Fill, FillsOnlyWhatFits) {
    EXPECT_EQ(fill_text("%02d:%02d", 2, 57), "02:57");
    EXPECT_EQ(fill_text("%03d|%4s|%-4s|%d", -5, "ab", "cd", 7.9), "-05|  ab|cd  |7");
    EXPECT_EQ(fill_text("%.1f %.0f %s %s %%", 4.26, 2.6, 7.5, 3.0), "4.3 3 7.5 3.0 %");
    EXPECT_EQ(fill_text("%+d %+d 0x%02X %x", 3, -3, 10, 255), "+3 -3 0x0A ff");
    for (const char* pattern : {"%d items", "%s %s", "none", "%", "%5", "%9999999d", "%n", "%.99f", "%*d"})
        EXPECT_EQ(fill_text(pattern, "many"), pattern);
}

}  // namespace
