#include "engine/net/packet.h"

#include <gtest/gtest.h>

namespace {

TEST(Packet, FieldsPastTheEndAreZero) {
    struct Sample : Packet<2> {
        u16 whole = at(1);
        u8 late = at(3);
        u8 only_in_long_ones = at(1).from_length(4);
        std::string name = text(1, 20);
    };
    const u8 bytes[] = {7, 'a', 'b'};
    const Sample sample = {{bytes}};
    EXPECT_EQ(sample.whole, 'a' + 256 * 'b');
    EXPECT_EQ(sample.late, 0);
    EXPECT_EQ(sample.only_in_long_ones, 0);
    EXPECT_EQ(sample.name, "ab");
}

}  // namespace
