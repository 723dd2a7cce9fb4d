/*
 * Joins several copies of one surface into a single surface, each shifted to a fixed place of its
 * own in a box around the origin.
 */
#include "src/World/Sky/flurry.h"

#include <glm/common.hpp>

Surface flurry(const Surface& one, int count, Vec3 reach) {
    constexpr Vec3 STEP = {0.8191725f, 0.6710436f, 0.5497005f};  // spreads any number of points evenly
    Surface all;
    for (int i = 0; i < count; ++i) {
        // The first copy sits in the middle: fract(0.5) * 2 - 1 is 0. The second has x at
        // fract(1.319) * 2 - 1 = -0.36 of the reach.
        const Vec3 middle = (glm::fract(float(i) * STEP + 0.5f) * 2.0f - 1.0f) * reach;
        const u32 first = u32(all.positions.size());
        for (const Vec3& point : one.positions) all.positions.push_back(point + middle);
        // Indices count from the start of their own copy: with 4 points each, those of the third
        // copy begin at 8.
        for (const u32 index : one.indices) all.indices.push_back(first + index);
        all.normals.insert(all.normals.end(), one.normals.begin(), one.normals.end());
        all.uv.insert(all.uv.end(), one.uv.begin(), one.uv.end());
    }
    return all;
}
