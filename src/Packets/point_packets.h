// The points of the player's own character; see src/Client/player_points.h.
#pragma once

#include "engine/net/packet.h"

class GameClient;

struct CharacterPoints : Packet<73> {  // opcode 16; shorter ones hold only the first points
    std::vector<i64> values() const {
        std::vector<i64> found;
        for (size_t i = 1; i + sizeof(i64) <= length(); i += sizeof(i64)) found.push_back(at(i));
        return found;
    }
};
void _handle_character_points(GameClient& gc, const CharacterPoints& p);

struct PointChange : Packet<25> {  // opcode 17
    u32 vid = at(4);               // also of others, whose level rises
    u8 point = at(8);
    i64 value = at(17);
};
void _handle_point_change(GameClient& gc, const PointChange& p);
