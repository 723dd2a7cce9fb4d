// Items as they lie in packets.
//
//     struct Goods : Packet<123> {
//         std::vector<u32> sockets = pieces<u32>(25, ITEM_SOCKETS);
//         std::vector<ItemBonus> bonuses = bonuses_in(bytes(57, ITEM_BONUSES_SIZE));
//     };
#pragma once

#include "engine/net/packet.h"
#include "src/Services/item_record.h"

inline constexpr size_t ITEM_SOCKETS = 8, ITEM_BONUSES_SIZE = 15 * 3;

// Hundreds of stacks can be added up, whatever a server claims to be in one.
inline int pieces_in_stack(u32 told) { return int(std::min(told, 1'000'000u)); }

inline std::vector<ItemBonus> bonuses_in(BytesView field) {
    constexpr size_t SIZE = 3;
    std::vector<ItemBonus> found;
    for (size_t i = 0; i + SIZE <= field.size(); i += SIZE)
        found.push_back({.type = field[i], .value = i16(PacketField{field, i + 1})});
    return found;
}

// What lies in a cell now: in those that a window number names, in the storage (opcode 85), and in the mall's (128).
struct ItemSet : Packet<21> {
    u8 window = at(1);
    u16 cell = at(2);
    u32 vnum = at(4);  // 0: nothing
    u32 count = at(8);
    u32 flags = at(12);
    u32 anti_flags = at(16);
    std::vector<u32> sockets = pieces<u32>(21, ITEM_SOCKETS);
    std::vector<ItemBonus> bonuses = bonuses_in(bytes(53, ITEM_BONUSES_SIZE));
    std::string name = line(119, 51);

    ItemRecord item() const {
        return {
            .vnum = int(vnum),
            .count = pieces_in_stack(count),
            .flags = flags,
            .anti_flags = anti_flags,
            .name = name,
            .sockets = sockets,
            .attrs = bonuses,
        };
    }
};

// What it has become since.
struct ItemUpdate : Packet<8> {
    u8 window = at(1);
    u16 cell = at(2);
    u32 count = at(4);
    std::vector<u32> sockets = pieces<u32>(8, ITEM_SOCKETS);
    std::vector<ItemBonus> bonuses = bonuses_in(bytes(40, ITEM_BONUSES_SIZE));
    std::string name = line(106, 51);
};

// What happens in a trade with another player.
struct Exchange : Packet<21> {
    enum Kind : u8 { START, ADD_ITEM, REMOVE_ITEM, SET_MONEY, ACCEPT, END };
    u8 kind = at(1);
    u8 mine = at(2);
    i64 value = at(3);  // who, what, where or how much
    u16 position = at(12);
    u32 count = at(14);
    u8 from_window = at(18);
    u16 from_cell = at(19);
    std::vector<u32> sockets = pieces<u32>(21, ITEM_SOCKETS);
    std::vector<ItemBonus> bonuses = bonuses_in(bytes(53, ITEM_BONUSES_SIZE));
    std::string name = line(119, 51);

    ItemRecord item() const {
        return {
            .vnum = int(value),
            .count = std::max(1, pieces_in_stack(count)),
            .name = name == "^" ? "" : name,
            .sockets = sockets,
            .attrs = bonuses,
        };
    }
};
