// What stands ready for the world, though no map asks for it.
#include "src/Spare/animation_validator.h"
#include "src/Spare/graphics_reference.h"
#include "src/Spare/render_tools.h"
#include "src/Spare/resource_warmup.h"
#include "src/Spare/terrain_enhancer.h"
#include "src/Spare/vegetation_system.h"
#include "tests/kit/world_test.h"

namespace {

class SpareWorldTest : public WorldTest {};

TEST_F(SpareWorldTest, PlantsStandOnFreeGround) {
    VegetationSystem& plants = root.add<VegetationSystem>();
    const auto height = [](float x, float) { return x * SLOPE; };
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
}

TEST_F(SpareWorldTest, PicturesOfTheGroundShowItsSlopes) {
    Image heights(4, 4);
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x) heights.set_color(x, y, {x < 2 ? 0.0f : 1.0f, 0, 0});
    const Image slopes = TerrainEnhancer::generate_normal_map(heights);
    EXPECT_GT(slopes.color(0, 1).b, 0.99f) << "flat ground looks up";
    EXPECT_LT(slopes.color(1, 1).r, 0.1f) << "and a cliff aside";
    const Image shine = TerrainEnhancer::generate_specular_map(heights);
    EXPECT_GT(shine.color(0, 1).r, shine.color(1, 1).r);
}

TEST_F(SpareWorldTest, MissingMotionsAreNamed) {
    put("Assets/Characters/warrior_m/anim_Walk.glb", "");
    put("Assets/Characters/warrior_m/wait.anim.json", "");
    put("Assets/Characters/warrior_m/notes.txt", "");
    AnimationValidator validator;
    const Json warrior = validator.validate_all()["warrior_m"];
    EXPECT_EQ(warrior["found"].to_text(), R"(["wait","walk"])");
    EXPECT_EQ(warrior["missing"].size(), 18u);
    EXPECT_NE(validator.get_summary().find("warrior_m: 2/20 (10%)"), std::string::npos);
    EXPECT_NE(validator.get_summary().find("sura_f: 0/0 (0%)\n  Missing: DIRECTORY NOT FOUND"), std::string::npos);
}

TEST_F(SpareWorldTest, TheCameraSeesAsItWasMeantTo) {
    EXPECT_EQ(GraphicsReference::validate(), std::vector<std::string>());
    world->child<Camera3DController>()->distanza_min += 1;
    EXPECT_EQ(GraphicsReference::validate().size(), 1u);
}

TEST_F(SpareWorldTest, AirChangesLittleByLittle) {
    Environment& around = root.add(environment{});
    const environment day = {.ambient = {1, 1, 1}, .fog = {.on = true, .color = {1, 1, 1}, .density = 0.02f}};
    const environment night = {.ambient = {0, 0, 0.5f}, .fog = {.on = true, .color = {0, 0, 0}, .density = 0.04f}};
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
