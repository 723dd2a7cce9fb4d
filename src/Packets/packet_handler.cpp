#include "src/Packets/packet_handler.h"

#include "src/Packets/actor_packets.h"
#include "src/Packets/affect_packets.h"
#include "src/Packets/character_answers.h"
#include "src/Packets/item_packets.h"
#include "src/Packets/main_character.h"
#include "src/Packets/motion_packets.h"
#include "src/Packets/point_packets.h"
#include "src/Packets/quickslot_packets.h"

namespace {

// By opcode. What the session answers itself never arrives here.
const PacketTable<GameClient> PACKETS = {
    {1, _handle_character_add},
    {2, _handle_character_del},
    {3, _handle_move},
    {5, _handle_sync_position},
    {8, _handle_player_create_success},
    {9, _handle_player_create_failure},
    {10, _handle_player_delete_success},
    {11, _handle_player_delete_failure},
    {16, _handle_character_points},
    {17, _handle_point_change},
    {19, _handle_character_update},
    {20, _handle_item_del},
    {21, _handle_item_set},
    {22, _handle_item_use},
    {25, _handle_item_update},
    {28, _handle_quickslot_add},
    {29, _handle_quickslot_del},
    {30, _handle_quickslot_swap},
    {111, _handle_walk_mode},
    {113, _handle_main_character},
    {117, _handle_character_update},
    {120, _handle_character_add},
    {126, _handle_affect_add},
    {127, _handle_affect_remove},
    {136, _handle_char_additional_info},
    {137, _handle_main_character},
    {138, _handle_main_character},
};

}  // namespace

void PacketHandler::_handle_game_packet(int, BytesView data) { PACKETS.receive(gc, data); }
