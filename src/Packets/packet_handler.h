// Brings each packet of the game's server to its handler. Which one that is, say the tables in subjects.h.
#pragma once

#include "engine/core/node.h"
#include "engine/net/packet.h"

class GameClient;

class PacketHandler : public Node {
public:
    explicit PacketHandler(GameClient& game_client);
    void _handle_game_packet(int opcode, BytesView data);  // one without a row is ignored

private:
    GameClient& gc;
    const PacketTable<GameClient> _handlers;
};
