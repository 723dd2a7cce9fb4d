// Where the people of a crowd stand: in small groups that face each other, before stalls, or alone, with lanes between.
// They gather to the north of whoever calls them, who sees them all from there.
//
//     const std::vector<StandingPlace> places = gather(map, things, player.at, {.people = 60, .riders = 4});
#pragma once

#include "practice/service/footprints.h"

namespace practice {

constexpr float FARTHEST_VISITOR = 75 * METRE;  // from the middle: where as many come that there is no room before

struct StandingPlace {
    enum Use { IN_GROUP, ALONE, FOR_RIDER };  // whoever stands alone has room for a blow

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
