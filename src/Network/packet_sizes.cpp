/*
 * Finds a packet's length from its opcode, so that the stream can be cut. A table built from the
 * packet rows gives a fixed size or a marker saying where the size stands; the size is then read
 * and checked against limits.
 */
#include "src/Network/packet_sizes.h"

#include <algorithm>
#include <array>

#include "engine/net/packet.h"
#include "src/Network/opcodes.h"

namespace {

// The markers share the table with real sizes; 0 stands for an opcode without a row.
enum : u32 { UNKNOWN, IN_2_BYTES = 1u << 31, LONG_IN_2_BYTES, IN_4_BYTES, BY_KIND };  // larger than any size

constexpr auto SIZES = [] {
    std::array<u32, 256> sizes = {};
#define PACKET(number, name, size) sizes[number] = size;
#include "src/Network/server_packets.def"
#undef PACKET
    return sizes;
}();

PacketSize within(u32 size, u32 least, u32 most) {
    if (size < least || size > most) return {PacketSize::invalid};
    return {PacketSize::known, size};
}

// Quest information: what each flag adds.
PacketSize quest_info_size(u8 flags) {
    // Flags 5 set bits 0 and 2: 6 + 1 + 17 = 24 bytes. Bit 7 adds nothing.
    constexpr std::array<u8, 7> EXTRA = {1, 31, 17, 4, 17, 4, 25};
    size_t size = 6;
    for (size_t flag = 0; flag < EXTRA.size(); ++flag)
        if (flags >> flag & 1) size += EXTRA[flag];
    return {PacketSize::known, size};
}

// The lists of guilds: their kind says how much its size leaves out.
PacketSize guild_request_size(u32 told, u8 kind) {
    constexpr u32 MOST = 65536, FOUND = 1;
    PacketSize size = within(told, 6, MOST);
    // A told size of 100 means 105 bytes for FOUND, otherwise 113. An invalid answer stays
    // invalid.
    size.size += kind == FOUND ? 5 : 13;
    return size;
}

}  // namespace

PacketSize packet_size(BytesView rest) {
    constexpr u32 USUAL_MOST = 8192, MOST_IN_2_BYTES = 65535, MOST_IN_4_BYTES = 4 << 20;
    constexpr PacketSize NEEDS_MORE = {PacketSize::needs_more};
    const u8 opcode = rest[0];
    const u16 in_2_bytes = PacketField{rest, 1};
    const u32 in_4_bytes = PacketField{rest, 1};
    switch (const u32 size = SIZES[opcode]) {
        case IN_2_BYTES: return rest.size() < 3 ? NEEDS_MORE : within(in_2_bytes, 3, USUAL_MOST);
        case LONG_IN_2_BYTES: return rest.size() < 3 ? NEEDS_MORE : within(in_2_bytes, 3, MOST_IN_2_BYTES);
        case IN_4_BYTES: return rest.size() < 5 ? NEEDS_MORE : within(in_4_bytes, 5, MOST_IN_4_BYTES);
        case BY_KIND:
            if (rest.size() < 6) return NEEDS_MORE;
            return opcode == GC_QUEST_INFO ? quest_info_size(rest[5]) : guild_request_size(in_4_bytes, rest[5]);
        case UNKNOWN: break;
        // "Known" doesn't mean that all these bytes have arrived.
        default: return {PacketSize::known, size};
    }
    // It may be new, or no packet at all, so it never waits for more bytes.
    PacketSize guess = within(in_2_bytes, 3, std::min<u32>(4096, rest.size()));
    // Set even when the guess is invalid.
    guess.guessed = true;
    return guess;
}
