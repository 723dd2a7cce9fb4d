#include "src/World/Player/clicked_way.h"

#include <glm/geometric.hpp>

#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

ClickedWay::ClickedWay(WorldManager& its_world) : Node("ClickedWay"), _world(its_world) {
    _world.ground_clicked.connect(this, &ClickedWay::lead_to);
}

void ClickedWay::lead_to(Vec3 place) {
    _place = place;
    _way.walk_to(_world, place);
    _next = _world.click_target;
}

Vec3 ClickedWay::goal() const { return _place && _world.click_target == _next ? *_place : _world.click_target; }

// Before he stops at a corner, he sees what comes behind it. Whoever stops elsewhere wants to do something else.
void ClickedWay::update(double) {
    constexpr float SOON = 1;
    if (!_place || !_world.player_node) return;
    const Vec2 own = from_above(_world.player_node->position), next = from_above(_next);
    const bool goes_on = _world.click_moving ? _world.click_target == _next : own == next && !_world.is_moving;
    if (!goes_on || next == from_above(*_place)) _place.reset();
    else if (glm::distance(own, next) <= SOON) lead_to(*_place);
}
