// The server's answers to creating and deleting a character.
#pragma once

#include "engine/net/packet.h"

class GameClient;

struct PlayerCreated : Packet<32> {  // opcode 8
    u8 slot = at(1);
    BytesView record = bytes(2, 72);
};
void _handle_player_create_success(GameClient& gc, const PlayerCreated& p);

struct PlayerNotCreated : Packet<1> {  // opcode 9
    u8 reason = at(1);                 // 1: somebody has that name
};
void _handle_player_create_failure(GameClient& gc, const PlayerNotCreated& p);

struct PlayerDeleted : Packet<1> {};  // opcode 10
void _handle_player_delete_success(GameClient& gc, const PlayerDeleted& p);

struct PlayerNotDeleted : Packet<1> {};  // opcode 11
void _handle_player_delete_failure(GameClient& gc, const PlayerNotDeleted& p);
