// How the server's stream is cut into packets and deciphered.
#include "src/Network/channel.h"

#include <gtest/gtest.h>

#include "engine/net/packet_writer.h"
#include "src/Network/device_id.h"
#include "src/Network/opcodes.h"
#include "src/Network/packet_sizes.h"

namespace {

// Pins down three steps between the wire and a packet: how long a packet is, judged from its first
// bytes, how blocks are enciphered, and how a channel puts the two together. The size cases are a
// plain table run through one loop. The channel test uses two channels, one sealing and one
// receiving, which must both start encryption before the first byte.
TEST(PacketSizes, FollowFromWhatHasArrived) {
    constexpr int MORE = -2, NONE = -1;
    const struct {
        Bytes begin;
        int size;
    } cases[] = {
        {{1}, 36},
        {{4, 9}, MORE},
        {{4, 9, 0}, 9},
        {{4, 2, 0}, NONE},  // less than its own head
        {{4, 0x28, 0x23}, NONE},
        {{47, 0x28, 0x23}, 9000},
        {{38, 0xBB, 0x26}, 9915},  // a shop with two pages
        {{39, 0, 0, 0x40}, MORE},
        {{39, 0, 0, 0x40, 0}, 4 << 20},
        {{39, 1, 0, 0x40, 0}, NONE},
        {{39, 4, 0, 0, 0}, NONE},
        {{81, 0, 0, 0, 0}, MORE},
        {{81, 0, 0, 0, 0, 0b0000011}, 38},
        {{81, 0, 0, 0, 0, 0b1111111}, 105},
        {{234, 6, 0, 0, 0, 1}, 11},
        {{234, 6, 0, 0, 0, 0}, 19},
        {{234, 5, 0, 0, 0, 0}, NONE},
        {{200, 5, 0, 0, 0}, 5},  // unknown: a guess, as long as all of it is there
        {{200, 5, 0, 0}, NONE},
        {{200, 5}, NONE},
    };
    for (const auto& [begin, expected] : cases) {
        const PacketSize found = packet_size(begin);
        // The size means something only when the answer is neither of the other two, so those are
        // turned into negative numbers that no size can equal.
        const int size = found.answer == PacketSize::needs_more ? MORE
                         : found.answer == PacketSize::invalid  ? NONE
                                                                : int(found.size);
        EXPECT_EQ(size, expected) << testing::PrintToString(begin);
    }
}

TEST(TeaEncryption, IsThePublishedCipher) {
    const TeaEncryption::Key key = {0x00010203, 0x04050607, 0x08090A0B, 0x0C0D0E0F};
    const Bytes text = packet_of(u32(0x41424344), u32(0x45464748));
    const Bytes sealed = packet_of(u32(0x497DF3D0), u32(0x72612CB5));
    EXPECT_EQ(TeaEncryption::encrypt(text, key), sealed);
    EXPECT_EQ(TeaEncryption::decrypt(sealed, key), text);
    // The cipher works on blocks of 8 bytes, so 9 bytes are filled up to 16.
    EXPECT_EQ(TeaEncryption::encrypt(Bytes(9), key).size(), 16u);
}

TEST(Channel, KeepsPartOfABlockAndStepsOverItsFilling) {
    Channel server, client;
    server.start_encryption();
    client.start_encryption();
    Bytes wire = server.seal(packet_of(GC_CHARACTER_DEL, u32(7)));
    append(wire, BytesView(server.seal(Bytes{44})));
    Bytes packet;
    // The first packet has 5 bytes and is filled up to a block of 8, so 11 bytes are that whole
    // block and 3 bytes of the next. The 3 filling bytes must not be taken for a packet, and the 3
    // enciphered ones must wait for the other 5.
    client.receive(BytesView(wire).first(11));
    ASSERT_TRUE(client.next_packet(packet));
    EXPECT_EQ(packet, packet_of(GC_CHARACTER_DEL, u32(7)));
    EXPECT_FALSE(client.next_packet(packet));
    client.receive(BytesView(wire).subspan(11));
    ASSERT_TRUE(client.next_packet(packet));
    EXPECT_EQ(packet, Bytes{44});
}

// Registrations are kept under this exact text, so another result for the same input would make
// known devices strangers.
TEST(DeviceId, StaysWhatDevicesAreRegisteredUnder) { EXPECT_EQ(device_id_of("abc"), "0001786200005CCD"); }

}  // namespace
