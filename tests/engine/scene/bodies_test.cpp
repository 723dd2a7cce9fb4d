// Characters walk over ground and along walls; rays find what is in their way.
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>
#include <random>

#include "engine/scene/character_body.h"
#include "engine/scene/ray_cast.h"
#include "tests/kit/game_test.h"

namespace {

constexpr float NO_NUMBER = std::numeric_limits<float>::quiet_NaN();

// Heights are stored row by row, columns running along x and rows along z. The function gets
// places measured from the corner of the field, not from the middle of the world.
template <class Height> HeightField field(int points, float cell, Height height) {
    HeightField made = {.columns = points, .rows = points, .cell = cell};
    for (int row = 0; row < points; ++row)
        for (int column = 0; column < points; ++column)
            made.heights.push_back(height(float(column) * cell, float(row) * cell));
    return made;
}

class BodiesTest : public GameTest {
protected:
    // Walks on at 15 frames a second, the worst that is played with.
    void walk(CharacterBody& character, Vec3 velocity, double seconds) {
        constexpr double FRAME = 1 / 15.0;
        // Goes in whole frames, so 0.06 seconds is exactly one frame of 1/15.
        for (double passed = 0; passed < seconds; passed += FRAME) {
            // Set again for each frame, because slide() takes away the part that runs into a wall.
            character.velocity = velocity;
            character.slide(FRAME);
            frame(FRAME);
        }
    }
    StaticBody& wall(Vec3 middle, Vec3 size, float turn = 0) {
        return root.add(static_body{.position = middle, .rotation = turn_y(turn), .shape = SolidBox{size}});
    }

