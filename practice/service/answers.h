// What the service does about each packet of the client. To answer one more, write the function and its row:
//
//     struct Wave : Packet<5> {  // without the sequence byte
//         u32 to = at(1);
//     };
//     void wave(Player& player, const Wave& p) { ... }
//
//     const PacketTable<Player> MOVEMENT = {{28, wave}, ...};
#pragma once

#include "engine/net/packet.h"
#include "practice/service/line.h"

namespace practice {

namespace answers {

// In the phases before the game (answers/before_game.cpp) ...
extern const PacketTable<Line> HANDSHAKE, AUTHENTICATION, LOGIN, SELECTION, LOADING, ANY_PHASE;
// ... and in the game.
extern const PacketTable<Player> MOVEMENT, ITEMS, TALK, TRADE, CAPTCHA;

void ask_for_number(Player& player);

}  // namespace answers

}  // namespace practice
