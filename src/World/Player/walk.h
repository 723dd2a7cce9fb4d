// The player's character on his way to a place, for whoever leads him there.
//
//     _walk = gc.world_manager->walk_to(enemy.position);  // around what stands between them
//     if (!_walk.goes_on()) ...  // he is there, can get no further, or goes elsewhere
#pragma once

#include "engine/core/geometry.h"
#include "engine/core/node.h"

class Node3D;
class WorldManager;

class Walk {
public:
    Walk() = default;  // nowhere
    Walk(WorldManager& world, Vec3 place);

    bool goes_on() const;
    bool follow(const Node3D& somebody);  // wherever he has gone meanwhile. False: it doesn't go on
    void stop();                          // unless he goes elsewhere already

private:
    Ref<WorldManager> _world;
    Vec3 _place = {};
};
