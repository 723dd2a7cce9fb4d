/*
 * Checks which clip the player shows and when his blows and skills begin and end. Weapon, mount,
 * dress and fishing settle the stance, the stance picks the clip, and the length of that clip or a
 * row of data times what follows. The tests give him clips of known length and compare after
 * playing for a while, so a change of the timing shows up as a wrong clip. The last ones cover
 * riding: the room the mount takes and the rider's seat on its saddle.
 */
#include "src/World/Player/player.h"

#include "src/Services/asset_registry.h"
#include "src/Services/skill_database.h"
#include "src/World/Actors/sella_pc.h"
#include "src/World/Objects/object_frame.h"
#include "tests/kit/world_test.h"

namespace {

class PlayerTest : public WorldTest {
protected:
    // Stops the player of clips first, so that a clip left from an earlier request isn't taken for
    // the answer.
    std::string played(const std::string& request) {
        player->clip_player()->stop();
        player->_riproduci_animazione(request);
        return player->clip_player()->current();
    }
};

TEST_F(PlayerTest, TheStanceFollowsWeaponAndMount) {
    struct Case {
        int weapon, mount;
        MotionMode mode;
    };
    enum { SWORD, DAGGER, BOW_KIND, TWO_HANDED, SPEAR = 7, QUIVER = 9 };
    const Case cases[] = {
        {DAGGER, 0, DUALHAND_SWORD},
        {DAGGER, 1, HORSE_TWOHAND_SWORD},
        {TWO_HANDED, 1, HORSE_TWOHAND_SWORD},
        {SPEAR, 0, GENERAL},
        {SPEAR, 1, HORSE_DUALHAND_SWORD},
        {QUIVER, 1, HORSE},
    };
    int item = 1;
    for (const auto& [weapon, mount, mode] : cases) {
        // A new item number each time, so that every case is a real change of weapon.
        player->equip_weapon(item++, weapon);
        player->equip_mount(mount);
        EXPECT_EQ(player->_motion_mode, mode);
    }
    player->set_wedding(true);
    player->set_fishing(true);
    // Fishing goes before the wedding dress, and both before weapon and mount. Taking one away
    // brings back the next.
    EXPECT_EQ(player->_motion_mode, FISHING);
    player->set_fishing(false);
    EXPECT_EQ(player->_motion_mode, WEDDING_DRESS);
    player->set_wedding(false);
    player->equip_weapon(0);  // taken off
    EXPECT_EQ(player->_motion_mode, HORSE);
    player->equip_mount(0);
    EXPECT_EQ(player->_motion_mode, GENERAL);

    EXPECT_EQ(MotionConstants::get_mode_dir(BOW_SPECIAL), "general");
    // Motion 14 is the first blow of a combo, and from 50 on come the skills: 304 - 50 gives
    // skill254, the last one. Numbers outside have no file.
    const std::pair<int, const char*> files[] =
        {{0, ""}, {14, "combo_01"}, {50, "skill0"}, {304, "skill254"}, {305, ""}};
    for (const auto& [motion, file] : files) EXPECT_EQ(MotionConstants::get_anim_filename(motion), file);
}

TEST_F(PlayerTest, AStanceHasItsOwnClips) {
    // There is no clip for a rider with a sword, nor one of damage for any stance used here, so
    // that the search has to fall back.
    give_clips(*player, {{"general_wait", 1}, {"horse_wait", 1}, {"onehand_sword_wait", 1}, {"fishing_damage", 1}});
    EXPECT_EQ(played("wait"), "general_wait");
    player->equip_weapon(40, 0);
    EXPECT_EQ(played("wait"), "onehand_sword_wait");
    player->equip_mount(1);
    // A rider with a sword takes the clip of a plain rider before that of a swordsman on foot.
    EXPECT_EQ(played("wait"), "horse_wait");
    // With nothing closer at hand even a clip of a foreign stance will do, until one without a
    // stance is added below.
    EXPECT_EQ(played("damage"), "fishing_damage");
    player->clip_player()->clips->add("damage_1", std::make_shared<AnimationClip>(1.0));
    EXPECT_EQ(played("damage"), "damage_1");
}

TEST_F(PlayerTest, ShowsWhatHappensToHim) {
    give_clips(
        *player,
        {{"wait", 1},
         {"run", 1},
         {"attack", 0.5},
         {"damage_1", 0.5},
         {"damage_flying", 0.5},
         {"standup", 0.5},
         {"dead", 0.5}}
    );
    play(0.1);
    player->take_damage(30);
    // The clip lasts 0.5 s: after 0.3 s it still runs, and after 0.6 s he stands again.
    play(0.3);
    EXPECT_EQ(player->current_clip(), "damage_1");
    play(0.3);
    EXPECT_EQ(player->current_clip(), "wait");
    world->analog_move = {1, 0};
    play(0.1);
    player->take_damage(30);  // who runs just runs on
    play(0.1);
    EXPECT_EQ(player->current_clip(), "run");

    world->analog_move = {};
    play(0.1);
    player->take_damage(30);
    // The blow cuts the stagger short, and the end of the stagger must not cut the blow short in
    // turn.
    player->input_colpo();  // who strikes back staggers no more, and stands as usual afterwards
    EXPECT_EQ(player->current_clip(), "attack");
    play(0.6);
    EXPECT_EQ(player->current_clip(), "wait");
    player->play_knockdown();
    play(0.3);
    // He is 0.3 s into a fall of 0.5 s. At 0.6 s he would be getting up, but the blow has
    // cancelled that and is still running.
    player->input_colpo();
    play(0.3);
    EXPECT_EQ(player->current_clip(), "attack");

    player->play_dead();
    play(1);
    // The dead don't stagger, so the clip stays until rinasci.
    player->take_damage(100);
    play(0.1);
    EXPECT_EQ(player->current_clip(), "dead");
    player->rinasci();
    play(0.1);
    EXPECT_EQ(player->current_clip(), "wait");
}

TEST_F(PlayerTest, BlowsFollowEachOther) {
    // The third number of a row is when the next blow may follow, the fifth when this one hits.
    // There is no row for combo_03, which therefore goes by the length of its clip.
    put("Assets/Data/combo_pg.json", R"({"0": {"onehand_sword": {
        "combo_01": [1.0, 0.4, 0.55, 0.9, 0.3, 1], "combo_02": [1.0, 0.4, 0.55, 0.9, 0.3, 1]}}})");
    player->set_player_data({.race = 0});
    give_clips(*player, {{"wait", 1}, {"attack", 1.2}, {"combo_03", 0.5}});
    player->equip_weapon(40, 0);
    const double began = now();
    std::string blows;
    player->colpo_avviato.connect(&root, [&](const std::string& blow, double until_hit) {
        blows += fill_text("%s at %.1f hits after %.2f, ", blow, now() - began, until_hit);
    });
    // The blow is asked for over and over, but a new one starts only when the former lets it.
    play(1.4, [&] { player->input_colpo(); });
    EXPECT_EQ(
        blows,
        "combo_01 at 0.0 hits after 0.30, combo_02 at 0.6 hits after 0.30, combo_03 at 1.1 hits after 0.15, "
    );
    EXPECT_EQ(player->current_clip(), "combo_03");
    // Motions count from 14 for combo_01, so 16 is combo_03.
    EXPECT_EQ(player->motion_colpo, 16);
    play(0.6);
    EXPECT_FALSE(player->is_attacking);
    EXPECT_EQ(player->current_clip(), "wait");

    player->equip_weapon(0);
    // Double speed halves the time: 1.2 * 0.3 / 2 = 0.18 s until the hit.
    player->velocita_attacco = 2;
    blows.clear();
    EXPECT_TRUE(player->input_colpo());
    EXPECT_FALSE(player->input_colpo());
    EXPECT_TRUE(blows.starts_with("attack")) << blows;
    EXPECT_TRUE(blows.ends_with("hits after 0.18, ")) << blows;
    player->play_dead();
    play(1);
    EXPECT_FALSE(player->input_colpo());
}

