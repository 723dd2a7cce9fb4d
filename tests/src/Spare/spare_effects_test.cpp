// Effects that nothing in the game starts so far.
#include <glm/geometric.hpp>

#include "src/Spare/Effects/fireflies_effect.h"
#include "src/Spare/Effects/heavy_vfx_viewport.h"
#include "src/Spare/Effects/lens_flare_effect.h"
#include "src/Spare/Effects/shining_effect.h"
#include "src/Spare/Effects/weapon_trace_effect.h"
#include "tests/kit/game_test.h"

namespace {

using SpareEffects = GameTest;

TEST_F(SpareEffects, WeaponsLeaveARibbon) {
    auto& trace = root.add<WeaponTraceEffect>();
    const MeshNode& ribbon = *trace.child<MeshNode>();
    // Points given before the trace starts are dropped, so there is no mesh yet.
    trace.add_point({});
    EXPECT_FALSE(ribbon.mesh);
    trace.start_trace();
    // The points lie at x = 0 to 12. The oldest makes room for the thirteenth, so the box starts
    // at 1.
    for (int i = 0; i < 13; ++i) trace.add_point({float(i), 0, 0});
    EXPECT_EQ(ribbon.mesh->box.low.x, 1);  // twelve are kept
    trace.stop_trace();
    // Stopping doesn't remove the ribbon at once: it fades first, and its mesh is gone after 0.3
    // seconds in all.
    frame(0.15);
    EXPECT_NEAR(static_cast<const StandardMaterial&>(*ribbon.material).color.a, 0.3f, 1e-4f);
    frame(0.15);
    EXPECT_FALSE(ribbon.mesh);
}

TEST_F(SpareEffects, SparklesHaveThreeLevels) {
    auto& shining = root.add<ShiningEffect>();
    // Levels are held between 0 and 3, so 5 gives the fullest sparkle, and -1 ends at 0, where the
    // emitter is taken away altogether.
    shining.set_level(5);
    EXPECT_EQ(shining.get_level(), 3);
    EXPECT_EQ(shining.child<ParticleEmitter>()->particles, 40);
    shining.set_level(-1);
    EXPECT_FALSE(shining.child<ParticleEmitter>());
}

TEST_F(SpareEffects, HeavyOnesAreDrawnSmaller) {
    main_view.size = {1920, 1080};
    Camera& eye = root.add(camera{.position = {1, 2, 3}, .field_of_view = 50});
    auto& heavy = root.add<HeavyVFXViewport>();
    heavy.add_heavy_effect(&root.add(node3d{.name = "Explosion"}));
    // The eye moves after the effect was handed over, so the small view has to copy the camera
    // each frame rather than once. The view has half the width and height of the main one, and the
    // effect becomes its child.
    eye.position.x = 5;
    frame();
    const View3D& small = *heavy.child<View3D>();
    EXPECT_EQ(small.settings.size, Vec2(960, 540));
    EXPECT_TRUE(small.child("Explosion"));
    EXPECT_EQ(small.child<Camera>()->position, Vec3(5, 2, 3));
}

TEST_F(SpareEffects, FirefliesFollow) {
    auto& fireflies = root.add<FirefliesEffect>();
    Node3D& player = root.add(node3d{.position = {7, 0, 0}});
    fireflies.set_player(&player);
    // Knowing the player isn't enough: until they are enabled, the fireflies stay where they are.
    pass(1);
    EXPECT_EQ(fireflies.position, Vec3(0));
    fireflies.enable(true);
    // Seven seconds are long enough for the number alive to settle near 50.
    pass(7);
    EXPECT_EQ(fireflies.position, Vec3(7, 0, 0));
    EXPECT_NEAR(fireflies.child<ParticleEmitter>()->alive(), 50, 2);
}

TEST_F(SpareEffects, TheSunDazzles) {
    auto& flare = root.add<LensFlareEffect>();
    Camera& eye = root.add<Camera>();
    const std::vector<Sprite3D*> sprites = flare.children<Sprite3D>();  // the flare, its glow, and the ghosts
    // The length of the direction must not matter. Light going towards +z comes from -z, so the
    // flare stands 200 away on that side.
    flare.set_sun_direction({0, 0, 2});
    flare.set_intensity(5);  // 2 is the most
    frame();
    EXPECT_EQ(sprites[0]->position, Vec3(0, 0, -200));
    EXPECT_NEAR(sprites[0]->color.a, 1, 1e-4f);
    // From -200 a tenth of the way is 10, so the point aimed at lies 100 ahead of the eye.
    EXPECT_NEAR(sprites[2]->position.z, -190, 1e-3f);  // a tenth of the way to the middle of the view
    // Turned by 1.4, about 80 degrees, the eye loses the ghosts but not yet the flare. At 3, about
    // 172 degrees, the sun is behind and the flare goes too.
    eye.rotation = turn_y(1.4f);
    frame();
    EXPECT_TRUE(sprites[0]->visible);
    EXPECT_FALSE(sprites[2]->visible);
    eye.rotation = turn_y(3);
    frame();
    EXPECT_FALSE(sprites[0]->visible);
}

}  // namespace
