// What works on the player's character for a while; see src/Client/player_affects.h.
#pragma once

#include "engine/net/packet.h"

class GameClient;

struct AffectAdd : Packet<22> {  // opcode 126
    u32 type = at(1);
    u32 seconds = at(14);
};
void _handle_affect_add(GameClient& gc, const AffectAdd& p);

struct AffectRemove : Packet<6> {  // opcode 127
    u32 type = at(1);
};
void _handle_affect_remove(GameClient& gc, const AffectRemove& p);
