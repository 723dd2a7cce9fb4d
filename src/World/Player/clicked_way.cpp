#include "src/World/Player/clicked_way.h"

#include <glm/geometric.hpp>
#include <limits>

#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

constexpr float FAR = std::numeric_limits<float>::max();

}  // namespace

ClickedWay::ClickedWay(WorldManager& its_world) : Node("ClickedWay"), _world(its_world) {
    _world.ground_clicked.connect(this, &ClickedWay::lead_to);
}

void ClickedWay::lead_to(Vec3 place) {
    _place = place;
    _way.walk_to(_world, place);
    if (_world.click_target != _next) _nearest = FAR;
    _next = _world.click_target;
}

Vec3 ClickedWay::goal() const { return _place && _world.click_target == _next ? *_place : _world.click_target; }

// Before he stops at a corner, he sees what comes behind it. Whoever stops elsewhere wants to do something else.
void ClickedWay::update(double delta) {
    constexpr float SOON = 1;
    stop_at_wall(delta);
    if (!_place || !_world.player_node) return;
    const Vec2 own = from_above(_world.player_node->position), next = from_above(_next);
    const bool goes_on = _world.click_moving ? _world.click_target == _next : own == next && !_world.is_moving;
    if (!goes_on || next == from_above(*_place)) _place.reset();
    else if (glm::distance(own, next) <= SOON) lead_to(*_place);
}

// Who has clicked on a roof, say, doesn't want to run against the house for ever.
void ClickedWay::stop_at_wall(double delta) {
    constexpr float NEARER = 0.1f;
    constexpr double PATIENCE = 0.7;
    const Player* own = _world.player_node;
    const bool runs = own && own->velocity != Vec3(0) && _world.click_moving && _world.click_target == _next;
    const float way = runs ? glm::distance(from_above(own->position), from_above(_next)) : FAR;
    _held += delta;
    if (!runs || way < _nearest - NEARER) {
        _nearest = way;
        _held = 0;
    } else if (_held > PATIENCE) {
        _world.click_moving = false;
    }
}
