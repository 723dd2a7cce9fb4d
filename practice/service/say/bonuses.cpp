#include "practice/service/say/bonuses.h"

#include "engine/net/packet_writer.h"
#include "src/Network/opcodes.h"

namespace practice {

namespace say {

namespace {

enum DrawingNews : u8 { CELLS, ITEM, SETS };
Bytes news(DrawingNews kind, const Bytes& rest) {
    constexpr u32 HEAD = 7;
    return packet_of(GC_SWITCHBOT, u32(HEAD + rest.size()), u8(kind), u8(0), rest);
}

}  // namespace

Bytes drawing(const std::array<BonusDrawing::Cell, BonusDrawing::CELLS>& cells) {
    Bytes packet(4);
    for (const BonusDrawing::Cell& cell : cells) append(packet, u8(cell.runs));
    for (const BonusDrawing::Cell& cell : cells) append(packet, u8(cell.done));
    append(packet, zeros<24>);
    for (const BonusDrawing::Cell& cell : cells)
        for (const BonusDrawing::Wish& wish : cell.wanted)
            for (const auto& [type, value] : wish) append(packet, packet_of(u8(type), i16(value)));
    return news(CELLS, packet);
}

Bytes drawn(int cell, const Item& item) {
    constexpr size_t SIZE = 86;
    Bytes packet = packet_of(u8(cell), item.kind->vnum, item.count, stones_and_bonuses(&item));
    packet.resize(SIZE);
    return news(ITEM, packet);
}

Bytes bonus_sets(const WorldFile& world) {
    Bytes packet;
    for (const auto& [number, bonuses] : world.bonus_sets)
        for (const auto& [type, highest] : bonuses) append(packet, packet_of(u8(number), type, highest));
    return news(SETS, packet);
}

}  // namespace say

}  // namespace practice
