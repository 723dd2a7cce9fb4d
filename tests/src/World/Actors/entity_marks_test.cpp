// What hangs above actors, and who is labelled at all.
#include "src/World/Actors/etichetta_nome.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Effects/known_effects.h"
#include "tests/kit/world_test.h"

namespace {

// Puts a wolf, a smith and a player character into a world and reads the signs above them: health
// bars, names, guilds, marks of the target and speech. Tests change an actor or an option, play
// some time, since much is only brought up to date by frames, and then measure labels and sprites.
// Offsets are in pixels of the sign; times pixel_size they are metres.
class EntityMarksTest : public WorldTest {
protected:
    Entity& wolf = put(5, {14, 10}, {.name = "Wolf", .type = EntityType::MONSTER, .vnum = 101, .char_type = 0});
    Entity& smith = put(6, {14, 12}, {.name = "Smith", .type = EntityType::NPC, .vnum = 9002, .char_type = 1});
    Entity& ada = put(7, {14, 14}, {.name = "Ada", .char_type = 6});
};

TEST_F(EntityMarksTest, ABarTellsHealth) {
    const auto* fill = wolf.child<Sprite3D>("HPBarFG");
    wolf.take_damage(70);
    play(FRAME);
    EXPECT_FLOAT_EQ(fill->size.x * fill->sign.pixel_size, 0.96f) << "nobody knows how much it had";
    // Now the 30 of 100 left count: 0.96 * 0.3 = 0.288 m. A sprite is centred on its offset, so it
    // moves left by half of what is missing, (0.96 - 0.288) / 2 = 0.336, and the left end stays
    // where it was.
    wolf.hp_told = true;
    play(FRAME);
    EXPECT_FLOAT_EQ(fill->size.x * fill->sign.pixel_size, 0.288f);
    EXPECT_FLOAT_EQ(fill->sign.offset.x * fill->sign.pixel_size, -0.336f);
    EXPECT_NEAR(fill->color.g, 0.52f, 0.001f);
    // A maximum of zero must give an empty bar, not a division by zero.
    wolf.max_hp = 0;
    play(FRAME);
    EXPECT_EQ(fill->size.x, 0);
    EXPECT_FALSE(smith.child<Sprite3D>("HPBarFG"));
    EXPECT_TRUE(ada.child<Sprite3D>("HPBarFG"));
}

TEST_F(EntityMarksTest, NamesShowAsThePlayerWants) {
    const auto shown = [](const Actor& actor) {
        play(0.12);
        return actor.name_label->visible;
    };
    EXPECT_TRUE(shown(wolf));
    // In a straight line the wolf would be about 122 m away, but names are shown up to 70 m along
    // the ground.
    wolf.put_at({10 + 69.9f, 100, 10});  // only the way on the ground counts
    EXPECT_TRUE(shown(wolf));
    wolf.put_at({10 + 70.1f, 0, 10});
    EXPECT_FALSE(shown(wolf));
    wolf.set_targeted(true);
    play(FRAME);
    EXPECT_TRUE(wolf.name_label->visible);

    // The first choice is whether names always show. Without it only the target, whoever is under
    // the mouse and, while Alt is held, the others have one; even the player's own is hidden.
    RegoleNomi::imposta_opzioni(false, true);
    EXPECT_TRUE(shown(wolf));
    EXPECT_FALSE(shown(smith));
    EXPECT_FALSE(shown(*player));
    RegoleNomi::sguardo().vid_sotto_mouse = smith.entity_id;
    EXPECT_TRUE(shown(smith));
    tree().input.key({.key = Key::alt});
    EXPECT_TRUE(shown(ada));

    // The second choice is about NPCs, and it wins: the smith is still under the mouse and Alt is
    // still down, yet his name goes. Number 30001 is exempt.
    RegoleNomi::imposta_opzioni(true, false);
    EXPECT_FALSE(shown(smith));
    smith.entity_vnum = 30001;
    EXPECT_TRUE(shown(smith));
}

TEST_F(EntityMarksTest, TheChoiceOfNamesIsKept) {
    // The actors stand there already when this is written, so the file has to be read when names
    // are next decided.
    user_data.write("settings.cfg", "[gioco]\nnpc_names=false\n");
    play(0.12);
    EXPECT_FALSE(smith.name_label->visible);
    EXPECT_TRUE(ada.name_label->visible);
}

TEST_F(EntityMarksTest, AGuildStandsAboveTheName) {
    ada.name_label->font.size = 24;
    const auto mark = std::make_shared<MaterialTexture>(Image(16, 12));
    ada.set_guild_mark(nullptr);
    EXPECT_FALSE(ada.name_label->child<EtichettaGilda>());
    ada.set_guild(3, "Lupi");
    const auto& guild = *ada.name_label->child<EtichettaGilda>();
    EXPECT_EQ(guild.etichetta->sign.offset, Vec2(0, 30));
    ada.set_guild_mark(mark);
    // Mark, gap and text are centred together. The mark is 16 * 2 = 32 wide and the gap 4, so the
    // text moves right by half of 36. The mark's middle then lies 4 + 16 = 20 left of where the
    // text begins.
    EXPECT_EQ(guild.etichetta->sign.offset, Vec2(18, 30));
    const float text = guild.etichetta->size().x, mark_pixel = 2;  // one of the mark's takes two of the name's
    EXPECT_NEAR(guild.stemma->sign.offset.x * mark_pixel, 18 - text / 2 - 20, 0.01f);
    // Leaving the guild hides both signs but keeps them, so the reference above stays good.
    ada.set_guild(0, "");
    EXPECT_FALSE(guild.etichetta->visible);
    EXPECT_FALSE(guild.stemma->visible);
}

TEST_F(EntityMarksTest, TheTargetsMarkLiesBelowItsBody) {
    put("Assets/EffettiKalvo/effetti.json", Json({{effects::CHOSEN, "ring"}}).to_text());
    put("Assets/EffettiKalvo/ring.json", R"({"particelle": [{"texture": ["a.png"], "ciclo_loop": 1}]})");
    play(0.1);
    const auto pose_behind = [this](float metres) {
        Skeleton& skeleton = *PCModels::skeleton_of(*wolf.modello_3d);
        const int hips = skeleton.bone("Bip01");
        // Bone positions are in the model's units. The length of a world axis is the metres in one
        // unit, so at 0.01 half a metre would be 50 units.
        const float metre = glm::length(Vec3(skeleton.world_transform()[2]));  // of the model's own units
        skeleton.set_pose(
            hips,
            {.position = skeleton.bones->list[size_t(hips)].rest.position + Vec3(0, 0, metres / metre)}
        );
    };
    // Otherwise the clip would write its own pose over the one set here.
    wolf.clip_player()->updating = false;
    pose_behind(0.5f);
    wolf.set_targeted(true);
    const Ref<EffettoKalvo> mark = wolf.child<EffettoKalvo>();
    ASSERT_TRUE(mark);
    // The mark follows the hips, not the actor's origin, but stays on the ground. When the body
    // moves back it needs several frames to follow.
    EXPECT_NEAR(mark->position.z, -0.5f, 0.02f);
    EXPECT_EQ(mark->position.y, 0);
    pose_behind(0);
    play(FRAME);
    EXPECT_LT(mark->position.z, -0.3f) << "it glides";
    play(1);
    EXPECT_NEAR(mark->position.z, 0, 0.02f);
}

TEST_F(EntityMarksTest, FingersNeedLargerNames) {
    platform.mobile = true;
    // Put only now, because the wolf was made before the platform was mobile.
    Entity& boar = put(8, {12, 10}, {.name = "Boar", .type = EntityType::MONSTER, .vnum = 101, .char_type = 0});
    play(0.1);
    const Label3D& name = *boar.name_label;
    const auto& level = *name.child<Label3D>("LivelloLabel");
    EXPECT_EQ(level.text, "Lv 1");
    // Level and name are centred as a pair: the outer edges lie equally far from the middle, with
    // 14 pixels between the two.
    const float left = level.sign.offset.x - level.size().x / 2, right = name.sign.offset.x + name.size().x / 2;
    EXPECT_NEAR(left, -right, 0.01f);
    EXPECT_NEAR(name.sign.offset.x - name.size().x / 2 - (level.sign.offset.x + level.size().x / 2), 14, 0.01f);
    EXPECT_FALSE(boar.child<Sprite3D>("HPBarBG")->visible);
    boar.set_targeted(true);
    play(FRAME);
    EXPECT_TRUE(boar.child<Sprite3D>("HPBarBG")->visible);

    boar.mostra_bolla_chat("Oink");
    const auto& said = *boar.child<Label3D>("BollaChat");
    EXPECT_EQ(said.font.size, name.font.size);
    EXPECT_EQ(said.sign.pixel_size, name.sign.pixel_size);
    EXPECT_GE(said.sign.offset.y, name.size().y) << "it would lie over the name";
    platform.mobile = false;
}

TEST_F(EntityMarksTest, OnlyTheLatestWordsHang) {
    ada.mostra_bolla_chat("Ciao");
    play(3);
    ada.mostra_bolla_chat("Addio");
    // At 7.9 s the first words' 5 s are long over. If their end took away whatever hangs there,
    // the second would be missing.
    play(4.9);
    ASSERT_TRUE(ada.child<Label3D>("BollaChat"));
    EXPECT_EQ(ada.child<Label3D>("BollaChat")->text, "Addio");
    play(0.2);
    EXPECT_FALSE(ada.child<Label3D>("BollaChat"));

    const auto size_of = [&](const std::string& said) {
        ada.mostra_bolla_chat(said);
        const Label3D& bubble = *ada.children<Label3D>().back();
        return bubble.size() * bubble.sign.pixel_size;
    };
    // A long run of dots mustn't push the rest sideways until it seems to be said by somebody
    // else.
    EXPECT_LT(size_of(std::string(900, '.') + " Odo : I pay you").x, 1.7f) << "they'd hang over others";
    // 900 wide letters have to be cut off, not just wrapped, to stay below five lines.
    EXPECT_LT(size_of(std::string(900, 'W')).y, 5 * size_of("W").y);
}

TEST_F(EntityMarksTest, BossesAreKnownByTheirNumbers) {
    struct Case {
        int vnum;
        bool boss, aggressive;
    };
    // Neighbours differ: 2493 is a boss and 2496 is not, so no plain range of numbers would do.
    for (const auto& [vnum, boss, aggressive] :
         {Case{105, false, false},
          {110, false, true},
          {1095, true, true},
          {2493, true, true},
          {2496, false, true},
          {8001, true, true}}) {
        const Entity& one = put(u32(vnum), {20, 20}, {.type = EntityType::MONSTER, .vnum = vnum});
        EXPECT_EQ(one.is_boss, boss) << vnum;
        EXPECT_EQ(one.is_aggressive, aggressive) << vnum;
    }
}

}  // namespace
