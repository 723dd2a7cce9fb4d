#include "src/Packets/packet_handler.h"

#include "src/Packets/character_answers.h"
#include "src/Packets/point_packets.h"

namespace {

// By opcode. What the session answers itself never arrives here.
const PacketTable<GameClient> PACKETS = {
    {8, _handle_player_create_success},
    {9, _handle_player_create_failure},
    {10, _handle_player_delete_success},
    {11, _handle_player_delete_failure},
    {16, _handle_character_points},
    {17, _handle_point_change},
};

}  // namespace

void PacketHandler::_handle_game_packet(int, BytesView data) { PACKETS.receive(gc, data); }
