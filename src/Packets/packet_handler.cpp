/*
 * Collects the rows of all subjects once, when built, and sends each packet through them.
 */
#include "src/Packets/packet_handler.h"

#include "src/Packets/subjects.h"

PacketHandler::PacketHandler(GameClient& game_client)
    : Node("PacketHandler"), gc(game_client), _handlers(PacketSubject::all()) {}

void PacketHandler::_handle_game_packet(int, BytesView data) { _handlers.receive(gc, data); }