TEST_F(PlayerTest, ChainsGrowWithWhatHeHasLearned) {
    give_clips(*player, {{"wait", 1}, {"combo", 0.5}});
    std::vector<int> motions, places;
    player->combo_changed.connect(&root, [&](int place) { places.push_back(place); });
    // Strikes until seven blows have been taken and returns their numbers in the combo, which are
    // the motions less 13.
    const auto strike = [&](int kind, int weapon, int mount) {
        // Lets the chain of the call before run out, so that each list starts with 1. The lists
        // are cleared only afterwards, to leave out what is signalled in the meantime.
        play(1);
        motions.clear(), places.clear();
        player->tipo_combo = kind;
        player->equip_weapon(weapon + 1, weapon);
        player->equip_mount(mount);
        while (motions.size() < 7) {
            if (player->input_colpo()) motions.push_back(player->motion_colpo - 13);
            play(FRAME);
        }
        return motions;
    };
    using Blows = std::vector<int>;
    enum { SWORD, DAGGER };
    // A plain chain has four blows, the next kind five and the last, with a dagger, six. Then each
    // begins again.
    EXPECT_EQ(strike(0, SWORD, 0), Blows({1, 2, 3, 4, 1, 2, 3}));
    EXPECT_EQ(strike(1, SWORD, 0), Blows({1, 2, 3, 5, 7, 1, 2}));
    EXPECT_EQ(strike(2, DAGGER, 0), Blows({1, 2, 3, 5, 6, 8, 1}));
    // In the saddle there are three blows, and after the third the chain goes back to the second,
    // not the first.
    EXPECT_EQ(strike(0, SWORD, 1), Blows({1, 2, 3, 2, 3, 2, 3}));
    EXPECT_EQ(places, Blows({1, 2, 3, 2, 3, 2, 3}));
}

