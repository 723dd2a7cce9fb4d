/*
 * Launches flying objects and lays marks on the ground, then lets time pass and looks at the nodes
 * that remain. Both managers limit what they keep, each in its own way. Beyond 40 balls a flight
 * gets a node of its own, which goes when it lands, while a mark beyond 128 pushes out an older
 * one.
 */
#include <glm/geometric.hpp>

#include "src/World/Effects/decal_system.h"
#include "src/World/Effects/flying_object_manager.h"
#include "tests/kit/game_test.h"

namespace {

using SmallEffects = GameTest;

TEST_F(SmallEffects, FlyingBallsComeFromAPool) {
    auto& flights = root.add<FlyingObjectManager>();
    // Balls at rest stay in the tree but hidden, so just the visible ones are in flight.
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

TEST_F(SmallEffects, TracesOnTheGroundMakeRoomAndFade) {
    auto& decals = root.add<DecalSystem>();
    EXPECT_FALSE(decals.spawn_decal("puddle", {}));
    EXPECT_TRUE(logged("[DecalSystem] Tipo sconosciuto: puddle"));
    const Ref<Decal> first = decals.spawn_decal("crack", {1, 0, 0}, 2);
    EXPECT_EQ(first->size, Vec3(4, 0.6f, 4));
    EXPECT_EQ(first->position, Vec3(1, 0.15f, 0));
    // 128 prints take all the places, so the crack has to go.
    decals.spawn_footprint_trail(std::vector<Vec3>(128));
    EXPECT_FALSE(first);
    EXPECT_EQ(decals.get_active_count(), 128);

    const Ref<Decal> print = decals.child<Decal>();
    pass(24);
    // From 0.6 after 24 s to 0.3 after 27 s it loses 0.1 a second, which leaves nothing at 30 s.
    EXPECT_NEAR(print->color.a, 0.6f, 0.03f);
    pass(3);
    EXPECT_NEAR(print->color.a, 0.3f, 0.03f);
    pass(4);
    EXPECT_EQ(decals.get_active_count(), 0);
}

}  // namespace
