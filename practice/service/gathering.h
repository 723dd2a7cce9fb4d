// Where the people of a crowd stand: in small groups that face each other, before stalls, or alone, with lanes between;
// and in their middle some dance. They gather to the north of whoever calls them, who sees them all from there.
//
//     const std::vector<StandingPlace> places = gather(map, things, player.at, {.people = 60, .riders = 4});
#pragma once

#include "practice/service/footprints.h"

namespace practice {

constexpr float FARTHEST_VISITOR = 75 * METRE;  // from the middle: where as many come that there is no room before

// The dance, where there is one: no way leads through it.
constexpr Vec2 DANCE = Vec2(0, -4.2f) * METRE;  // its middle, from who calls them
constexpr float DANCE_FLOOR = 3.7f * METRE;     // its radius
constexpr float PARTNERS = 0.94f * METRE;       // between two who dance: their clips lead them around each other

struct StandingPlace {
    // Whoever stands alone has room for a blow. Partners have places one after the other.
    enum Use { IN_GROUP, ALONE, FOR_RIDER, FOR_DANCER, FOR_ONLOOKER, FOR_MUSICIAN };

    Vec2 at = {};
    Vec2 faces = {};
    Use use = IN_GROUP;
    u32 taken_by = 0;  // 0: it is free
};

struct Visitors {
    int people = 0;  // on foot
    int riders = 0;
};

// As many as that, if the map has room for them, and some more on foot for those who come over.
std::vector<StandingPlace> gather(const GameMap& map, const Footprints& things, Vec2 opened_from, Visitors all);

}  // namespace practice