TEST_F(PlayerTest, SkillsHaveTheirMotion) {
    // The loop plays the part from 0.5 to 1 s three times, so a clip of 2 s takes 2 + 2 * 0.5 = 3
    // s.
    put("Assets/Models/PC/motion_alias.json", R"({"0": {"samyeon": {"gr2": "strike"},
        "samyeon_2": {"gr2": "whirl", "loop": [3, 0.5, 1]}}})");
    give_clips(*player, {{"wait", 1}, {"skill_strike", 1}, {"skill_whirl", 2}, {"skill_palbang", 0.5}});
    constexpr int THREE_CUTS = 1, SWORD_SPIN = 2, CHARGE = 138;
    // Plays until the skill is over and returns how long that took; after 9 s it gives up.
    const auto lasts = [&] {
        double seconds = 0;
        for (; player->usando_skill && seconds < 9; seconds += FRAME) play(FRAME);
        return seconds;
    };
    player->play_skill_animation(THREE_CUTS);
    EXPECT_EQ(player->current_clip(), "skill_strike");
    EXPECT_FALSE(player->input_colpo());
    world->analog_move = {1, 0};
    const Vec3 place = player->position;
    EXPECT_NEAR(lasts(), 1, 0.1);
    // He is told to walk all the while but stays in place until the skill ends.
    EXPECT_LT(glm::distance(player->position, place), 0.2f);
    world->analog_move = {};

    // At this level the entry with _2 is used in place of the plain one.
    SkillDatabase::livelli_pg()[THREE_CUTS] = 25;  // a finer one, of which a part comes three times
    player->play_skill_animation(THREE_CUTS);
    play(0.5);
    player->play_skill_animation(THREE_CUTS);  // the buff companion can't wait
    EXPECT_EQ(player->current_clip(), "skill_whirl");
    // A full 3 s from the second call on, so the skill has started afresh and not gone on from 0.5
    // s.
    EXPECT_NEAR(lasts(), 3, 0.1);
    // This skill has no entry in the table and goes by its own name, skill_palbang.
    player->play_skill_animation(SWORD_SPIN);
    EXPECT_NEAR(lasts(), 0.5, 0.1);

    player->equip_weapon(1, 0);
    player->equip_mount(1);
    player->clip_player()->clips->add("horse_skill_whirl", std::make_shared<AnimationClip>(0.5));
    player->play_skill_animation(THREE_CUTS);
    EXPECT_EQ(player->current_clip(), "horse_skill_whirl");  // he stays in the saddle
    // Waits for the skill to end, as usando_skill would otherwise still be true from it in the
    // check below.
    lasts();
    player->play_skill_animation(CHARGE);
    EXPECT_FALSE(player->usando_skill);
    EXPECT_TRUE(logged("[Player] motion skill 138 non trovata (horse_skill_charge)"));
    // The second clip also names the weapon and is preferred as soon as it is there, though the
    // first still is.
    for (const std::string clip : {"horse_skill_charge", "horse_onehand_sword_skill_charge"}) {
        player->clip_player()->clips->add(clip, std::make_shared<AnimationClip>(0.5));
        player->play_skill_animation(CHARGE);
        EXPECT_EQ(player->current_clip(), clip);
    }
}

// The water has to be a node called Acqua. A depth of 0.1 m over his feet isn't wading yet, 0.3 m
// is.
TEST_F(PlayerTest, KnowsWhenHeWades) {
    EXPECT_EQ(player->_detect_terrain_type(), "default");
    Node3D& water = world->add(node3d{.name = "Acqua", .position = player->position + Vec3(0, 0.1f, 0)});
    EXPECT_EQ(player->_detect_terrain_type(), "default");
    water.position.y += 0.2f;
    EXPECT_EQ(player->_detect_terrain_type(), "water");
}

