#include "practice/service/request_sizes.h"

#include <algorithm>

#include "engine/net/packet.h"

namespace practice {

namespace {

// Opcode and size, here without the sequence byte.
// clang-format off
constexpr std::pair<u8, u16> FIXED[] = {
    {1, 49}, {4, 34}, {5, 10}, {6, 2}, {7, 16}, {10, 2}, {11, 4}, {13, 11}, {15, 5}, {16, 5}, {17, 2}, {18, 3},
    {26, 5}, {27, 14}, {28, 2}, {29, 2}, {30, 66}, {31, 6}, {53, 13}, {54, 2}, {60, 7}, {61, 5}, {66, 5}, {69, 5},
    {70, 5}, {71, 5}, {72, 5}, {73, 6}, {74, 5}, {75, 7}, {76, 6}, {77, 11}, {78, 2}, {81, 14}, {83, 12}, {86, 28},
    {87, 18}, {90, 2}, {96, 6}, {100, 9}, {101, 322}, {102, 773}, {104, 1}, {109, 52}, {111, 259}, {114, 5}, {143, 45},
    {205, 47}, {208, 7}, {209, 1}, {211, 23}, {213, 6}, {214, 513},
    {216, 10}, {224, 8}, {225, 8}, {233, 9}, {237, 3}, {252, 13}, {253, 67}, {254, 1}, {255, 13},
};

// Those whose size depends on the byte after the opcode: what kind of order it is.
struct Order { u8 opcode, order; u16 size; };
constexpr Order ORDERS[] = {
    {50, 0, 58}, {50, 1, 60}, {50, 2, 60}, {50, 3, 65},                                       // merchants
    {57, 0, 58}, {57, 1, 58}, {57, 4, 70}, {57, 5, 59}, {57, 6, 58}, {57, 8, 58}, {57, 9, 58},  // players' shops
    {57, 10, 58}, {57, 11, 58}, {57, 12, 110}, {57, 13, 59}, {57, 14, 58}, {57, 15, 58},
    {67, 0, 6}, {67, 1, 26}, {67, 2, 26},                                                     // friends
    {80, 0, 6}, {80, 1, 6}, {80, 2, 12}, {80, 3, 4}, {80, 4, 6}, {80, 6, 6}, {80, 7, 2},      // guild
    {80, 8, 7}, {80, 9, 10}, {80, 10, 7}, {80, 11, 7}, {80, 12, 6},
    {234, 0, 7}, {234, 1, 16}, {234, 2, 7},                                                   // requests to guilds
};
// clang-format on

constexpr u8 SET_UP_SHOP = 58;
constexpr size_t WARES_AT = 47;  // how many there are in it
constexpr u8 WITHOUT_SEQUENCE_BYTE[] = {100, 101, 102, 104, 112, 143, 205, 237, 255};

std::pair<u8, u8> kind_of(const Order& order) { return {order.opcode, order.order}; }

// 0: nobody knows.
size_t size_without_sequence_byte(BytesView rest) {
    constexpr u8 WHISPER = 19, GUILD = 80, GUILD_POST = 5, SYMBOL = 112, CARDS = 163, SWITCHBOT = 171, CHAT = 231;
    constexpr u32 LONGEST_SWITCHBOT = 37;
    const u8 opcode = rest[0];
    const u8 order = PacketField{rest, 1};
    const auto fixed = std::ranges::find(FIXED, opcode, &std::pair<u8, u16>::first);
    if (fixed != std::end(FIXED)) return fixed->second;
    if (opcode == WHISPER || opcode == CHAT || opcode == CARDS) {
        const u16 size = PacketField{rest, 1};
        return size < (opcode == CARDS ? 4 : opcode == CHAT ? 5 : 28) ? 0 : size;
    }
    if (opcode == SYMBOL) return std::max<u16>(PacketField{rest, 1}, 7);
    if (opcode == SWITCHBOT) return std::min<u32>(PacketField{rest, 1}, LONGEST_SWITCHBOT);
    if (opcode == GUILD && order == GUILD_POST) return 3 + u8(PacketField{rest, 2});
    if (opcode == SET_UP_SHOP) return rest.size() > WARES_AT ? 53 + 20 * size_t(rest[WARES_AT]) : 0;
    const auto found = std::ranges::find(ORDERS, std::pair(opcode, order), kind_of);
    return found == std::end(ORDERS) ? 0 : found->size;
}

}  // namespace

bool ends_with_sequence_byte(u8 opcode) {
    return std::ranges::find(WITHOUT_SEQUENCE_BYTE, opcode) == std::end(WITHOUT_SEQUENCE_BYTE);
}

PacketSize request_size(BytesView rest) {
    const size_t size = size_without_sequence_byte(rest);
    if (size > 0) return {PacketSize::known, size + ends_with_sequence_byte(rest[0])};
    const size_t longest_size = rest[0] == SET_UP_SHOP ? WARES_AT + 1 : 5;  // as far as one has to look
    if (rest.size() < longest_size) return {PacketSize::needs_more};
    return {PacketSize::known, rest.size(), true};
}

}  // namespace practice
