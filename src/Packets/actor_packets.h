// Actors appear in the world, are named, and leave it. The first one with the VID of the player's own character tells
// where that stands.
#pragma once

#include "engine/net/packet.h"
#include "src/World/Actors/pc_state.h"

class Actor;
class GameClient;

// What later packets need to know about an actor, as notes on it.
struct AppearedWithEffect {};  // and disappears with one
struct BuffCompanion {};       // belongs to a player, and looks like one

Actor* get_visual_node(GameClient& gc, u32 vid);  // also the player's own character; null: nobody has that VID
void _stato_pc(GameClient& gc, Actor& nodo, const PcStateRecord& valori);  // and tells the player, if he chose it

struct CharacterAdd : Packet<36> {  // opcodes 1 and 120
    u32 vid = at(1);
    f32 direction = at(5);
    u32 x = at(9);
    u32 y = at(13);
    u8 char_type = at(21);
    u16 race = at(22);
    u16 move_speed = at(24);
    u8 attack_speed = at(26);
    u8 flags = at(27);  // 1: dead, 2: appears with an effect, 8: killer, 16: in a party
    u32 affects = at(28);
};
void _handle_character_add(GameClient& gc, const CharacterAdd& p);

struct CharAdditionalInfo : Packet<30> {  // opcode 136
    u32 vid = at(1);
    std::string name = text(5, 25);
    std::array<u32, 6> parts = at(30).from_length(54);
    u8 empire = at(54);
    u32 guild = at(55);
    u32 level = at(59);
    i16 alignment = at(67);
    u8 pk = at(69);
    u32 mount = at(70).from_length(74);
    bool has_level() const { return length() >= 63; }
    bool has_state() const { return length() >= 70; }
};
void _handle_char_additional_info(GameClient& gc, const CharAdditionalInfo& p);

struct CharacterDel : Packet<5> {  // opcode 2
    u32 vid = at(1);
};
void _handle_character_del(GameClient& gc, const CharacterDel& p);
