/*
 * Decodes UTF-8 and shortens it, with sound and broken input. What cannot be decoded becomes
 * U+FFFD, and a cut never leaves part of a character.
 */
#include "engine/text/utf8.h"

#include <gtest/gtest.h>

namespace {

TEST(Utf8, BrokenTextReadsAsReplacements) {
    const struct {
        std::string_view bytes;
        std::u32string read;
    } cases[] = {
        {"a\u00e9\u20ac\U0001F600", U"a\u00e9\u20ac\U0001F600"},
        {"\xC3", U"\uFFFD"},            // cut off
        {"\xE2\x82x", U"\uFFFDx"},      // broken off
        {"\xC0\xAF", U"\uFFFD\uFFFD"},  // a longer form than needed
        {"\xED\xA0\x80", U"\uFFFD"},    // half of a pair
        {"\xF5\x80\x80\x80", U"\uFFFD\uFFFD\uFFFD\uFFFD"},
    };
    for (const auto& [bytes, read] : cases) EXPECT_EQ(to_code_points(bytes), read);
    // Only the first row can be turned back, as replacements no longer tell which bytes they stood
    // for.
    EXPECT_EQ(to_utf8(cases[0].read), cases[0].bytes);
    EXPECT_EQ(length(cases[0].bytes), 4u);
}

TEST(Utf8, IsCutBetweenCharacters) {
    // The euro sign fills bytes 1 to 3, so three bytes hold only part of it.
    EXPECT_EQ(cut_to_bytes("a\u20acb", 3), "a");
    EXPECT_EQ(cut_to_bytes("a\u20acb", 4), "a\u20ac");
    EXPECT_EQ(cut_to_bytes("ab", 9), "ab");
    EXPECT_EQ(cut_to_length("a\u20acb", 2), "a\u20ac");
    EXPECT_EQ(cut_to_length("ab", 9), "ab");
}

}  // namespace
