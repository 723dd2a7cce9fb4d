// Who is on the map, as it lies in packets: he appears, says who he is, moves, is hurt and disappears.
#pragma once

#include "engine/net/packet.h"

struct CharacterAdd : Packet<36> {
    u32 vid = at(1);
    f32 direction = at(5);
    u32 x = at(9);
    u32 y = at(13);
    u8 char_type = at(21);
    u16 race = at(22);
    u16 move_speed = at(24);
    u8 attack_speed = at(26);
    u8 flags = at(27);
    u64 affects = at(28);
};

struct CharAdditionalInfo : Packet<30> {
    u32 vid = at(1);
    std::string name = line(5, 25);
    std::array<u32, 6> parts = at(30).from_length(54);
    u8 empire = at(54);
    u32 guild = at(55);
    u32 level = at(59);
    i16 alignment = at(67);
    u8 pk = at(69);
    u32 mount = at(70).from_length(74);
    std::array<u32, 3> shining = at(75);
    bool has_level() const { return length() >= 63; }
    bool has_state() const { return length() >= 70; }
    bool has_shining() const { return length() >= 87; }
};

struct Move : Packet<24> {
    u8 function = at(1);  // an EMoveFunc, 4 for a monster's skill, or 128 + the motion of a player's skill
    u8 argument = at(2);
    u8 direction = at(3);  // in steps of 5 degrees
    u32 vid = at(4);
    u32 x = at(8);
    u32 y = at(12);
    u32 duration_ms = at(20);
};

struct DamageInfo : Packet<10> {
    u32 vid = at(1);
    u8 flags = at(5);    // DamageFlags
    i32 amount = at(6);  // below 0 it heals
};

struct CharacterDel : Packet<5> {
    u32 vid = at(1);
};
