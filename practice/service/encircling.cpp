#include "practice/service/encircling.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/core/tree.h"
#include "practice/service/directions.h"

namespace practice {

namespace {

constexpr float LEEWAY = METRE / 2;  // the prey moves, too

float to_each_side(const Monster& beast) { return 0.4f * beast.type->length; }

// From its middle to that of its prey.
float bites_from(const Monster& beast) {
    constexpr float BODY = 0.6f * METRE;
    return BODY + beast.type->length / 2;
}

}  // namespace

bool has_room(const GameMap& map, const Monster& beast, Vec2 at) {
    return std::ranges::none_of(map.monsters(), [&](const auto& one) {
        const Monster& other = one.second;
        const float room = to_each_side(beast) + to_each_side(other);
        return other.vid != beast.vid && !other.dead() && glm::distance(other.at, at) < room;
    });
}

bool can_bite_from(const GameMap& map, const Monster& beast, Vec2 at, Vec2 prey) {
    return std::abs(glm::distance(at, prey) - bites_from(beast)) <= LEEWAY && has_room(map, beast, at);
}

Vec2 place_around(const GameMap& map, const Monster& beast, Vec2 prey) {
    constexpr int ROWS = 3, PLACES = 24;
    const Vec2 way = beast.at - prey;
    const float from = std::atan2(way.y, way.x);
    for (int row = 0; row < ROWS; ++row)
        for (int i = 0; i < PLACES; ++i) {
            const int aside = i % 2 ? -(i + 1) / 2 : i / 2;  // to its left and right by turns
            const float angle = from + glm::radians(360.0f * float(aside) / PLACES);
            const float away = bites_from(beast) + float(row) * 2 * to_each_side(beast);
            const Vec2 there = prey + towards(angle) * away;
            if (!map.is_wall(there) && has_room(map, beast, there)) return there;
        }
    return beast.at;
}

bool is_its_turn(const GameMap& map, const Monster& beast) {
    constexpr double EACH = 0.6;
    return std::ranges::none_of(map.monsters(), [&](const auto& one) {
        const Monster& other = one.second;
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
