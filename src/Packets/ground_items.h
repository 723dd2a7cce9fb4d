// What falls to the ground, and is picked up from there.
#pragma once

#include "engine/net/packet.h"

class GameClient;

struct ItemGroundAdd : Packet<21> {  // opcode 26
    u32 x = at(1);
    u32 y = at(5);
    u32 vid = at(13);
    u32 vnum = at(17);
};
void _handle_item_ground_add(GameClient& gc, const ItemGroundAdd& p);

struct ItemGroundDel : Packet<5> {  // opcode 27
    u32 vid = at(1);
};
void _handle_item_ground_del(GameClient& gc, const ItemGroundDel& p);

struct Ownership : Packet<9> {  // opcode 62: for a while only he may take it
    u32 owner = at(1);
    u32 item = at(5);
};
void _handle_ownership(GameClient& gc, const Ownership& p);
