/*
 * A walk is only the place it was given: it goes on while the world still moves towards exactly
 * that place, and a different target ends it.
 */
#include "src/World/Player/walk.h"

#include <glm/geometric.hpp>

#include "src/World/world_manager.h"

Walk::Walk(WorldManager& world, Vec3 place) : _world(world), _place(place) {}

bool Walk::goes_on() const { return _world && _world->click_moving && _world->click_target == _place; }

bool Walk::follow(const Node3D& somebody) {
    constexpr float A_STEP = 0.5f;
    if (!goes_on()) return false;
    // Smaller moves keep the old way.
    if (glm::distance(from_above(somebody.position), from_above(_place)) > A_STEP)
        *this = _world->walk_to(somebody.position);
    return true;
}

void Walk::stop() {
    if (goes_on()) _world->click_moving = false;
}
