// What the player's quickslots hold; see src/Client/quickslots.h.
#pragma once

#include "engine/net/packet.h"

class GameClient;

struct QuickslotAdd : Packet<5> {  // opcode 28
    u8 slot = at(1);
    u8 type = at(2);  // of a QuickslotEntry
    u16 value = at(3);
};
void _handle_quickslot_add(GameClient& gc, const QuickslotAdd& p);

struct QuickslotDel : Packet<2> {  // opcode 29
    u8 slot = at(1);
};
void _handle_quickslot_del(GameClient& gc, const QuickslotDel& p);

struct QuickslotSwap : Packet<3> {  // opcode 30
    u8 a = at(1);
    u8 b = at(2);
};
void _handle_quickslot_swap(GameClient& gc, const QuickslotSwap& p);
