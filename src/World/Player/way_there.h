// Walks the player's character to a place or to somebody, around what stands between them. WorldManager::click_target
// alone leads straight on, up to the next wall.
//
//     _way.walk_to(*gc.world_manager, other.position);  // now and then, until he is there
#pragma once

#include <optional>

#include "engine/core/geometry.h"

class WorldManager;

class WayThere {
public:
    void walk_to(WorldManager& world, Vec3 place);

private:
    std::optional<Vec3> _corner;  // where he turns next; nothing: he sees the place
    Vec3 _last_place = {};        // of himself
};
