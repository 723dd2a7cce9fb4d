// Others walk, strike and change. The player's own character moves by himself; the server only corrects him.
#pragma once

#include <vector>

#include "engine/net/packet.h"

class GameClient;

struct Move : Packet<24> {  // opcode 3
    u8 function = at(1);    // an EMoveFunc, 4 for a monster's skill, or 128 + the motion of a player's skill
    u8 argument = at(2);
    u8 direction = at(3);  // in steps of 5 degrees
    u32 vid = at(4);
    u32 x = at(8);
    u32 y = at(12);
    u32 duration_ms = at(20);
};
void _handle_move(GameClient& gc, const Move& p);

struct SyncPosition : Packet<3> {  // opcode 5
    struct Record {
        u32 vid, x, y;
    };
    std::vector<Record> records() const {
        const u16 size = at(1);
        std::vector<Record> found;
        if (size > length()) return found;
        for (size_t i = 3; i + sizeof(Record) <= size; i += sizeof(Record))
            found.push_back({at(i), at(i + 4), at(i + 8)});
        return found;
    }
};
void _handle_sync_position(GameClient& gc, const SyncPosition& p);

struct WalkMode : Packet<6> {  // opcode 111
    u32 vid = at(1);
    u8 mode = at(5);  // 1: it runs
};
void _handle_walk_mode(GameClient& gc, const WalkMode& p);

struct CharacterUpdate : Packet<29> {  // opcodes 19 and 117
    u32 vid = at(1);
    std::array<u32, 6> parts = at(5);
    u16 move_speed = at(29);
    u8 attack_speed = at(31);
    u8 flags = at(32);  // 8: killer, 16: in a party
    u32 guild = at(41);
    i16 alignment = at(45);
    u8 pk = at(51);
    u32 mount = at(52).from_length(56);
    bool has_speeds() const { return length() >= 32; }
    bool has_state() const { return length() >= 52; }
};
void _handle_character_update(GameClient& gc, const CharacterUpdate& p);

struct Motion : Packet<11> {  // opcode 36
    u32 vid = at(1);
    u32 victim = at(5);
    u16 motion = at(9);  // see Entity::play_motion
};
void _handle_motion(GameClient& gc, const Motion& p);
