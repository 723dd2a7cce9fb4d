// Where beasts stand that hunt the same prey: around it, as far away as they are long, and none in another.
//
//     if (can_bite_from(map, beast, beast.at, prey.at)) ...
//     else walk(beast, place_around(map, beast, prey.at));
#pragma once

#include "practice/service/game_map.h"

namespace practice {

bool has_room(const GameMap& map, const Monster& beast, Vec2 at);  // no other one stands there
bool can_bite_from(const GameMap& map, const Monster& beast, Vec2 at, Vec2 prey);
// The nearest one that is free: before its prey or, where others crowd around that, behind them.
Vec2 place_around(const GameMap& map, const Monster& beast, Vec2 prey);

}  // namespace practice