TEST_F(PlayerTest, RidersTakeTheRoomOfTheirMount) {
    // A row is a radius, three offsets in centimetres and a bone. As seen by the rider, 10, 20 and
    // 150 become x = -0.1, z = 0.2 and y = 1.5 m.
    put("Assets/Data/corpo_cavalcature.json", R"({"cavalcature": {
        "1": [[60, 10, 20, 150, ""], [30, 0, 0, 100, "Bip01 Spine"], [30, 0, 0, 100, "no such bone"]]}})");
    // Taken back into the rider's own space, so the numbers hold although he has been turned.
    const auto places = [&] {  // as seen by the rider
        std::vector<Vec3> found;
        for (const BodySphere& ball : player->sfere_corpo_cavalcatura())
            found.push_back(Vec3(glm::inverse(player->world_transform()) * Vec4(to_world(ball.centre), 1)));
        return found;
    };
    const auto expect_near = [](Vec3 a, Vec3 b) {
        EXPECT_LT(glm::distance(a, b), 0.001f) << a.x << " " << a.y << " " << a.z;
    };
    player->turn_to({1, 0, 0});
    EXPECT_TRUE(places().empty());
    // Without a model there are no bones to follow, yet all three spheres must be there.
    player->equip_mount(1);  // there is no model of it
    ASSERT_EQ(places().size(), 3u);
    expect_near(places()[0], {-0.1f, 1.5f, 0.2f});
    EXPECT_EQ(player->sfere_corpo_cavalcatura()[0].radius, 60);

    put("Assets/Models/Monsters/pony.glb", as_text(figure_file()));
    // Taken off and put on again, so that the mount is made anew with the model that now exists.
    player->equip_mount(0);
    player->equip_mount(1);
    ASSERT_TRUE(player->_mount_node);
    Skeleton& bones = *player->_mount_node->descendant<Skeleton>();
    const std::vector<Vec3> before = places();
    expect_near(before[0], {-0.1f, 1.5f, 0.2f});
    // At rest the sphere on the spine is where its row says, and so is the one whose bone doesn't
    // exist.
    expect_near(before[1], before[2]);
    // Raises the root by 50 cm, and the spine with it. Only the sphere tied to the spine may
    // follow, by 0.5 m.
    bones.change_poses([](std::span<BonePose> poses) { poses[0].position.y += 50; });
    expect_near(places()[0], before[0]);
    expect_near(places()[1], before[1] + Vec3(0, 0.5f, 0));
    platform.arguments = {"--collisioni-corpo-pg"};
    EXPECT_TRUE(places().empty());
}

TEST_F(PlayerTest, RidersSitInTheSaddle) {
    // A figure that carries a saddle on its spine.
    put("Assets/Models/Monsters/pony.glb", as_text(figure_file()));
    player->equip_mount(1);
    ASSERT_TRUE(player->_mount_node);
    EXPECT_TRUE(player->child<SellaPC>());
    play(0.1);
    // His figure changes while he rides, and getting off must still put everything back.
    player->set_player_data({.race = 5});
    EXPECT_EQ(player->job(), 1);
    player->equip_mount(0);
    EXPECT_FALSE(player->_mount_node);
    EXPECT_FALSE(player->child<SellaPC>());
    EXPECT_EQ(player->modello_3d->position.y, 0);
}

// A bone each, the mount's as high above the actor as it says.
TEST_F(PlayerTest, TheSaddleCarriesItsRider) {
    const auto one_bone = [](const char* name, float height) {
        return std::make_shared<Bones>(std::vector<Bone>{{.name = name, .rest = {.position = {0, height, 0}}}});
    };
    // The usual figure is replaced before he mounts, so that the saddle finds a rider with the one
    // bone Bip01, 0.95 m high.
    player->modello_3d->free();
    Node3D& rider = player->add(node3d{.scale = Vec3(0.01f)});
    rider.add(skeleton{.bones = one_bone("Bip01", 95)});
    player->modello_3d = rider;
    put("Assets/Models/Monsters/pony.glb", as_text(figure_file()));
    player->equip_mount(1);
    Skeleton& horse = player->_mount_node->add(skeleton{.bones = one_bone("Saddle", 130)});
    // Removes the pony's own model with its bones. The new skeleton hangs on the mount's node
    // itself and stays.
    player->_mount_node->scene().free();
    // Mounting has already made a saddle, so this one has to take its place and not join it.
    SellaPC::aggancia(*player);
    SellaPC& saddle = *player->child<SellaPC>();
    EXPECT_EQ(player->children<SellaPC>().size(), 1);
    saddle.allinea();
    // Both heights, of the saddle and of the rider on it, are 130 cm.
    EXPECT_NEAR(saddle.quote().x, 1.3f, 0.001f);
    EXPECT_NEAR(saddle.quote().y, 1.3f, 0.001f);

    // The horse's back rises by 10 cm and tilts; after allinea the rider must have done the same.
    horse.set_pose(0, {.position = {0, 140, 0}, .rotation = turn_x(0.3f)});
    saddle.allinea();
    EXPECT_NEAR(saddle.quote().x, 1.4f, 0.001f);
    EXPECT_GT(std::abs(rider.rotation.x), 0.1f);
    player->equip_mount(0);
    // Getting off takes back the tilt and the lift, or he would walk leaning and above the ground.
    EXPECT_NEAR(rider.rotation.x, 0, 0.001f);
    EXPECT_EQ(rider.position.y, 0);
}

}  // namespace
