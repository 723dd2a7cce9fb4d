/*
 * Packets are read by declaring their fields, and handlers are found through tables of their first
 * byte. The first half checks the fields, which are filled from the bytes as the struct is made:
 * single numbers, texts, and lists of pieces of fixed or varying length. The second half sends
 * small packets through merged tables and compares which handlers spoke, and in what order.
 */
#include "engine/net/packet.h"

#include <gtest/gtest.h>

namespace {

TEST(Packet, FieldsPastTheEndAreZero) {
    // The packet has 3 bytes. The number at 1 takes the last two, low byte first, and 3 is past
    // the end. The next field is there only in packets of 4 bytes or more, so it is 0 although
    // byte 1 exists. The text asks for 20 and gets the 2 that are left.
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

TEST(Packet, AmountsCanBeAddedUp) {
    struct Prices : Packet<1> {
        std::vector<i64> prices = pieces<i64>(0);
    };
    Bytes bytes(16, 0xFF);
    // Byte 7 is the highest one of the first number, as the low bytes come first, so 0x7F clears
    // just its sign.
    bytes[7] = 0x7F;  // the highest number there is, and -1
    EXPECT_EQ((Prices{{bytes}}.prices), (std::vector<i64>{MOST_AMOUNT, -1}));
}

TEST(Packet, PiecesAreReadWhileTheyAreWhole) {
    struct Pair : Packet<3> {
        u8 type = at(0);
        u16 value = at(1);
    };
    struct Name : Packet<1> {
        // The first byte of a piece tells how many letters follow, so a 2 makes a piece of 3
        // bytes.
        static size_t next_length(BytesView rest) { return 1u + rest[0]; }
        std::string name = text(1, length());
    };
    struct Sample : Packet<1> {
        std::vector<Pair> pairs = pieces<Pair>(1);
        std::vector<u16> two = pieces<u16>(1, 2);
        std::vector<u16> late = pieces<u16>(100);
        std::vector<Name> names = pieces<Name>(8);
    };
    const u8 bytes[] = {7, 1, 2, 0, 3, 4, 0, 9, 2, 'a', 'b', 0, 1, 'c', 5, 'd', 'e'};
    const Sample sample = {{bytes}};
    ASSERT_EQ(sample.pairs.size(), 5u);  // and a byte
    EXPECT_EQ(sample.pairs[1].type, 3);
    EXPECT_EQ(sample.pairs[1].value, 4);
    // The bytes 1, 2 and 0, 3, low byte first; the count of 2 stops it there.
    EXPECT_EQ(sample.two, (std::vector<u16>{0x201, 0x300}));
    EXPECT_TRUE(sample.late.empty());
    std::string names;
    for (const Name& name : sample.names) names += name.name + ";";
    // From byte 8 on: 2 and "ab", 0 and nothing, 1 and "c". The last piece promises 5 letters but
    // only 2 are left, so it is dropped.
    EXPECT_EQ(names, "ab;;c;");
}

// ---- Who receives what ----

using Heard = std::vector<std::string>;
// back() needs at least one byte, which Packet<1> demands.
struct Any : Packet<1> {
    u8 last = packet.back();
};
struct Long : Packet<4> {};
void hear_any(Heard& heard, const Any& p) { heard.push_back(std::to_string(p.last)); }
void hear_long(Heard& heard, const Long&) { heard.push_back("long"); }
void hear_kind(Heard& heard, const Any&) { heard.push_back("kind"); }
void hear_unknown(Heard& heard, const Any&) { heard.push_back("unknown"); }

// Byte 2 tells the kind. The first handler hears each packet that has such a byte, then comes the
// handler of its kind, or the other one if the kind isn't listed.
const PacketTable<Heard> KINDS = {{.kind_at = 2, .first = hear_kind, .otherwise = hear_unknown}, {{5, hear_long}}};
const PacketTable<Heard> FIRST = {{1, hear_any}, {2, KINDS}}, SECOND = {{3, hear_any}};

TEST(PacketTable, BringsPacketsToTheirHandlers) {
    const PacketTable<Heard> table({&FIRST, &SECOND});
    const auto heard = [&table](const Bytes& packet) {
        Heard lines;
        table.receive(lines, packet);
        return lines;
    };
    EXPECT_EQ(heard({1, 8}), Heard{"8"});
    EXPECT_EQ(heard({3, 9}), Heard{"9"});
    EXPECT_EQ(heard({4, 9}), Heard());
    EXPECT_EQ(heard({2, 0, 5, 0}), (Heard{"kind", "long"}));
    EXPECT_EQ(heard({2, 0, 5}), Heard{"kind"});  // too short
    EXPECT_EQ(heard({2, 0, 6}), (Heard{"kind", "unknown"}));
    EXPECT_EQ(heard({2, 0}), Heard());  // says no kind
    // FIRST is in there twice, so its types would have two handlers each.
    EXPECT_THROW(PacketTable<Heard>({&FIRST, &SECOND, &FIRST}), std::logic_error);
}

}  // namespace