    CharacterBody& hero = root.add(character_body{.name = "Hero", .layers = 2});
};

TEST_F(BodiesTest, NobodyPassesThroughAWallAndWhoWalksAslantSlidesAlong) {
    // The near face is at 5 - 0.01 = 4.99. At 20 a second the hero moves 1.33 per frame, many
    // times the thickness of the wall, so looking only at where a step ends would miss it.
    const StaticBody& thin = wall({5, 1, 0}, {0.02f, 4, 40});
    walk(hero, {20, 0, 0}, 2);
    EXPECT_NEAR(hero.position.x, 4.99f - hero.radius, 0.001f);
    EXPECT_NEAR(hero.velocity.x, 0, 0.01f);
    ASSERT_EQ(hero.contacts().size(), 1u);
    EXPECT_EQ(hero.contacts()[0].body, &thin);
    EXPECT_LT(glm::distance(hero.contacts()[0].normal, {-1, 0, 0}), 0.001f);

    walk(hero, {3, 0, 4}, 1);
    EXPECT_NEAR(hero.position.x, 4.99f - hero.radius, 0.001f);
    // Only the 3 towards the wall is lost; the 4 along it is kept almost whole.
    EXPECT_GT(hero.position.z, 3.9f);
    EXPECT_NEAR(hero.velocity.z, 4, 0.01f);

    walk(hero, {-3, 0, 0}, 1);
    // Contacts are those of the latest slide, so walking away clears them.
    EXPECT_TRUE(hero.contacts().empty());
    EXPECT_LT(hero.position.x, 2);
}

TEST_F(BodiesTest, CornersOfAnyShapeHoldWithoutTrembling) {
    // The second wall crosses the first at a right angle for 0; of the other two turns one makes
    // the corner sharper and one blunter.
    for (const float turn : {0.8f, 0.0f, -0.6f}) {
        StaticBody& first = wall({5, 1, 0}, {1, 4, 20});
        StaticBody& second = wall({5, 1, 0}, {1, 4, 20}, turn + 1.5707964f);
        hero.position = {2, 0, -8};
        walk(hero, {8, 0, 7}, 3);
        // After three seconds of pushing the hero has settled. One more second of the same push
        // may hardly move him, or he trembles in the corner.
        const Vec3 held = hero.position;
        walk(hero, {8, 0, 7}, 1);
        EXPECT_LT(glm::distance(hero.position, held), 0.002f) << turn;
        EXPECT_LT(held.x, 4.5f) << turn;
        walk(hero, {-2, 0, -8}, 1);
        // Being held must not mean being stuck: a free second at this speed covers more than 8.
        EXPECT_GT(glm::distance(hero.position, held), 6) << turn;
        first.free();
        second.free();
    }
}

TEST_F(BodiesTest, FromACrowdedYardNobodyBreaksOutAndNobodyStaysStuck) {
    // A fixed seed, so a failure comes back on the next run.
    std::minstd_rand chance(7);
    const auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(chance); };
    // The ground rises by a quarter of x. Its corner is at -40, so in the middle of the yard it is
    // 40 / 4 = 10 high, which is where the hero starts.
    root.add(static_body{.position = {-40, 0, -40}, .shape = field(81, 1, [](float x, float) { return x / 4; })});
    constexpr float YARD = 33;
    // Twelve walls, 30 degrees apart, close the ring: at a distance of 33 each side needs 2 * 33 *
    // tan(15°), about 17.7, and 18 makes them overlap.
    for (int side = 0; side < 12; ++side) {
        const float angle = float(side) * 0.5235988f;
        wall(Vec3(std::sin(angle), 0, std::cos(angle)) * YARD, {18, 80, 0.02f}, angle);
    }
    std::vector<StaticBody*> things;
    for (int i = 0; i < 150; ++i) {
        const Vec3 place = {between(-30, 30), 10, between(-30, 30)};
        // Keeps the start free. The middle of a box is at most 2.83 from its edges, and a ball is
        // at most 2 in radius, so neither reaches the hero's centre.
        if (glm::length(place - Vec3(0, 10, 0)) < 3) continue;
        if (i % 3) things.push_back(&wall(place, {between(0.1f, 4), 40, between(0.1f, 4)}, between(0, 3)));
        else things.push_back(&root.add(static_body{.position = place, .shape = SolidSphere{between(0.3f, 2)}}));
    }
    hero.position = {0, 10, 0};
    float walked = 0;
    for (int i = 0; i < 300; ++i) {
        const float angle = between(0, 6.2831853f);
        const Vec3 before = hero.position;
        walk(hero, Vec3(std::cos(angle), 0, std::sin(angle)) * 20.0f, 0.3);
        walked += glm::distance(hero.position, before);
        for (const StaticBody* thing : things) {
            // The hero is moved into the thing's own space. The way out is as long as he is deep
            // in the thing, so a small value allows for touching only.
            const Capsule there = {thing->to_shape(hero.position), hero.radius, hero.height};
            ASSERT_LT(glm::length(way_out(thing->shape, there)), 0.02f) << i;
            // Boxes can be as thin as 0.1, so it is also asked outright whether the middle of the
            // feet is inside one, closer than half its size on all axes.
            ASSERT_FALSE(
                std::holds_alternative<SolidBox>(thing->shape) &&
                glm::all(glm::lessThan(glm::abs(there.feet), std::get<SolidBox>(thing->shape).size / 2.0f))
            );
        }
        // The corners of the ring are farther out than its sides: 33 / cos(15°) is about 1.035
        // times 33.
        ASSERT_LT(glm::length(Vec2(hero.position.x, hero.position.z)), YARD * 1.04f) << i;
    }
    // Being stuck would pass the checks above, so the ways are added up; unhindered they would
    // come to about 2000.
    EXPECT_GT(walked, 1000);
}

TEST_F(BodiesTest, FeetFollowTheGroundAtTheSpeedOfTheWalk) {
    const auto hill = [](float x, float z) { return 3 * std::sin(x / 5) + std::cos(z / 4); };
    root.add(static_body{.position = {100, 7, -50}, .shape = field(65, 1, hill)});
    // The field begins at (100, 7, -50), so this place is (10, 10) on the hill.
    hero.position = {110, 7 + hill(10, 10), -40};
    for (int i = 0; i < 30; ++i) {
        const Vec3 before = hero.position;
        walk(hero, {6, 0, 4}, 0.06);
        // One frame of 1/15 at 6 a second is 0.4, uphill as well as down: the slope doesn't slow
        // the walk.
        EXPECT_NEAR(hero.position.x - before.x, 0.4f, 0.001f);
        // The field knows the hill only at points 1 apart, so between them it strays a little from
        // the curve.
        EXPECT_NEAR(hero.position.y, 7 + hill(hero.position.x - 100, hero.position.z + 50), 0.1f);
    }
    // Ground that is walked on doesn't count as a contact.
    EXPECT_TRUE(hero.contacts().empty());
    const Vec3 resting = hero.position;
    walk(hero, {}, 1);
    // Compared exactly: who stands on a slope doesn't creep down.
    EXPECT_EQ(hero.position, resting);
}

