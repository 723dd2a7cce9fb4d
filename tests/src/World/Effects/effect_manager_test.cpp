/*
 * Checks that effects are found by their original paths, placed in the world or on an actor's
 * bone, and taken away in time. The fixture gives the manager its world and a wolf; the tests then
 * spawn effects and hold them through Ref, which turns empty when the node is gone. That is how
 * they tell what a clean-up or an ending effect has freed.
 */
#include "src/World/Effects/effect_manager.h"

#include "src/Services/metre.h"
#include "src/World/Effects/volo_kalvo.h"
#include "tests/kit/world_test.h"

namespace {

class EffectManagerTest : public WorldTest {
protected:
    EffectManagerTest() {
        put("Assets/EffettiKalvo/effetti.json", R"({"d:/fx/glow.mse": "glow", "d:/fx/glow.dds": "glow",
            "d:/orvu work/effect/hit/blow_1/blow_1_low.mse": "glow"})");
        put("Assets/EffettiKalvo/glow.json", R"({"particelle": [{"texture": ["a.png"], "ciclo": 100}]})");
        effects.set_mondo(world);
        wolf = &put(5, {14, 10}, {.type = EntityType::MONSTER, .vnum = 101});
        play(0.1);
    }

    // Members are built before the constructor's body runs, so this is ready for set_mondo there.
    EffectManager& effects = root.add<EffectManager>();
    Ref<Entity> wolf;
};

TEST_F(EffectManagerTest, WhatTheContentLacksIsToldOnce) {
    // Case, backslashes and the leading d:/ make no difference to the look-up. The .dds path is
    // refused although it is listed.
    EXPECT_TRUE(EffectManager::e_originale("FX\\Glow.MSE"));
    EXPECT_FALSE(EffectManager::e_originale("d:/fx/glow.dds"));
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(effects.effetto_speciale(wolf, {"d:/fx/lost.mse"}));
    const std::string line = "[EffectManager] effetto non del client ignorato: d:/fx/lost.mse";
    EXPECT_EQ(std::ranges::count(log, line), 1);
    EXPECT_FALSE(effects.effetto_speciale(nullptr, {"d:/fx/glow.mse"}));
}

TEST_F(EffectManagerTest, EffectsHangOnBonesOrStayBehind) {
    const Ref<EffettoKalvo> on_bone = effects.effetto_speciale(wolf, {"d:/fx/glow.mse", "Bip01 Spine"});
    const Ref<EffettoKalvo> behind = effects.effetto_speciale(wolf, {"d:/fx/glow.mse", "", false});
    const Vec3 earlier = behind->world_position();
    wolf->put_at({30, 0, 10});
    EXPECT_NEAR(on_bone->world_position().x, 30, 1);
    EXPECT_EQ(behind->world_position(), earlier);

    const Ref<Node> holder = on_bone->parent();
    on_bone->finish();
    play(0.1);
    EXPECT_FALSE(holder);  // it was made for this one
}

TEST_F(EffectManagerTest, SparksFlyToWhoeverStruck) {
    const EffettoKalvo* spark = effects.spawn_hit_effect({14, 1, 10}, Vec3(13, 1, 10));
    // The z axis points from the spark at x 14 to the striker at x 13, so its x is negative.
    EXPECT_NEAR(spark->transform()[2].x, -CENTIMETRE, 1e-5f);
}

TEST_F(EffectManagerTest, LeavingTakesTheFreeOnesAlong) {
    put("Assets/EffettiKalvo/volo/voli.json", R"({"7": "arrow"})");
    put("Assets/EffettiKalvo/volo/arrow.json", R"({"velocita": 100})");
    const Ref<EffettoKalvo> free = effects.spawn_effetto("fx/glow.mse", {1, 2, 3});
    const Ref<EffettoKalvo> on_wolf = effects.spawn_effetto_su_entita("fx/glow.mse", wolf, 1.5f);
    const Ref<VoloKalvo> arrow = world->add(VoloKalvo::crea(7, player, wolf));
    // Only the effect spawned free in the world goes. The one on the wolf stays with him, and the
    // arrow was added by the test, not through the manager.
    effects.pulisci_tutti();
    EXPECT_FALSE(free);
    EXPECT_TRUE(on_wolf);
    EXPECT_TRUE(arrow);
}

}  // namespace
