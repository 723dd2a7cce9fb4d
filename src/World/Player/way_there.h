// Which way the player's character goes to a place: WorldManager::walk_to begins one, and each of his steps asks it.
#pragma once

#include <optional>

#include "engine/core/geometry.h"

class WorldManager;

class WayThere {
public:
    void lead_to(WorldManager& world, Vec3 place);
    bool leads_to(Vec3 place) const { return _place == place; }
    // Straight on from here, for so many seconds. Nothing: he stands before a wall that no way leads around.
    std::optional<Vec3> next(WorldManager& world, double delta);

private:
    void look(WorldManager& world, Vec3 own);

    std::optional<Vec3> _place;
    std::optional<Vec3> _corner;  // where he turns next; nothing: he sees the place
    Vec3 _next = {};              // the one or the other,
    float _nearest = 0;           // how close he has come to it,
    double _held = 0;             // and since when he comes no closer
};
