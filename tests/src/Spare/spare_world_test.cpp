// What stands ready for the world, though no map asks for it.
#include "src/Spare/render_tools.h"
#include "src/Spare/resource_warmup.h"
#include "src/Spare/vegetation_system.h"
#include "tests/kit/world_test.h"

namespace {

// Tries three helpers in a small world: one plants vegetation over an area, one blends two
// environments, and one reads resources early and keeps them. Each is added to the tree or called
// directly, and its result is read from the nodes or from the log.
class SpareWorldTest : public WorldTest {};

TEST_F(SpareWorldTest, PlantsStandOnFreeGround) {
    VegetationSystem& plants = root.add<VegetationSystem>();
    const auto height = [](float x, float) { return x * SLOPE; };
    // The last function tells which ground is taken. Here that is all below x = 100, so no plant
    // may stand there.
    plants.generate_for_area({100, 0, 100}, 200, height, [](float x, float) { return x < 100; });
    const std::vector<InstancedMesh*> kinds = plants.children<InstancedMesh>();
    ASSERT_EQ(kinds.size(), 2u);
    for (const InstancedMesh* kind : kinds) {
        EXPECT_FALSE(kind->instances.empty());
        for (const auto& plant : kind->instances) {
            const Vec3 root_at = plant.place[3];
            EXPECT_GE(root_at.x, 100);
            EXPECT_NEAR(root_at.y, root_at.x * SLOPE, 0.21);
        }
    }
    EXPECT_LE(kinds[0]->instances.size(), 800u);
    plants.clear();
    EXPECT_TRUE(kinds[0]->instances.empty());

    const auto all = [&kinds] { return kinds[0]->instances.size() + kinds[1]->instances.size(); };
    plants.generate_for_area({}, 100);
    EXPECT_EQ(all(), 210u);
    // x > -60 holds for each place tried around the origin. A count of 0 also shows that a new
    // call drops the 210 plants of the one before.
    plants.generate_for_area({}, 100, {}, [](float x, float) { return x > -60; });
    EXPECT_EQ(all(), 0u);
}

TEST_F(SpareWorldTest, AirChangesLittleByLittle) {
    Environment& around = root.add(environment{});
    const environment day = {.ambient = {1, 1, 1}, .fog = {.on = true, .color = {1, 1, 1}, .density = 0.02f}};
    const environment night = {.ambient = {0, 0, 0.5f}, .fog = {.on = true, .color = {0, 0, 0}, .density = 0.04f}};
    // The blend is not handed the Environment but reaches the one in the tree. Halfway, density
    // 0.02 and 0.04 give 0.03, and blue 1 and 0.5 give 0.75.
    blend_environment(day, night, 0.5f);
    EXPECT_EQ(around.fog.color, Color(0.5f, 0.5f, 0.5f));
    EXPECT_FLOAT_EQ(around.fog.density, 0.03f);
    EXPECT_EQ(around.ambient, Color(0.5f, 0.5f, 0.75f));
}

TEST_F(SpareWorldTest, WhatIsReadEarlyIsKept) {
    ResourceWarmup& warm = root.add<ResourceWarmup>();
    play(0.5);
    EXPECT_TRUE(logged("[ResourceWarmup] Caricate"));
    EXPECT_GT(warm.get_cache_size(), 0u);
    warm.clear_cache();
    EXPECT_EQ(warm.get_cache_size(), 0u);
}

}  // namespace
