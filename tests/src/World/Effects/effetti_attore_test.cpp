// What one sees on others, and on oneself.
#include "src/World/Effects/effetti_attore.h"

#include <filesystem>

#include "engine/data/image_files.h"
#include "engine/files/settings.h"
#include "src/World/Actors/emoticon.h"
#include "src/World/Actors/motion_eventi.h"
#include "src/World/Actors/numero_danno.h"
#include "src/World/Effects/lasting_effects.h"
#include "tests/kit/world_test.h"

namespace {

// The 1 has to be 64 bits wide before the shift, since affects go beyond 31, such as the 40 used
// below.
constexpr u64 bit(int affect) { return u64(1) << affect; }

// The effects react to looks_changed and to passing frames, so a test changes the actor, emits the
// signal or plays a moment, and then compares the names that seen_on lists.
class ActorEffectsTest : public WorldTest {
protected:
    static constexpr int STONE = 8001, PONY = 20030;

    ActorEffectsTest() {
        root.notes = {};  // the world has looked for these files already
        put("Assets/EffettiKalvo/glow.png", as_text(encode_png(Image(2, 2))));
        const std::string group = R"("texture": ["glow.png"], "max": 1, "ciclo": 0.5)";
        // This one loops until it is taken away, while passes ends by itself. The original paths
        // in the index all lead to one of these two, so the path and not the file tells effects
        // apart.
        put("Assets/EffettiKalvo/lasts.json", R"({"particelle": [{"ciclo_loop": 1, )" + group + "}]}");
        put("Assets/EffettiKalvo/passes.json", R"({"particelle": [{)" + group + "}]}");
        Json index = Json::object();
        for (const char* file :
             {"d:/orvu work/pc/assassin/effect/gyeonggong_loop.mse",
              "d:/orvu work/pc/shaman/effect/10kwaesok_loop.mse",
              "d:/orvu work/pc/shaman/effect/3hosin_loop.mse",
              "d:/orvu work/pc/warrior/effect/geom_sword_loop.mse",
              "d:/orvu work/pc/warrior/effect/geom_spear_loop.mse",
              "d:/orvu work/effect/etc/empire/empire_a.mse",
              "d:/orvu work/effect/etc/empire/empire_b.mse",
              "d:/pony.mse",
              "d:/smoke0.mse",
              "d:/smoke1.mse",
              "d:/smoke2.mse"})
            index.set(file, "lasts");
        for (const char* file : {"d:/orvu work/effect/etc/dust/dust.mse", "d:/orvu work/effect/etc/emoticon/happy.mse"})
            index.set(file, "passes");
        for (const char* file : {"damage", "damage_1", "target", "miss", "target_miss"})
            index.set(fill_text("d:/orvu work/effect/affect/damagevalue/%s.mse", file), "passes");
        put("Assets/EffettiKalvo/effetti.json", index.to_text());
        // Race 8001 has smoke in three stages, 20030 has an effect attached and 101 has none. Race
        // 6230 isn't listed, though it gets the same model as 8001 below.
        put("Assets/Data/effetti_attore.json", R"({"razze": {
            "101": {"agganciati": []}, "20030": {"agganciati": [{"mse": "d:/pony.mse", "osso": ""}]},
            "8001": {"fumo": {"0": "d:/smoke0.mse", "1": "d:/smoke1.mse", "2": "d:/smoke2.mse"}, "osso_fumo": ""}},
            "item": {"3000": ["ITEM_WEAPON", "WEAPON_TWO_HANDED", 0, -1]}})");
        for (const char* model : {"stone", "pony"})
            put(fill_text("Assets/Models/Monsters/%s.glb", model), as_text(figure_file()));
        put("Assets/Models/modelli_client.json", R"({"101": {"glb": "Assets/Models/Monsters/wolf.glb"},
            "6230": {"glb": "Assets/Models/Monsters/stone.glb"}, "8001": {"glb": "Assets/Models/Monsters/stone.glb"}})"
        );
    }

    Entity& other(Vec2 place = {14, 10}) {
        return WorldTest::put(7, place, {.type = EntityType::PLAYER, .char_type = 6});
    }
    // The signal makes the effects follow at once, so no frame has to pass before seen_on.
    static void affect(Actor& actor, u64 bits) {
        actor.affects = bits;
        actor.looks_changed.emit();
    }
    // "dust (hidden), empire_b"
    static std::string seen_on(const Node& node) {
        // Effects that fade out count as gone. The rest are named by the path they were asked for,
        // and sorted so that their order in the tree doesn't matter.
        std::vector<std::string> files;
        for (const EffettoKalvo* effect : node.descendants<EffettoKalvo>()) {
            if (effect->fades_out()) continue;
            const std::string name = std::filesystem::path(effect->percorso).stem();
            files.push_back(name + (effect->visible ? "" : " (hidden)"));
        }
        std::ranges::sort(files);
        std::string all;
        for (const std::string& file : files) all += (all.empty() ? "" : ", ") + file;
        return all;
    }
};

