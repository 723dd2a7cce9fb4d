/*
 * Checks that a way found over partly blocked ground keeps out of the blocked places, and that a
 * search which cannot arrive falls back to the straight line from start to end.
 */
#include "src/World/Ground/pathfinder.h"

#include <gtest/gtest.h>

namespace {

using Pathfinder::find_path;
using Way = std::vector<Vec3>;

TEST(Pathfinder, GoesAroundWhatIsBlocked) {
    const Vec3 start = {10.5f, 3, 10.5f}, end = {14.2f, 9, 10.9f};
    EXPECT_EQ(find_path(start, end).back(), Vec3(14.5f, 3, 10.5f));  // in the same cell, at the height of the start
    EXPECT_EQ(find_path(start, {10.9f, 0, 10.1f}), Way{start});

    const auto wall = [](float x, float z) { return int(x) == 12 && z < 13; };
    const Way around = find_path(start, end, wall);
    EXPECT_EQ(around.front(), start);
    EXPECT_EQ(around.back(), Vec3(14.5f, 3, 10.5f));
    for (const Vec3& place : around) EXPECT_FALSE(wall(place.x, place.z));

    // Only the cells on the diagonal are open, so a step must be able to pass between two blocked
    // corners.
    const auto corners = [](float x, float z) { return int(x) != int(z); };
    EXPECT_EQ(find_path({1, 0, 1}, {3, 0, 3}, corners), Way({{1, 0, 1}, {2, 0, 2}, {3, 0, 3}}));
}

TEST(Pathfinder, GivesUpWhereThereIsNoWay) {
    const Vec3 start = {10, 0, 10}, end = {20, 0, 10};
    int asked = 0;
    // A closed square around the end. The count shows that a hopeless search stops, after at most
    // eight questions for each place it may search.
    const auto ring = [&](float x, float z) { return ++asked, std::max(std::abs(x - 20), std::abs(z - 10)) == 2; };
    EXPECT_EQ(find_path(start, end, ring), Way({start, end}));
    EXPECT_LE(asked, 8 * Pathfinder::MAX_SEARCH);
    EXPECT_EQ(find_path(start, end, [](float, float) { return true; }), Way({start, end}));
}

}  // namespace