TEST_F(BodiesTest, ACliffStopsLikeAWallAndIsWalkedDown) {
    // The last low point is at 19 and the first high one at 20, so the whole height of 10 is
    // climbed within one cell.
    StaticBody& cliff = root.add(static_body{.shape = field(41, 1, [](float x, float) { return x < 20 ? 0 : 10; })});
    hero.position = {15, 0, 10};
    walk(hero, {20, 0, 0}, 1);
    EXPECT_NEAR(hero.position.x, 19, 0.3f);
    ASSERT_FALSE(hero.contacts().empty());
    EXPECT_EQ(hero.contacts()[0].body, &cliff);
    walk(hero, {5, 0, 5}, 1);
    // The half of the speed that goes along the cliff is kept, 5 in a second, and the hero isn't
    // lifted up its face.
    EXPECT_GT(hero.position.z, 14.9f);
    EXPECT_NEAR(hero.position.y, 0, 0.1f);

    hero.position = {25, 10, 10};
    walk(hero, {-5, 0, 0}, 2);
    EXPECT_LT(hero.position.x, 16);
    EXPECT_NEAR(hero.position.y, 0, 0.001f);
}

TEST_F(BodiesTest, WhoFallsLandsAndWhoIsDeepBelowWalksFreely) {
    root.add(static_body{.shape = FlatGround{.height = 3}});
    hero.position = {0, 10, 0};
    walk(hero, {0, -20, 0}, 1);
    // The fall would cover 20 but the ground is 7 below, so it ends exactly on it and the speed is
    // gone.
    EXPECT_EQ(hero.position, Vec3(0, 3, 0));
    EXPECT_EQ(hero.velocity, Vec3(0));
    // Two below the ground: he is neither lifted onto it nor held by it.
    hero.position = {0, 1, 0};
    walk(hero, {5, 0, 0}, 1);
    EXPECT_GT(hero.position.x, 4.9f);
    EXPECT_EQ(hero.position.y, 1);
}

TEST_F(BodiesTest, MasksAndExceptionsLetThroughAndATestMoveChangesNothing) {
    StaticBody& stone = root.add(static_body{.position = {3, 1, 0}, .layers = 4, .shape = SolidSphere{1}});
    hero.mask = 1;
    EXPECT_FALSE(hero.would_touch({3, 0, 0}));
    // Layers are bits: 5 is 4 + 1 and takes in the stone's layer, while 1 alone doesn't.
    hero.mask = 5;
    EXPECT_TRUE(hero.would_touch({3, 0, 0}));
    // The near side of the stone is at 2, so a step of 1 ends short of it.
    EXPECT_FALSE(hero.would_touch({1, 0, 0}));
    EXPECT_EQ(hero.position, Vec3(0));
    hero.exceptions = {stone};
    EXPECT_FALSE(hero.would_touch({3, 0, 0}));
    hero.exceptions = {};
    stone.free();
    // No frame has passed since the stone was freed, yet it is out of the way already.
    EXPECT_FALSE(hero.would_touch({3, 0, 0}));
}

