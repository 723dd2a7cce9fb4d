#include <glm/geometric.hpp>

#include "src/World/Effects/decal_system.h"
#include "src/World/Effects/fireflies_effect.h"
#include "src/World/Effects/flying_object_manager.h"
#include "src/World/Effects/heavy_vfx_viewport.h"
#include "src/World/Effects/lens_flare_effect.h"
#include "src/World/Effects/shining_effect.h"
#include "src/World/Effects/weapon_trace_effect.h"
#include "tests/kit/game_test.h"

namespace {

using SmallEffects = GameTest;

TEST_F(SmallEffects, FlyingBallsComeFromAPool) {
    auto& flights = root.add<FlyingObjectManager>();
    const auto flying = [&] {
        const auto balls = root.descendants<MeshNode>();
        return std::ranges::count_if(balls, [](const MeshNode* ball) { return ball->visible; });
    };
    for (int i = 0; i < 41; ++i) flights.spawn_fly({}, {28, 0, 0}, FlyType::ARROW);
    EXPECT_EQ(flying(), 41);
    pass(0.75);
    EXPECT_EQ(flying(), 41);
    pass(0.5);
    EXPECT_EQ(flying(), 0);
    EXPECT_EQ(root.descendants<MeshNode>().size(), 40);  // the last one was made for this flight alone

    flights.spawn_fly({}, {4, 0, 0}, FlyType::FIREWORK);
    pass(0.25);
    const MeshNode& rocket = *root.descendant<MeshNode>();
    EXPECT_NEAR(rocket.position.x, 2, 1e-4f);
    EXPECT_NEAR(rocket.scale.x, 2.4f * (1 - 0.5f * 0.25f / 0.4f), 1e-4f);
    EXPECT_EQ(FlyingObjectManager::server_type_to_fly_type(25), FlyType::SKILL_EFFECT);
    EXPECT_EQ(FlyingObjectManager::server_type_to_fly_type(16), FlyType::ARROW);
}

TEST_F(SmallEffects, WeaponsLeaveARibbon) {
    auto& trace = root.add<WeaponTraceEffect>();
    const MeshNode& ribbon = *trace.child<MeshNode>();
    trace.add_point({});
    EXPECT_FALSE(ribbon.mesh);
    trace.start_trace();
    for (int i = 0; i < 13; ++i) trace.add_point({float(i), 0, 0});
    EXPECT_EQ(ribbon.mesh->box.low.x, 1);  // twelve are kept
    trace.stop_trace();
    frame(0.15);
    EXPECT_NEAR(static_cast<const StandardMaterial&>(*ribbon.material).color.a, 0.3f, 1e-4f);
    frame(0.15);
    EXPECT_FALSE(ribbon.mesh);
}

TEST_F(SmallEffects, SparklesHaveThreeLevels) {
    auto& shining = root.add<ShiningEffect>();
    shining.set_level(5);
    EXPECT_EQ(shining.get_level(), 3);
    EXPECT_EQ(shining.child<ParticleEmitter>()->particles, 40);
    shining.set_level(-1);
    EXPECT_FALSE(shining.child<ParticleEmitter>());
}

TEST_F(SmallEffects, HeavyOnesAreDrawnSmaller) {
    main_view.size = {1920, 1080};
    Camera& eye = root.add(camera{.position = {1, 2, 3}, .field_of_view = 50});
    auto& heavy = root.add<HeavyVFXViewport>();
    heavy.add_heavy_effect(&root.add(node3d{.name = "Explosion"}));
    eye.position.x = 5;
    frame();
    const View3D& small = *heavy.child<View3D>();
    EXPECT_EQ(small.settings.size, Vec2(960, 540));
    EXPECT_TRUE(small.child("Explosion"));
    EXPECT_EQ(small.child<Camera>()->position, Vec3(5, 2, 3));
}

TEST_F(SmallEffects, TracesOnTheGroundMakeRoomAndFade) {
    auto& decals = root.add<DecalSystem>();
    EXPECT_FALSE(decals.spawn_decal("puddle", {}));
    EXPECT_TRUE(logged("[DecalSystem] Tipo sconosciuto: puddle"));
    const Ref<Decal> first = decals.spawn_decal("crack", {1, 0, 0}, 2);
    EXPECT_EQ(first->size, Vec3(4, 0.6f, 4));
    EXPECT_EQ(first->position, Vec3(1, 0.15f, 0));
    decals.spawn_footprint_trail(std::vector<Vec3>(128));
    EXPECT_FALSE(first);
    EXPECT_EQ(decals.get_active_count(), 128);

    const Ref<Decal> print = decals.child<Decal>();
    pass(24);
    EXPECT_NEAR(print->color.a, 0.6f, 0.03f);
    pass(3);
    EXPECT_NEAR(print->color.a, 0.3f, 0.03f);
    pass(4);
    EXPECT_EQ(decals.get_active_count(), 0);
}

TEST_F(SmallEffects, FirefliesFollow) {
    auto& fireflies = root.add<FirefliesEffect>();
    Node3D& player = root.add(node3d{.position = {7, 0, 0}});
    fireflies.set_player(&player);
    pass(1);
    EXPECT_EQ(fireflies.position, Vec3(0));
    fireflies.enable(true);
    pass(7);
    EXPECT_EQ(fireflies.position, Vec3(7, 0, 0));
    EXPECT_NEAR(fireflies.child<ParticleEmitter>()->alive(), 50, 2);
}

TEST_F(SmallEffects, TheSunDazzles) {
    auto& flare = root.add<LensFlareEffect>();
    Camera& eye = root.add<Camera>();
    const std::vector<Sprite3D*> sprites = flare.children<Sprite3D>();  // the flare, its glow, and the ghosts
    flare.set_sun_direction({0, 0, 2});
    flare.set_intensity(5);  // 2 is the most
    frame();
    EXPECT_EQ(sprites[0]->position, Vec3(0, 0, -200));
    EXPECT_NEAR(sprites[0]->color.a, 1, 1e-4f);
    EXPECT_NEAR(sprites[2]->position.z, -190, 1e-3f);  // a tenth of the way to the middle of the view
    eye.rotation = turn_y(1.4f);
    frame();
    EXPECT_TRUE(sprites[0]->visible);
    EXPECT_FALSE(sprites[2]->visible);
    eye.rotation = turn_y(3);
    frame();
    EXPECT_FALSE(sprites[0]->visible);
}

}  // namespace
