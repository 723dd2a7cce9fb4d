// What the visitors of a market wear and what works on them: who dances there, who looks on, who trades, and who is
// only passing through.
#pragma once

#include "practice/service/actors.h"
#include "practice/service/gathering.h"

namespace practice {

// Each of them has one of the places.
void dress(
    std::vector<Passerby>& visitors, const std::vector<StandingPlace>& places, const GameMap& map, Vec2 opened_from
);

}  // namespace practice
