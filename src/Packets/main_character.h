// Who the player is in the game: comes before the first map, and again before each other one.
#pragma once

#include "engine/net/packet.h"

class GameClient;

struct MainCharacter : Packet<46> {  // opcodes 113, 137 and 138; how long it is, says what it tells
    u32 vid = at(1);
    u16 race = at(5);
    std::string name = text(7, 25);
    bool has_music() const { return length() >= 71; }
    std::string music = has_music() ? text(32, 25) : "";
    f32 volume = length() >= 75 ? f32(at(57)) : -1;

    size_t rest = length() >= 75 ? 61 : has_music() ? 57 : 32;
    i32 x = at(rest);
    i32 y = at(rest + 4);
    u8 empire = at(rest + 12);
    u8 skill_group = at(rest + 13);
};
void _handle_main_character(GameClient& gc, const MainCharacter& p);
