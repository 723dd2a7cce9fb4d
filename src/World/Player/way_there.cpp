#include "src/World/Player/way_there.h"

#include <algorithm>
#include <array>
#include <glm/geometric.hpp>
#include <limits>
#include <map>

#include "src/World/Ground/pathfinder.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

// For a whole cell around it: walls are thin.
bool has_room(WorldManager& world, Vec3 place) {
    constexpr float HALF = Pathfinder::CELL_SIZE / 2;
    constexpr std::array<Vec3, 2> ACROSS = {Vec3(HALF, 0, 0), {0, 0, HALF}};
    return std::ranges::all_of(ACROSS, [&](Vec3 way) { return world.is_free_way(place - way, place + way); });
}

// With a little room on both sides: who grazes a corner gets caught there.
bool is_open(WorldManager& world, Vec3 from, Vec3 to) {
    constexpr float ROOM = 0.2f;
    const Vec3 way = levelled(to - from), aside = ROOM * unit(Vec3(way.z, 0, -way.x));
    return world.is_free_way(from + aside, to + aside) && world.is_free_way(from - aside, to - aside);
}

// Nothing, if there is no way. Between two cells that touch at a corner there may be a wall: then the second one is
// blocked, and the search begins anew.
std::vector<Vec3> way_around(WorldManager& world, Vec3 from, Vec3 to, float near_enough) {
    constexpr int TRIES = 8;
    const auto is_there = [&](Vec3 place) { return glm::distance(from_above(place), from_above(to)) <= near_enough; };
    std::map<std::pair<float, float>, bool> known;  // each is asked for from all sides
    const auto blocked = [&](float x, float z) {
        const auto [cell, is_new] = known.try_emplace({x, z});
        if (is_new) cell->second = !is_there({x, 0, z}) && !has_room(world, {x, from.y, z});
        return cell->second;
    };
    const auto wall_between = [&](Vec3 a, Vec3 b) { return !is_there(b) && !world.is_free_way(a, b); };
    for (int i = 1;; ++i) {
        const std::vector<Vec3> way = Pathfinder::find_path(from, to, blocked);
        if (way.size() == 2 && !world.is_free_way(way[0], way[1])) return {};
        const auto wall = std::ranges::adjacent_find(way, wall_between);
        if (i == TRIES || wall == way.end()) return way;
        known[{wall[1].x, wall[1].z}] = true;
    }
}

// The farthest place on the way that he can walk to in a straight line.
Vec3 first_corner(WorldManager& world, Vec3 from, Vec3 to) {
    constexpr float TOUCHES_A_WALL = 1, BEHIND_A_COUNTER = 3;
    std::vector<Vec3> way = way_around(world, from, to, TOUCHES_A_WALL);
    if (way.empty()) way = way_around(world, from, to, BEHIND_A_COUNTER);
    // Too far to be searched as a whole: first a part of it.
    for (const float part : {0.75f, 0.5f, 0.25f})
        if (way.empty()) way = way_around(world, from, glm::mix(from, to, part), BEHIND_A_COUNTER);
    if (way.size() < 2) return to;
    size_t corner = 1;
    while (corner + 1 < way.size() && is_open(world, from, way[corner + 1])) ++corner;
    return way[corner];
}

}  // namespace

// Who goes after somebody still turns at the corner that he has chosen: searching takes time.
void WayThere::lead_to(WorldManager& world, Vec3 place) {
    constexpr float SAME_WAY = 2;
    if (place == _place) return;
    if (!_place || glm::distance(place, *_place) > SAME_WAY) _corner.reset();
    _place = place;
    _nearest = std::numeric_limits<float>::max();
    look(world, world.player_node->position);
}

void WayThere::look(WorldManager& world, Vec3 own) {
    constexpr float THERE = 0.5f;
    const bool turns = _corner && glm::distance(from_above(*_corner), from_above(own)) > THERE;
    if (is_open(world, own, *_place)) _corner.reset();
    else if (!turns) _corner = first_corner(world, own, *_place);
}

// Before he stops at a corner, he sees what comes behind it. Who has clicked on a roof, say, doesn't want to run
// against the house for ever.
std::optional<Vec3> WayThere::next(WorldManager& world, double delta) {
    constexpr float SOON = 1, NEARER = 0.1f;
    constexpr double PATIENCE = 0.7;
    const Vec3 own = world.player_node->position;
    if (_corner && glm::distance(from_above(*_corner), from_above(own)) <= SOON) look(world, own);
    const Vec3 next = _corner.value_or(*_place);
    const float way = glm::distance(from_above(next), from_above(own));
    _held += delta;
    if (std::exchange(_next, next) != next || way < _nearest - NEARER) {
        _nearest = way;
        _held = 0;
    }
    if (_held <= PATIENCE) return next;
    _corner.reset();  // from here it may look different
    look(world, own);
    const Vec3 other = _corner.value_or(*_place);
    return glm::distance(other, next) > SOON ? std::optional(other) : std::nullopt;
}
