#include "src/Packets/packet_handler.h"

#include "src/Packets/actor_packets.h"
#include "src/Packets/affect_packets.h"
#include "src/Packets/character_answers.h"
#include "src/Packets/chat_packet.h"
#include "src/Packets/combat_packets.h"
#include "src/Packets/ground_items.h"
#include "src/Packets/item_packets.h"
#include "src/Packets/main_character.h"
#include "src/Packets/motion_packets.h"
#include "src/Packets/point_packets.h"
#include "src/Packets/quickslot_packets.h"
#include "src/Packets/target_packets.h"

namespace {

// By opcode. What the session answers itself never arrives here.
const PacketTable<GameClient> PACKETS = {
    {1, _handle_character_add},
    {2, _handle_character_del},
    {3, _handle_move},
    {4, _handle_chat},
    {5, _handle_sync_position},
    {8, _handle_player_create_success},
    {9, _handle_player_create_failure},
    {10, _handle_player_delete_success},
    {11, _handle_player_delete_failure},
    {13, _handle_stun},
    {14, _handle_dead},
    {16, _handle_character_points},
    {17, _handle_point_change},
    {18, _handle_change_speed},
    {19, _handle_character_update},
    {20, _handle_item_del},
    {21, _handle_item_set},
    {22, _handle_item_use},
    {25, _handle_item_update},
    {26, _handle_item_ground_add},
    {27, _handle_item_ground_del},
    {28, _handle_quickslot_add},
    {29, _handle_quickslot_del},
    {30, _handle_quickslot_swap},
    {36, _handle_motion},
    {48, _handle_offline_shop_sign},
    {58, _handle_target_info},
    {62, _handle_ownership},
    {63, _handle_target_hp},
    {68, _handle_kill_log},
    {106, _handle_time},
    {111, _handle_walk_mode},
    {113, _handle_main_character},
    {114, _handle_special_effect},
    {117, _handle_character_update},
    {120, _handle_character_add},
    {123, _handle_target_update},
    {124, _handle_target_delete},
    {125, _handle_target_create},
    {126, _handle_affect_add},
    {127, _handle_affect_remove},
    {135, _handle_damage_info},
    {136, _handle_char_additional_info},
    {137, _handle_main_character},
    {138, _handle_main_character},
    {148, _handle_support_skill},
};

}  // namespace

void PacketHandler::_handle_game_packet(int, BytesView data) { PACKETS.receive(gc, data); }
