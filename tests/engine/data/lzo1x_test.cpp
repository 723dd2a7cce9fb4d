/*
 * Unpacks LZO1X streams of known content and checks that the result is either the whole text or,
 * for a stream that is damaged or too long for the given size, nothing.
 */
#include "engine/data/lzo1x.h"

#include <gtest/gtest.h>

namespace {

constexpr std::string_view TEXT =
    "the rain in Spain stays mainly in the plain, the plain rain, the main Spain in the rain in "
    "the plain";
const Bytes PACKED = {26,  116, 104, 101, 32, 114, 97,  105, 110, 32, 74,  0,  83,  112, 96,  1, 4,  115, 116, 97,
                      121, 115, 32,  109, 74, 1,   108, 121, 116, 2,  102, 4,  112, 108, 89,  1, 44, 40,  40,  0,
                      136, 6,   188, 1,   96, 5,   196, 7,   209, 5,  114, 41, 44,  0,   148, 5, 17, 0,   0};

TEST(Lzo1x, UnpacksWhatOthersPacked) {
    EXPECT_EQ(as_text(Lzo1x::decomprimi(PACKED, TEXT.size())), TEXT);
    // One byte, and a match that repeats it.
    Bytes plain = {18, 7, 32};
    plain.insert(plain.end(), 48, 0);
    // In all 57 packed bytes for 12'288: the one literal, and a match that overlaps its own output
    // for the other 12'287.
    plain.insert(plain.end(), {14, 0, 0, 17, 0, 0});
    EXPECT_EQ(Lzo1x::decomprimi(plain, 12'288), Bytes(12'288, 7));
}

TEST(Lzo1x, GivesNothingOfADamagedStream) {
    EXPECT_TRUE(Lzo1x::decomprimi(PACKED, TEXT.size() - 1).empty());  // too long
    // Every shorter piece, the empty one included, must be refused, even where much of the text
    // could already be unpacked.
    for (size_t size = 0; size < PACKED.size(); ++size)
        EXPECT_TRUE(Lzo1x::decomprimi(BytesView(PACKED).first(size), TEXT.size()).empty()) << size;
    Bytes longer = PACKED;
    longer.push_back(0);
    EXPECT_TRUE(Lzo1x::decomprimi(longer, TEXT.size()).empty());
    EXPECT_TRUE(Lzo1x::decomprimi(Bytes{18, 7, 0, 1, 17, 0, 0}, 100).empty());  // a match from before the start
}

}  // namespace