TEST_F(ActorEffectsTest, WhatWorksOnSomebodyShowsUntilItEnds) {
    Entity& mage = other();
    affect(mage, bit(22) | bit(AFFECT_GEOMGYEONG));
    EXPECT_EQ(seen_on(mage), "3hosin_loop, geom_sword_loop");
    // Held to see that the same node lives on. Bit 40 changes the affects but brings no effect of
    // its own here.
    const Ref<EffettoKalvo> first = mage.descendant<EffettoKalvo>();
    affect(mage, bit(22) | bit(AFFECT_GEOMGYEONG) | bit(40));
    EXPECT_TRUE(first) << "news don't begin it again";
    mage.equip_body_vnum(0);
    affect(mage, bit(22));
    EXPECT_EQ(seen_on(mage), "3hosin_loop");
    affect(mage, 0);
    EXPECT_EQ(seen_on(mage), "");
}

TEST_F(ActorEffectsTest, TheAuraFitsTheSwordThatHeHolds) {
    Entity& warrior = other();
    affect(warrior, bit(AFFECT_GEOMGYEONG));
    EXPECT_EQ(seen_on(warrior), "geom_sword_loop");
    // Item 3000 is listed as WEAPON_TWO_HANDED, which turns the sword aura into the spear one.
    warrior.equip_weapon(3000);
    warrior.looks_changed.emit();
    EXPECT_EQ(seen_on(warrior), "geom_spear_loop");
}

TEST_F(ActorEffectsTest, SomeShowOnlyOnWhoWalks) {
    Entity& runner = other();
    affect(runner, bit(AFFECT_GYEONGGONG) | bit(AFFECT_KWAESOK));
    play(0.1);
    EXPECT_EQ(seen_on(runner), "");
    runner.move_to(18, 10);
    play(0.2);
    // Both affects are set and both files are there, yet only one effect shows.
    EXPECT_EQ(seen_on(runner), "gyeonggong_loop");
    runner.stop_moving();
    play(0.2);
    EXPECT_EQ(seen_on(runner), "");
}

TEST_F(ActorEffectsTest, WhoHidesShowsNothingToOthers) {
    Entity& thief = other();
    affect(thief, bit(22) | bit(AFFECT_INVISIBILITY));
    // AFFECT_INVISIBILITY leaves no effects on others, AFFECT_EUNHYEONG keeps them but hides them,
    // and the player still sees his own under it.
    EXPECT_EQ(seen_on(thief), "");
    affect(thief, bit(22) | bit(AFFECT_EUNHYEONG));
    EXPECT_EQ(seen_on(thief), "3hosin_loop (hidden)");
    affect(thief, bit(22));
    EXPECT_EQ(seen_on(thief), "3hosin_loop");
    affect(*player, bit(22) | bit(AFFECT_EUNHYEONG));
    EXPECT_EQ(seen_on(*player), "3hosin_loop");
}

TEST_F(ActorEffectsTest, StonesSmokeTheMoreTheLessIsLeft) {
    Entity& stone = WorldTest::put(8, {14, 10}, {.type = EntityType::MONSTER, .vnum = STONE, .char_type = 2});
    play(0.1);  // models may come a frame later
    EXPECT_EQ(seen_on(stone), "smoke0");
    // On a stone with smoke the bits choose the stage: none gives smoke0, 2 and 5 together give
    // smoke2.
    affect(stone, bit(2) | bit(5));
    EXPECT_EQ(seen_on(stone), "smoke2");
    stone.die();
    affect(stone, 0);
    EXPECT_EQ(seen_on(stone), "");
    // It has the char_type and the model of the stone but no smoke listed for its race, so bit 22
    // brings the usual effect.
    Entity& no_stone = WorldTest::put(9, {14, 10}, {.type = EntityType::MONSTER, .vnum = 6230, .char_type = 2});
    play(0.1);
    affect(no_stone, bit(22));
    EXPECT_EQ(seen_on(no_stone), "3hosin_loop");
}

TEST_F(ActorEffectsTest, OneSeesWhoBelongsToAnotherEmpire) {
    Entity& stranger = other();
    // The player's affects are set without a signal, so they have to come first: the signal that
    // affect emits for the stranger then finds both sides in place.
    const auto mark = [&](int empire, u64 on_player = 0, u64 on_stranger = 0) {
        player->affects = on_player;
        stranger.stato_pc.empire = empire;
        affect(stranger, on_stranger);
        return seen_on(stranger);
    };
    EXPECT_EQ(mark(2), "") << "the player's own isn't known yet";
    player->stato_pc.empire = 1;
    EXPECT_EQ(mark(2), "empire_B");
    EXPECT_EQ(mark(1), "");
    // The letter comes from the stranger's empire, 1 for A and 2 for B. AFFECT_ORVU on the player
    // alone marks even his own empire; on both of them it clears the mark.
    EXPECT_EQ(mark(1, bit(AFFECT_ORVU)), "empire_A");
    EXPECT_EQ(mark(2, bit(AFFECT_ORVU), bit(AFFECT_ORVU)), "");
}

