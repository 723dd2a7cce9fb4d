/*
 * Works out from the first bytes of a client's packet how long it is. The opcode's fixed size
 * comes first, then a length or count inside the packet, then the table of orders; request_size
 * adds the sequence byte where there is one. A size of 0 leaves two answers, and the number of
 * bytes at hand decides between them: wait for more, or take everything as one piece.
 */
#include "practice/service/request_sizes.h"

#include <algorithm>
#include <array>

#include "engine/core/find.h"
#include "engine/net/packet.h"
#include "src/Network/client_orders.h"
#include "src/Network/opcodes.h"

namespace practice {

namespace {

enum : u16 { UNKNOWN = 0, VARIES = 0 };

constexpr auto SIZES = [] {
    // Opcodes that the list leaves out stay 0, like those that vary, and go on to the later
    // checks.
    std::array<u16, 256> sizes = {};
#define PACKET(number, name, size) sizes[number] = size;
#include "src/Network/client_packets.def"
#undef PACKET
    return sizes;
}();

// Those whose size depends on the byte after the opcode: which order it is. 0: there is no such order.
struct Orders {
    u8 opcode;
    std::array<u16, 16> sizes;
};
constexpr Orders ORDERS[] = {
    {CG_SHOP, {58, 60, 60, 65}},
    {CG_OFFLINE_SHOP, {58, 58, 0, 0, 70, 59, 58, 0, 58, 58, 58, 58, 110, 59, 58, 58}},
    {CG_MESSENGER, {6, 26, 26}},
    {CG_GUILD, {6, 6, 12, 4, 6, 0, 6, 2, 7, 10, 7, 7, 6}},
    {CG_GUILD_REQUEST, {7, 16, 7}},
};

constexpr size_t WARES_AT = 47;  // how many there are in a shop that is set up
constexpr u8 WITHOUT_SEQUENCE_BYTE[] = {
    CG_MARK_LOGIN,
    CG_MARK_CRCLIST,
    CG_MARK_UPLOAD,
    CG_MARK_IDXLIST,
    CG_GUILD_SYMBOL_UPLOAD,
    CG_SHOP_SEARCH,
    CG_DRAGON_SOUL_REFINE,
    CG_CAPTCHA,
    CG_HANDSHAKE,
};

// 0: nobody knows.
size_t size_without_sequence_byte(BytesView rest) {
    constexpr u32 LONGEST_SWITCHBOT = 37;
    // Both this order and the length below start at byte 1; the length takes 16 bits. rest must
    // hold at least the opcode.
    const u8 opcode = rest[0], order = PacketField{rest, 1};
    const u16 told = PacketField{rest, 1};
    // A length below the least counts as unknown: a chat that tells 3 gives 0.
    const auto at_least = [told](u16 least) { return told < least ? 0 : told; };
    if (SIZES[opcode]) return SIZES[opcode];
    if (opcode == CG_WHISPER) return at_least(28);
    if (opcode == CG_CHAT) return at_least(5);
    if (opcode == CG_MINI_GAME_CATCH_KING) return at_least(4);
    if (opcode == CG_GUILD_SYMBOL_UPLOAD) return std::max<u16>(told, 7);
    if (opcode == CG_SWITCHBOT) return std::min<u32>(PacketField{rest, 1}, LONGEST_SWITCHBOT);
    if (opcode == CG_GUILD && order == GuildOrder::POST) return 3 + u8(PacketField{rest, 2});
    // With 10 wares it is 53 + 200 = 253, and 254 with the sequence byte.
    if (opcode == CG_MY_OFFLINE_SHOP) return rest.size() > WARES_AT ? 53 + 20 * size_t(rest[WARES_AT]) : 0;
    const Orders* orders = find_in(ORDERS, opcode, &Orders::opcode);
    return orders && order < orders->sizes.size() ? orders->sizes[order] : 0;
}

}  // namespace

bool ends_with_sequence_byte(u8 opcode) { return !find_in(WITHOUT_SEQUENCE_BYTE, opcode); }

PacketSize request_size(BytesView rest) {
    const size_t size = size_without_sequence_byte(rest);
    if (size > 0) return {PacketSize::known, size + ends_with_sequence_byte(rest[0])};
    const size_t longest_size = rest[0] == CG_MY_OFFLINE_SHOP ? WARES_AT + 1 : 5;  // as far as one has to look
    if (rest.size() < longest_size) return {PacketSize::needs_more};
    return {PacketSize::known, rest.size(), true};
}

}  // namespace practice
