/*
 * Builds heights from three sizes of peaks laid on each other, each a field with one pyramid per
 * cell. Chance fixes a pyramid's place and shape from its cell and the seed, and the highest one
 * at a point counts, which makes the sharp edges.
 */
#include "practice/maker/peaks.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/core/turn.h"
#include "practice/maker/noise.h"

namespace practice {

namespace {

// A pyramid's height, which has five uneven sides.
float pyramid(Vec2 from_top, glm::ivec2 cell, u32 seed) {
    constexpr int SIDES = 5;
    const float turn = chance(cell, seed + 2);
    float down = 0;
    for (int side = 0; side < SIDES; ++side) {
        const float uneven = chance(cell, seed + 3 + u32(side));
        // Each side strays by at most 0.6 of a fifth, so neighbours lie some 29 to 115 degrees
        // apart and the pyramid is closed all round.
        const float angle = (turn + (float(side) + 0.6f * uneven) / SIDES) * WHOLE_TURN;
        const float steep = 0.8f + 0.7f * chance(cell, seed + 10 + u32(side));
        down = std::max(down, steep * glm::dot(from_top, Vec2(std::cos(angle), std::sin(angle))));
    }
    return 0.6f + 0.4f * chance(cell, seed + 20) - down;
}

float peaks(Vec2 at, u32 seed) {
    constexpr int REACH = 2;          // cells, over which a peak may be seen among its neighbours
    constexpr float GENTLEST = 0.4f;  // any way down
    const glm::ivec2 own = glm::floor(at);
    float highest = 0;
    for (int y = -REACH; y <= REACH; ++y)
        for (int x = -REACH; x <= REACH; ++x) {
            const glm::ivec2 cell = own + glm::ivec2(x, y);
            const Vec2 top = Vec2(cell) + Vec2(chance(cell, seed), chance(cell, seed + 1));
            // No top is higher than 1, so one too far away can't win and is skipped: once 0.5 is
            // reached, tops beyond 1.25 don't count.
            if (1 - GENTLEST * glm::distance(at, top) > highest)
                highest = std::max(highest, pyramid(at - top, cell, seed));
        }
    return highest;
}

}  // namespace

float range_of_peaks(Vec2 at, u32 seed) {
    constexpr u32 SIZES = 3;
    float height = 0, strength = 1;
    // Each size is 0.45 as wide and 0.52 as high as the one before. Seeds lie 30 apart because a
    // pyramid uses those up to 20 above its own.
    for (u32 size = 0; size < SIZES; ++size, at /= 0.45f, strength *= 0.52f)
        height += strength * peaks(at, seed + 30 * size);
    return height;
}

}  // namespace practice
