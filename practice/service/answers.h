// What the service does about each packet of the client, and about each command that is typed or sent as chat; a file
// for each subject. To answer one more, write the function and its row:
//
//     struct Wave : Packet<5> {  // without the sequence byte
//         u32 to = at(1);
//     };
//     void wave(Player& player, const Wave& p) { ... }
//     void dance(Player& player, const std::string& what) { ... }  // "/dance a polka"
//
//     const Answers MOVEMENT = {{28, wave}, ...};
//     const Commands DANCES = {{"/dance", dance}, ...};
//
// A new subject is a new file with such tables, and there is nothing else to do.
#pragma once

#include "engine/net/heard_packets.h"
#include "practice/service/line.h"
#include "practice/service/told_words.h"
#include "src/Network/opcodes.h"

namespace practice {

namespace answers {

// In the phases before the game (answers/before_game.cpp) ...
extern const PacketTable<Line> HANDSHAKE, AUTHENTICATION, LOGIN, SELECTION, LOADING, ANY_PHASE;
extern const PacketTable<Line> MARKS;  // of clients that have come for these

// ... and in the game.
using Answers = HeardPackets<Player>;

using Commands = ToldWords<Player>;

}  // namespace answers

}  // namespace practice
