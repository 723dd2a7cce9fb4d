// How beasts hunt the same prey: they stand around it, as far away as they are long and none in another, and bite one
// after the other.
//
//     if (!can_bite_from(map, beast, beast.at, prey.at)) walk(beast, place_around(map, beast, prey));
//     else if (is_its_turn(map, beast)) ...
#pragma once

#include "practice/service/game_map.h"

namespace practice {

bool has_room(const GameMap& map, const Monster& beast, Vec2 at);  // no other one stands there
bool can_bite_from(const GameMap& map, const Monster& beast, Vec2 at, Vec2 prey);
// The nearest one that is free: around its prey or, where others crowd around that, behind them. A leader comes from
// where its prey looks.
Vec2 place_around(const GameMap& map, const Monster& beast, const Actor& prey);
bool is_leader_aside(const Monster& beast, const Actor& prey);   // and not yet there
bool is_its_turn(const GameMap& map, const Monster& beast);      // no other one has just begun to bite
u32 hunted_by_leader(const GameMap& map, const Monster& beast);  // a player; 0: it has no leader here who hunts

}  // namespace practice
