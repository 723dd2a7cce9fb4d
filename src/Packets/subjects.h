// Everything that the game's server tells, a file for each subject. To receive one more packet, copy its layout, write
// what becomes of it, and add a row to the subject's table:
//
//     struct Wave : Packet<5> {
//         u32 vid = at(1);
//     };
//     void wave(GameClient& gc, const Wave& p) { ... }
//
//     const PacketSubject ACTORS = {{GC_SPECIFIC_EFFECT, wave}, ...};
//
// A new subject is a new file with such a table, and there is nothing else to do.
//
// A handler may run at any time: before there is a world, in the midst of its building, without the window that it
// would tell. What the session answers itself never arrives here.
#pragma once

#include "engine/net/heard_packets.h"
#include "src/Network/opcodes.h"

class GameClient;

using PacketSubject = HeardPackets<GameClient>;
