// The ground that houses, stalls, carts and trees take up around a place, seen from above.
//
//     const Footprints things(map, middle, 20 * METRE);
//     if (!things.cover(place, METRE / 2)) ...  // somebody can stand there
#pragma once

#include "practice/service/game_map.h"

namespace practice {

class Footprints {
public:
    struct Thing {
        Vec2 at = {};
        Vec2 low = {}, high = {};  // its corners, before it is turned
        float turn = 0;            // radians
        bool sells = false;        // a stall: people stand before it
        bool passage = false;      // open at both its ends, as a bridge is
        Vec2 placed(Vec2 own) const;
    };

    Footprints(const GameMap& map, Vec2 middle, float radius);  // none without the world's content
    bool cover(Vec2 at, float room) const;
    bool enclose(Vec2 at) const;  // who stands there would never get out
    const std::vector<Thing>& things() const { return _things; }

private:
    static bool covers(const Thing& thing, Vec2 at, float room);
    std::vector<Thing> _things;
};

}  // namespace practice
