// What lies in the player's cells: bag, worn things, special storages, his companion's things, and the belt.
#pragma once

#include "engine/net/packet.h"
#include "src/Services/item_record.h"

class GameClient;

// As many as the packet holds.
std::vector<u32> sockets_in(BytesView field);
std::vector<ItemBonus> bonuses_in(BytesView field);

struct ItemDel : Packet<4> {  // opcode 20
    u8 window = at(1);
    u16 cell = at(2);
};
void _handle_item_del(GameClient& gc, const ItemDel& p);

struct ItemSet : Packet<21> {  // opcode 21
    u8 window = at(1);
    u16 cell = at(2);
    u32 vnum = at(4);
    u32 count = at(8);
    u32 flags = at(12);
    BytesView sockets = bytes(21, 32);
    BytesView bonuses = bytes(53, 45);
    std::string name = text(119, 51);
};
void _handle_item_set(GameClient& gc, const ItemSet& p);

struct ItemUse : Packet<3> {  // opcode 22
    u16 cell = at(1);
};
void _handle_item_use(GameClient& gc, const ItemUse& p);

struct ItemUpdate : Packet<8> {  // opcode 25
    u8 window = at(1);
    u16 cell = at(2);
    u32 count = at(4);
    BytesView sockets = bytes(8, 32);
    BytesView bonuses = bytes(40, 45);
    std::string name = text(106, 51);
};
void _handle_item_update(GameClient& gc, const ItemUpdate& p);
