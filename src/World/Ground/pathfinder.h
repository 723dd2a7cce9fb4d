// Finds a way over the ground, a metre with each step, around whatever is blocked.
//
//     const auto blocked = [&maps](float x, float z) { return maps.is_blocked(x, z); };
//     for (const Vec3 place : Pathfinder::find_path(here, there, blocked)) ...
#pragma once

#include <functional>
#include <vector>

#include "engine/core/geometry.h"

namespace Pathfinder {

constexpr float CELL_SIZE = 1;   // metres
constexpr int MAX_SEARCH = 500;  // cells that it looks at before it gives up

using IsBlocked = std::function<bool(float x, float z)>;

// From the start to the cell of the end, all at the start's height. Only these two places: there is no way, or it is
// too long to be found.
std::vector<Vec3> find_path(Vec3 start, Vec3 end, const IsBlocked& is_blocked = {});

}  // namespace Pathfinder
