// Brings each packet of the game's server to its handler. Which one that is, stands in the table of packet_handler.cpp.
//
// A handler is a function that takes a packet's layout, and may run at any time: before there is a world, in the midst
// of its building, without the window that it would tell.
#pragma once

#include "engine/core/bytes.h"
#include "engine/core/node.h"

class GameClient;

class PacketHandler : public Node {
public:
    explicit PacketHandler(GameClient& game_client) : Node("PacketHandler"), gc(game_client) {}
    void _handle_game_packet(int opcode, BytesView data);  // one without a row is ignored

private:
    GameClient& gc;
};
