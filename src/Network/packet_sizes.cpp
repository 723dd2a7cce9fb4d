#include "src/Network/packet_sizes.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/net/packet.h"

namespace {

// Opcode and size. 0 stands for no packet of that opcode.
// clang-format off
constexpr std::pair<u8, u32> FIXED[] = {
    // 1 to 49
    {1, 36}, {2, 5}, {3, 24}, {6, 270}, {7, 10}, {8, 74}, {9, 2}, {10, 1}, {11, 1}, {13, 5}, {14, 8}, {16, 2041},
    {17, 25}, {18, 7}, {19, 288}, {20, 161}, {21, 170}, {22, 16}, {25, 157}, {26, 106}, {27, 5}, {28, 5}, {29, 2},
    {30, 3}, {31, 30}, {32, 454}, {36, 11}, {41, 10}, {42, 170}, {43, 6}, {44, 1}, {46, 74}, {48, 51},
    // 50 to 99
    {58, 17}, {61, 18}, {62, 9}, {63, 275}, {65, 15}, {68, 37}, {69, 17}, {70, 10}, {71, 17}, {72, 256}, {73, 2},
    {76, 1531}, {77, 5}, {78, 30}, {79, 21}, {80, 5}, {82, 1}, {83, 2}, {84, 5}, {85, 170}, {86, 2}, {87, 1}, {88, 2},
    {89, 7}, {90, 2}, {91, 9}, {92, 9}, {95, 65}, {99, 3821},
    // 100 to 149
    {106, 5}, {107, 30}, {111, 6}, {112, 2}, {113, 46}, {114, 6}, {116, 9}, {117, 52}, {118, 5}, {119, 67}, {120, 85},
    {121, 3}, {122, 2}, {123, 14}, {124, 5}, {125, 43}, {126, 22}, {127, 6}, {128, 170}, {129, 2}, {131, 27}, {132, 2},
    {134, 10}, {135, 10}, {136, 307}, {137, 71}, {138, 75}, {141, 79001}, {148, 13},
    // 150 to 255
    {150, 6}, {154, 37}, {164, 18}, {165, 13}, {201, 10}, {202, 1}, {203, 130}, {204, 403}, {205, 129}, {208, 133},
    {209, 5}, {213, 2}, {214, 411}, {215, 23}, {216, 206}, {217, 618}, {218, 30}, {220, 114}, {221, 183}, {230, 58},
    {231, 5}, {232, 270}, {237, 16385}, {238, 6}, {242, 1}, {249, 1025}, {252, 1}, {253, 2}, {254, 7}, {255, 13},
};
// clang-format on

// These say their own size in the two bytes after the opcode ...
constexpr u8 SIZE_IN_2_BYTES[] = {4,   5,   34,  38,  40,  45,  47,  57,  74,  75,
                                  110, 115, 130, 152, 153, 156, 180, 182, 186, 241};
constexpr u8 LONG_ONES[] = {38, 47, 115, 156};  // up to what two bytes can say, others up to 8192
// ... and these in the four.
constexpr u8 SIZE_IN_4_BYTES[] = {39, 66, 93, 171, 235};
constexpr u32 MOST = 4 << 20;

constexpr auto SIZES = [] {
    std::array<u32, 256> sizes = {};
    for (const auto& [opcode, size] : FIXED) sizes[opcode] = size;
    return sizes;
}();

bool holds(const auto& opcodes, u8 opcode) { return std::ranges::find(opcodes, opcode) != std::end(opcodes); }

PacketSize within(u32 size, u32 least, u32 most) {
    if (size < least || size > most) return {PacketSize::invalid};
    return {PacketSize::known, size};
}

// Quest information: what each flag adds.
PacketSize quest_info_size(u8 flags) {
    constexpr std::array<u8, 7> EXTRA = {1, 31, 17, 4, 17, 4, 25};
    size_t size = 6;
    for (size_t flag = 0; flag < EXTRA.size(); ++flag)
        if (flags >> flag & 1) size += EXTRA[flag];
    return {PacketSize::known, size};
}

}  // namespace

PacketSize packet_size(BytesView rest) {
    constexpr PacketSize NEEDS_MORE = {PacketSize::needs_more};
    const u8 opcode = rest[0];
    const u16 in_2_bytes = PacketField{rest, 1};
    const u32 in_4_bytes = PacketField{rest, 1};

    if (opcode == 81) return rest.size() < 6 ? NEEDS_MORE : quest_info_size(rest[5]);
    if (opcode == 234) {
        if (rest.size() < 6) return NEEDS_MORE;
        PacketSize size = within(in_4_bytes, 6, 65536);
        size.size += rest[5] == 1 ? 5 : 13;
        return size;
    }
    if (SIZES[opcode]) return {PacketSize::known, SIZES[opcode]};
    if (holds(SIZE_IN_4_BYTES, opcode)) return rest.size() < 5 ? NEEDS_MORE : within(in_4_bytes, 5, MOST);
    if (holds(SIZE_IN_2_BYTES, opcode))
        return rest.size() < 3 ? NEEDS_MORE : within(in_2_bytes, 3, holds(LONG_ONES, opcode) ? 65535 : 8192);

    // Nobody knows this one. It may be new, or no packet at all, so it never waits for more bytes.
    PacketSize guess = within(in_2_bytes, 3, std::min<u32>(4096, rest.size()));
    guess.guessed = true;
    return guess;
}
