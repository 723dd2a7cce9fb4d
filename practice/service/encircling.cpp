/*
 * Works out where a beast stands to bite its prey and when it may do so. Places are points on
 * circles around the prey, given by an angle and a distance, and has_room refuses those too close
 * to another living monster. can_bite_from judges a place by the same distance that place_around
 * starts from, so a beast that has arrived there can bite. Nothing here changes a monster: the
 * results rest on the positions, prey and struck_at that the map keeps.
 */
#include "practice/service/encircling.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/core/tree.h"
#include "engine/core/turn.h"
#include "practice/service/directions.h"

namespace practice {

namespace {

constexpr float LEEWAY = METRE / 2;  // the prey moves, too

float to_each_side(const Monster& beast) { return beast.type->length / 2; }

// From its middle to that of its prey.
float bites_from(const Monster& beast) {
    constexpr float BODY = 0.8f * METRE;
    return BODY + beast.type->length / 2;
}

// The angles at which somebody sees the beast, and at which he looks.
float side_of(const Monster& beast, const Actor& prey) {
    const Vec2 way = beast.at - prey.at;
    return std::atan2(way.y, way.x);
}
// Directions count clockwise in steps of 5 degrees from the y axis, angles here counterclockwise
// from the x axis: direction 0 gives 90 degrees, direction 18 gives 0.
float front_of(const Actor& prey) { return glm::radians(90.0f - 5.0f * float(prey.direction)); }

// The remainder brings the difference into half a turn either way, so its sign tells which way
// around is shorter.
float turn_to_front(const Monster& beast, const Actor& prey) {
    return std::remainder(front_of(prey) - side_of(beast, prey), WHOLE_TURN);
}

}  // namespace

bool has_room(const GameMap& map, const Monster& beast, Vec2 at) {
    return std::ranges::none_of(map.monsters(), [&](const auto& one) {
        const Monster& other = one.second;
        const float room = to_each_side(beast) + to_each_side(other);
        // A leader ignores the followers it leads and may take a place among them, while they
        // still keep their distance from it.
        const bool makes_way = other.race == beast.type->leads;
        return other.vid != beast.vid && !other.dead() && !makes_way && glm::distance(other.at, at) < room;
    });
}

bool can_bite_from(const GameMap& map, const Monster& beast, Vec2 at, Vec2 prey) {
    return std::abs(glm::distance(at, prey) - bites_from(beast)) <= LEEWAY && has_room(map, beast, at);
}

bool is_leader_aside(const Monster& beast, const Actor& prey) {
    return beast.type->leads != 0 && std::abs(turn_to_front(beast, prey)) > glm::radians(60.0f);
}

Vec2 place_around(const GameMap& map, const Monster& beast, const Actor& prey) {
    constexpr int ROWS = 5, PLACES = 24;
    // A leader right behind its prey has 180 degrees to go; it gets 75 from this call and the rest
    // from later ones, as its side is measured anew.
    constexpr float MOST = glm::radians(75.0f);  // it goes around its prey, not through it
    const float turn = beast.type->leads != 0 ? std::clamp(turn_to_front(beast, prey), -MOST, MOST) : 0;
    const float from = side_of(beast, prey) + turn;
    for (int row = 0; row < ROWS; ++row)
        for (int i = 0; i < PLACES; ++i) {
            // With i = 0, 1, 2, 3, 4 this gives 0, -1, 1, -2, 2 steps of 15 degrees, so the places
            // closest to the wanted angle are tried first.
            const int aside = i % 2 ? -(i + 1) / 2 : i / 2;  // to its left and right by turns
            const float angle = from + WHOLE_TURN * float(aside) / PLACES;
            const float away = bites_from(beast) + float(row) * 1.5f * to_each_side(beast);  // in the gaps
            const Vec2 there = prey.at + towards(angle) * away;
            if (!map.is_wall(there) && has_room(map, beast, there)) return there;
        }
    // With no place free, it is sent to where it already stands, which GameMap::walk takes as no
    // way to go.
    return beast.at;
}

bool is_its_turn(const GameMap& map, const Monster& beast) {
    constexpr double EACH = 0.7;
    return std::ranges::none_of(map.monsters(), [&](const auto& one) {
        const Monster& other = one.second;
        // Only beasts after the same prey wait for each other, and a beast's own last bite doesn't
        // count.
        return other.prey == beast.prey && other.vid != beast.vid && now() < other.struck_at + EACH;
    });
}

u32 hunted_by_leader(const GameMap& map, const Monster& beast) {
    constexpr float CALL = 15 * METRE;
    for (const auto& [_, leader] : map.monsters())
        if (leader.type->leads == beast.race && !leader.dead() && glm::distance(leader.at, beast.at) < CALL)
            return leader.prey;
    return 0;
}

}  // namespace practice