TEST_F(ActorEffectsTest, ANewModelShowsTheSame) {
    Entity& mage = other();
    affect(mage, bit(22));
    // The effects hang under the model and go with it. No signal is emitted for the new one, so a
    // passing frame has to notice it.
    mage.modello_3d->free();
    EXPECT_EQ(seen_on(mage), "");
    Node3D& another = mage.add<Node3D>();
    mage.modello_3d = another;
    play(0.1);
    EXPECT_EQ(seen_on(another), "3hosin_loop");
}

TEST_F(ActorEffectsTest, MountsBringTheirOwnEffectsAndSounds) {
    Entity& rider = other();
    rider.equip_mount(PONY);
    play(0.1);
    EXPECT_EQ(seen_on(*rider._mount_node), "pony");
    EXPECT_TRUE(rider.child<MotionEventi>("EventiCavalcatura"));
    rider.equip_mount(0);
    play(0.1);
    EXPECT_EQ(seen_on(rider), "");
    EXPECT_FALSE(rider.child<MotionEventi>("EventiCavalcatura"));
}

TEST_F(ActorEffectsTest, DustFollowsWhoIsNear) {
    const auto raised = [](Entity& walker) {
        walker.move_to(walker.position.x, walker.position.z + 8);
        int puffs = 0;
        // A puff lasts only a moment, so it is looked for while he walks and not once at the end.
        const auto count = [&] { puffs += seen_on(walker) == "dust"; };
        play(1.5, count);
        return puffs > 0;
    };
    EXPECT_TRUE(raised(other({25, 10})));
    EXPECT_FALSE(raised(WorldTest::put(5, {25, 10}, {.type = EntityType::MONSTER, .vnum = 101})));
}

TEST_F(ActorEffectsTest, NumbersRiseWhereThePlayerFights) {
    Entity& wolf = WorldTest::put(5, {14, 10}, {.type = EntityType::MONSTER, .vnum = 101});
    std::vector<std::pair<std::string, std::string>> digits;
    const auto hit = [&](Actor& actor, int damage, int flags, StruckActor who) {
        // Digits left from the blow before would be counted along with the new ones.
        for (EffettoKalvo* earlier : world->children<EffettoKalvo>()) earlier->free();
        numero_danno(actor, damage, u8(flags), who);
        play(0.05);
        return seen_on(*world);
    };
    EXPECT_EQ(hit(wolf, 305, DAMAGE_CRITICAL, {.is_target = true}), "target, target, target");
    const std::vector<EffettoKalvo*> number = world->children<EffettoKalvo>();
    // Neighbouring digits stand 0.3 apart, so the first and third of 305 are 0.6 from each other.
    EXPECT_NEAR(glm::distance(number[0]->position, number[2]->position), 0.6f, 0.001f);
    // The largest int has ten digits, and each is an effect of its own.
    EXPECT_EQ(
        hit(wolf, 2147483647, 0, {.is_target = true}),
        "target, target, target, target, target, target, target, target, target, target"
    );
    EXPECT_EQ(hit(wolf, 305, 0, {}), "");
    EXPECT_EQ(hit(wolf, 0, 0, {.is_target = true}), "");
    EXPECT_EQ(hit(wolf, 0, DAMAGE_DODGE, {}), "target_miss");
    EXPECT_EQ(hit(*player, 7, 0, {.is_player = true}), "damage");
    // The same blow again takes damage_1 where the first took damage.
    EXPECT_EQ(hit(*player, 7, 0, {.is_player = true}), "damage_1");
    EXPECT_EQ(hit(*player, 7, DAMAGE_BLOCK, {.is_player = true}), "miss");
}

TEST_F(ActorEffectsTest, FacesStandForWords) {
    Entity& speaker = other();
    // A face counts only when it is all that follows the speaker's name. Words behind it, no name
    // or no text give false.
    EXPECT_FALSE(emoticon_da_chat(speaker, "Ada : :happy: hi"));
    EXPECT_FALSE(emoticon_da_chat(speaker, ":happy:"));
    EXPECT_FALSE(emoticon_da_chat(speaker, "Ada :"));
    EXPECT_EQ(seen_on(speaker), "");
    EXPECT_TRUE(emoticon_da_chat(speaker, "Ada : :happy:"));
    EXPECT_TRUE(emoticon_da_chat(speaker, "Ada : :happy:")) << "no words, though too soon to show it again";
    EXPECT_EQ(seen_on(speaker), "happy");
}

}  // namespace
