#include "src/Packets/packet_handler.h"

#include "src/Packets/subjects.h"

PacketSubject::PacketSubject(std::initializer_list<PacketTable<GameClient>::Row> rows) {
    const PacketTable<GameClient> own(rows);
    known() = PacketTable<GameClient>({&known(), &own});
}

// In a function, because other files' tables come before this file's own objects are there.
PacketTable<GameClient>& PacketSubject::known() {
    static PacketTable<GameClient> table({.kind_at = 0}, {});
    return table;
}

PacketHandler::PacketHandler(GameClient& game_client)
    : Node("PacketHandler"), gc(game_client), _handlers(PacketSubject::all()) {}

void PacketHandler::_handle_game_packet(int, BytesView data) { _handlers.receive(gc, data); }
