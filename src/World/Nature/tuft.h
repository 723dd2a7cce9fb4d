// Which tuft grows at a place. erba_kalvo.glsl draws it, and is told by the instance:
//
//     instances.push_back({.place = there, .color = tuft.look(), .custom = {float(tuft.picture), ...}});
//
// Assets/Terrain/_erba/erba.png has a row for each kind of land, the first one for meadows and the second for heaths.
// In each lie eight tufts, seen from the side: five plain ones, then three in bloom. A meadow's flowers and all
// heather, which is everything in its row but the fifth and sixth picture, are bushes that turn to the eye.
#pragma once

#include "engine/core/geometry.h"

struct Tuft {
    int picture = 0;  // counted from the left
    float own = 0;    // from 0 to 1, another for each
    float tall = 0;   // likewise; a meadow's are the taller the deeper they stand in high grass
    float drift = 0;  // 1: in the middle of many flowers

    bool blooms() const { return picture >= PLAIN_ONES; }
    Vec4 look() const { return {own, tall, drift, 1}; }  // an instance's color, whose last part is how solid it is

    static constexpr int PLAIN_ONES = 5, IN_BLOOM = 3;
};

// Places are metres from the map's corner, and `own` is drawn by chance.
Tuft wild_tuft(Vec2 at, float own);

// A meadow's flowers keep together in few large drifts, among higher grass. These thin out to all sides, and where it
// is steep: `upright` is 1 on flat ground.
float drift_of_flowers(Vec2 at, float upright);
Tuft meadow_tuft(Vec2 at, float own, float drift, bool may_bloom = true);
bool is_open_lawn(const Tuft& of_meadow);  // it is too short there to be seen