TEST_F(BodiesTest, ARayMeetsTheNearestOfAllShapes) {
    const auto slope = [](float x, float) { return x / 10; };
    // With its corner at -100 the ground is (x + 100) / 10 high: 10 under the hero, 13 under the
    // ball, 15.03 at x = 50.3.
    StaticBody& ground = root.add(static_body{.position = {-100, 0, -100}, .shape = field(201, 1, slope)});
    // Turned by 45 degrees, so an edge faces the ray and is the square root of 2 from the middle,
    // not 1.
    StaticBody& box = wall({0, 11, -20}, {2, 2, 2}, 0.7853982f);
    StaticBody& ball = root.add(static_body{.position = {30, 14, 30}, .layers = 4, .shape = SolidSphere{0.4f}});
    hero.position = {0, 10, -10};

    struct Case {
        Ray ray;
        const Node3D* body;
        Vec3 point;
    };
    const float half = std::sqrt(0.5f);
    const auto expect_hits = [&] {
        // The rays at the hero meet his side 0.3 from the middle and his top 1.8 above the feet.
        // The one that slants down starts 18 above the ground and falls 1 for each 1 it goes while
        // the ground rises 0.1, so they meet after 18 / 1.1 = 16.364. The last one points upwards
        // and meets nothing.
        for (const Case& expected : {
                 Case{{{0, 11, 0}, {0, 0, -1}}, &hero, {0, 11, -9.7f}},
                 Case{{{0, 20, -10}, {0, -1, 0}}, &hero, {0, 11.8f, -10}},
                 Case{{{0, 11, -12}, {0, 0, -1}}, &box, {0, 11, -20 + std::sqrt(2.0f)}},
                 Case{{{30, 50, 30}, {0, -1, 0}}, &ball, {30, 14.4f, 30}},
                 Case{{{50.3f, 50, 20.8f}, {0, -1, 0}}, &ground, {50.3f, 15.03f, 20.8f}},
                 Case{{{-90, 19, 7}, {half, -half, 0}}, &ground, {-73.636f, 2.636f, 7}},
                 Case{{{0, 30, 0}, {half, half, 0}}, nullptr, {}},
             }) {
            const auto hit = cast_ray(expected.ray);
            ASSERT_EQ(hit ? hit->body : nullptr, expected.body);
            if (!hit) continue;
            EXPECT_LT(glm::distance(hit->point, expected.point), 0.01f) << hit->point.x << ' ' << hit->point.y;
        }
    };
    expect_hits();
    frame();  // from now on the static ones stay
    expect_hits();

    const Ray down = {{30, 50, 30}, {0, -1, 0}};
    // The ball is on layer 4, so this mask leaves it out and the ray goes on to the ground below,
    // as it does with the exception.
    EXPECT_EQ(cast_ray(down, {.mask = 1})->body, &ground);
    EXPECT_EQ(cast_ray(down, {.exceptions = {ball}})->body, &ground);
    // The top of the ball is 35.6 below the start, out of reach for a ray of 20.
    EXPECT_FALSE(cast_ray(down, {.length = 20}));
}

TEST_F(BodiesTest, PlacesThatAreNoNumbersDoNoHarm) {
    root.add(static_body{.position = {NO_NUMBER, 0, 0}, .shape = SolidBox{}});
    root.add(static_body{.position = {0, NO_NUMBER, 0}, .shape = FlatGround{}});
    root.add(static_body{.position = {1e30f, 0, 0}});
    // Nine by nine points need 81 heights and there are only 2, which the log must report under
    // the name of the body.
    root.add(static_body{.name = "Torn", .shape = HeightField{.columns = 9, .rows = 9, .heights = {1, 2}}});
    EXPECT_TRUE(logged("Torn"));
    root.add(static_body{.shape = FlatGround{}});
    CharacterBody& lost = root.add(character_body{.position = {0, NO_NUMBER, 0}});
    frame();
    walk(lost, {1, 0, 0}, 0.2);
    walk(hero, {NO_NUMBER, 0, 0}, 0.2);
    // One frame at a speed whose square no longer fits into a float.
    walk(hero, {1e30f, 0, 0}, 0.06);
    EXPECT_TRUE(std::isfinite(hero.position.x));
    EXPECT_EQ(hero.position.y, 0);
    EXPECT_FALSE(cast_ray({{NO_NUMBER, 0, 0}, {0, -1, 0}}));
    EXPECT_FALSE(cast_ray({{0, 9, 0}, {NO_NUMBER, -1, 0}}));
    // An ordinary ray still finds the ground among all the broken bodies.
    EXPECT_TRUE(cast_ray({{0, 9, 5}, {0, -1, 0}}));
}

}  // namespace
