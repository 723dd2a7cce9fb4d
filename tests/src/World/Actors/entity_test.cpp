// How others look and move.
#include "src/World/Actors/entity.h"

#include "src/Services/asset_registry.h"
#include "src/World/Actors/modelli_client.h"
#include "tests/kit/world_test.h"

namespace {

// Looks at how other actors find clips, pass from one state to the next, sit on a mount and get
// their models loaded. The tests give an actor clips of known length, cause something as the
// server would, then play an exact time and compare clip, state or position. Loading is tested
// with a clock that jumps ahead whenever it is read, so a frame's budget runs out at a known pace.
// The last tests cover the tables of sizes, pictures and motions per model number.
class EntityTest : public WorldTest {
protected:
    Entity& wolf = put(5, {14, 10}, {.name = "Wolf", .type = EntityType::MONSTER, .vnum = 101, .char_type = 0});
};

TEST_F(EntityTest, FindsClipsByShortNames) {
    struct Case {
        std::map<std::string, double> clips;
        std::string asked, found;
    };
    // A name is matched without regard to case and prefix, and one that ends in the word beats one
    // that goes on after it. Clips for special occasions, such as bow or fishing, come last but
    // are better than none. Nothing stands in for a missing run.
    const Case cases[] = {
        {{{"General__Wait", 1}, {"wait_1", 1}}, "wait", "General__Wait"},
        {{{"bow_run", 1}, {"1h_run", 1}}, "run", "1h_run"},
        {{{"fishing_wait", 1}, {"Bip01Action", 1}}, "wait", "fishing_wait"},
        {{{"action_damage", 1}, {"xdamage", 1}}, "damage", "xdamage"},
        {{{"attack2", 1}, {"attack", 1}}, "attack", "attack"},
        {{{"walk", 1}}, "run", ""},
    };
    for (const Case& c : cases) {
        give_clips(wolf, c.clips);
        // Clears the current clip, so that a search without result leaves an empty name and not
        // that of the case before.
        wolf.clip_player()->stop();
        EXPECT_EQ(wolf._riproduci_animazione(c.asked), !c.found.empty());
        EXPECT_EQ(wolf.clip_player()->current(), c.found);
    }
}

TEST_F(EntityTest, ABlowLastsAsLongAsItsClip) {
    give_clips(wolf, {{"wait", 1}, {"attack", 1.2}, {"combo_01", 0.6}, {"special2", 0.5}, {"damage", 0.3}});
    using enum EntityState;
    const auto lasts = [&] {
        const EntityState state = wolf.get_state();
        double seconds = 0;
        // Plays until the state changes, and gives up after 5 s so that a state that never ends
        // fails instead of hanging.
        for (; wolf.get_state() == state && seconds < 5; seconds += FRAME) play(FRAME);
        return seconds;
    };
    // Speed is a percentage: 1.2 s at 150 take 0.8 s. The order to move that comes in between
    // doesn't break the blow off.
    wolf.server_attack_speed = 150;
    wolf.play_attack();
    EXPECT_EQ(wolf.get_state(), ATTACKING);
    world->move_entity(5, 30, 10);
    EXPECT_FALSE(wolf.is_moving);
    EXPECT_NEAR(lasts(), 0.8, 0.03);
    EXPECT_EQ(wolf.get_state(), WAITING);
    EXPECT_EQ(wolf.current_clip(), "wait");

    // At 5 percent the 0.6 s clip would take 12 s. Such a value is ignored, and the clip runs at
    // its own speed.
    wolf.server_attack_speed = 5;  // that can't be meant
    wolf.play_combo(14);
    EXPECT_EQ(wolf.current_clip(), "combo_01");
    play(0.3);
    // Starts over halfway through. The end planned for the first blow would come after 0.3 s and
    // must no longer count, so the full 0.6 s are expected.
    wolf.play_combo(14);  // the end of the first doesn't end the second
    EXPECT_NEAR(lasts(), 0.6, 0.03);
    // This step of the combo has no clip here, so the plain attack takes its place.
    wolf.play_combo(22);
    EXPECT_EQ(wolf.current_clip(), "attack");
    wolf.take_damage(10);
    EXPECT_EQ(wolf.current_clip(), "damage");
    EXPECT_NEAR(lasts(), 0.3, 0.03);
    // Without a clip there is nothing to wait for, so the state must not become ATTACKING.
    wolf.play_mob_skill(1);
    EXPECT_EQ(wolf.get_state(), WAITING);

    wolf.server_attack_speed = 200;
    wolf.play_attack();
    wolf.play_mob_skill(2);  // has its own speed
    EXPECT_EQ(wolf.get_state(), ATTACKING);
    // The attack before ran at double speed. Had the skill kept that, its clip would be at 0.4 by
    // now.
    play(0.2);
    EXPECT_NEAR(wolf.clip_player()->position(), 0.2, 0.03);
}

TEST_F(EntityTest, StandsOnGuardForAWhileAfterABlow) {
    give_clips(wolf, {{"wait", 1}, {"guard", 1}, {"attack", 0.5}, {"front_damage", 0.5}});
    for (const auto& blow : {&Entity::play_attack, &Entity::play_damage}) {
        (wolf.*blow)();
        // The blow ends after 0.5 s, and being on guard is over before 7.7 s.
        play(0.7);
        EXPECT_EQ(wolf.current_clip(), "guard");
        play(7);
        EXPECT_EQ(wolf.current_clip(), "wait");
    }

    give_clips(*player, {{"wait", 1}, {"attack", 0.5}});  // and none to be on guard
    player->input_colpo();
    play(2);
    EXPECT_EQ(player->current_clip(), "wait");
}

TEST_F(EntityTest, RidersSitWhateverTheyDo) {
    constexpr int HORSE = 20104;
    Entity& rider = put(6, {14, 10}, {.type = EntityType::PLAYER, .vnum = 0});
    // There is a standing damage clip but none on horseback, which is what the blow further down
    // relies on.
    give_clips(
        rider,
        {{"general__wait", 1},
         {"general__run", 1},
         {"general__damage", 1},
         {"horse__wait", 1},
         {"horse__run", 1},
         {"horse__attack", 0.5}}
    );
    rider.clip_player()->stop();
    const auto plays = [&] {
        play(FRAME);
        return rider.clip_player()->current();
    };
    EXPECT_EQ(plays(), "general__wait");
    rider.equip_mount(HORSE);
    EXPECT_EQ(plays(), "horse__wait");
    world->move_entity(6, 30, 10);
    EXPECT_EQ(plays(), "horse__run");
    rider.play_attack();
    EXPECT_EQ(plays(), "horse__attack");
    play(1);
    EXPECT_EQ(plays(), "horse__wait");
    // Playing general__damage would make the rider stand up in the saddle, so the blow shows no
    // clip.
    rider.take_damage(1);
    EXPECT_EQ(plays(), "horse__wait");
    rider.equip_mount(0);
    EXPECT_EQ(plays(), "general__wait");
}

TEST_F(EntityTest, TheDeadStayDown) {
    give_clips(wolf, {{"wait", 1}, {"dead", 0.5}});
    wolf.die();
    // Death refuses other states, and neither a blow, an order to move nor damage gets round that.
    // Only standup leads out of it.
    EXPECT_FALSE(wolf.set_state(EntityState::WAITING));
    play(1);
    wolf.play_attack();
    world->move_entity(5, 30, 10);
    wolf.take_damage(5);
    play(0.1);
    EXPECT_EQ(wolf.current_clip(), "dead");
    EXPECT_EQ(wolf.get_state(), EntityState::DEAD);
    // Standing up gives back a tenth of the health, cut to a whole number: 95 makes 9.
    wolf.max_hp = 95;
    wolf.standup();
    EXPECT_EQ(wolf.hp, 9);
    play(1.1);
    EXPECT_EQ(wolf.get_state(), EntityState::WAITING);

    wolf.apply_stun(1);
    world->move_entity(5, 30, 10);
    EXPECT_FALSE(wolf.is_moving);
    play(1.1);
    EXPECT_TRUE(wolf.can_move());
    wolf.fine_morte();  // lies there already, with nothing left to play
    EXPECT_FALSE(wolf.clip_player()->playing());
}

TEST_F(EntityTest, AReadyMadeBodyWearsHairToo) {
    put("Assets/Models/Armors/armor_name_to_glb.json", R"({"hair_1_1": "braid.glb"})");
    put("Assets/Models/Armors/braid.glb", as_text(figure_file()));
    // Added after the files are written, so that the registry finds the table with the hair.
    root.add<AssetRegistry>();
    Entity& warrior = put(6, {14, 10}, {.type = EntityType::PLAYER, .vnum = 0});
    const auto hair = [&] { return warrior.modello_3d->child<Node3D>("Capelli"); };
    warrior.equip_hair(60001);
    EXPECT_TRUE(hair());
    warrior.equip_hair(0);
    EXPECT_FALSE(hair());
}

TEST_F(EntityTest, ACrowdIsLoadedLittleByLittle) {
    i64 clock = 0;
    platform.microseconds = [&] { return clock += 1000; };  // each model takes at least a thousandth of a second
    play(FRAME);
    std::vector<Entity*> wolves;
    for (u32 vid = 100; vid < 110; ++vid) wolves.push_back(&put(vid, {20, 20}, wolf.entity_data));
    const auto loaded = [&] {
        return std::ranges::count_if(wolves, [](Entity* one) { return bool(one->modello_3d); });
    };
    // At least one model a frame, so that the queue can't stall, and only a few, so that the frame
    // stays short.
    EXPECT_GT(loaded(), 0);
    EXPECT_LE(loaded(), 4);
    // While it waits there isn't even a substitute shape. The same goes for an unknown number such
    // as 999, whereas 0 gets one at once.
    EXPECT_FALSE(wolves[9]->child<Node3D>("MeshInstance"));
    EXPECT_TRUE(put(200, {20, 20}, {.vnum = 0}).modello_3d);  // players don't wait
    play(FRAME * 10);
    EXPECT_EQ(loaded(), 10);

    EXPECT_FALSE(put(201, {20, 20}, {.type = EntityType::MONSTER, .vnum = 999}).child<Node3D>("MeshInstance"));
    EXPECT_TRUE(put(202, {20, 20}, {.type = EntityType::MONSTER, .vnum = 0}).child<Node3D>("MeshInstance"));
}

TEST_F(EntityTest, TheNearestIsLoadedFirst) {
    i64 clock = 0;
    platform.microseconds = [&] { return clock += 5000; };  // one model a frame
    play(FRAME);
    // Comes first, so that the two that matter have to wait. Of those the far one is put first, so
    // taking them in order of arrival would fail.
    put(100, {12, 10}, wolf.entity_data);
    const Entity &far = put(101, {60, 10}, wolf.entity_data), &near = put(102, {20, 10}, wolf.entity_data);
    play(FRAME);
    EXPECT_TRUE(near.modello_3d);
    EXPECT_FALSE(far.modello_3d);
    play(FRAME);
    EXPECT_TRUE(far.modello_3d);
}

TEST_F(EntityTest, FarClipsAreMovedOnLessOften) {
    give_clips(wolf, {{"wait", 100}});
    wolf.clip_player()->stop();
    wolf._riproduci_animazione("wait");
    const auto steps_in_a_second = [&] {
        play(0.2);
        int steps = 0;
        double before = wolf.clip_player()->position();
        play(1, [&] {
            // Counts the frames in which the clip's position changed, not the frames played.
            steps += std::exchange(before, wolf.clip_player()->position()) != wolf.clip_player()->position();
        });
        return steps;
    };
    EXPECT_GE(steps_in_a_second(), 59);
    const double begun = wolf.clip_player()->position(), since = now();
    const Mat4 eye = active_camera()->world_transform();
    // A camera looks along its negative z axis, so adding the third column leads behind it and
    // subtracting it leads in front.
    wolf.put_at(eye[3] + 50.0f * eye[2]);  // behind it
    EXPECT_NEAR(steps_in_a_second(), 4, 1);
    // Fewer steps must be longer ones. At four a second the clip may lag by one step, a quarter of
    // a second, but no more.
    EXPECT_NEAR(wolf.clip_player()->position() - begun, now() - since, 0.26);  // it stays in time
    wolf.put_at(eye[3] - 85.0f * eye[2]);
    EXPECT_NEAR(steps_in_a_second(), 30, 1);
}

TEST_F(EntityTest, QueuedMotionsFollowOneAnother) {
    give_clips(wolf, {{"wait", 1}, {"a", 0.1}, {"b", 0.1}, {"c", 0.1}, {"d", 0.1}, {"e", 0.1}});
    wolf.clip_player()->stop();
    for (const char* clip : {"a", "b", "c", "d", "e"}) wolf.queue_motion(clip);
    std::string played;
    play(1, [&] {
        const std::string& clip = wolf.current_clip();
        if (clip.size() == 1 && !played.ends_with(clip)) played += clip;
    });
    // Five were queued but only four are played: the oldest gives way to the newest.
    EXPECT_EQ(played, "bcde");
}

class ModelliClientTest : public ContentTest {};

TEST_F(ModelliClientTest, TellsSizes) {
    // The table has height last, so 1.2, 1.0, 1.5 becomes x 1.2, y 1.5, z 1.0. An entry with two
    // numbers is ignored, and players aren't scaled by it even if their number is listed.
    put("Assets/Data/mob_scale.json", R"({"it": {"5": [1.2, 1.0, 1.5], "6": [2, 2]}})");
    enum { MONSTER = 0, PLAYER = 6, PET = 10 };
    EXPECT_EQ(ModelliClient::scala(5, MONSTER, 1), Vec3(1.2f, 1.5f, 1));
    EXPECT_EQ(ModelliClient::scala(5, PLAYER, 1), Vec3(1));
    EXPECT_EQ(ModelliClient::scala(6, MONSTER, 1), Vec3(1));
    EXPECT_FLOAT_EQ(ModelliClient::scala(34036, PET, 30).x, 0.8f);
    // A pet grows with its level, the last argument. The same number as a monster keeps its size.
    EXPECT_FLOAT_EQ(ModelliClient::scala(34036, PET, 1).x, 0.568f);
    EXPECT_EQ(ModelliClient::scala(34036, MONSTER, 30), Vec3(1));
}

TEST_F(ModelliClientTest, ActorsShareOtherPicturesAndClips) {
    put("Assets/fur.bmp", "no picture");
    // One picture and one clip don't exist, and run and walk name each other.
    put("Assets/Models/modelli_client.json", R"({"7": {
        "glb": "a.glb", "tex": ["Assets/gone.png"], "mot": {"run": "walk", "fly": "gone", "walk": "run"}}})");
    EXPECT_EQ(ModelliClient::percorso(7), "a.glb");
    EXPECT_EQ(ModelliClient::percorso(8), "");
    EXPECT_TRUE(ModelliClient::gestito("a.glb"));

    const auto fur = make_material(standard_material{});
    Node3D model;
    auto& mesh = model.add(mesh_node{.name = "m0_body", .mesh = make_mesh({box_surface(Vec3(1))}), .material = fur});
    auto& player = model.add<AnimationPlayer>();
    player.clips->add("walk", std::make_shared<AnimationClip>(2.0));
    ModelliClient::applica_texture(model, 7);
    // A missing picture leaves the old material in place and is logged.
    EXPECT_EQ(mesh.active_material(0), fur);
    EXPECT_TRUE(logged("texture mancante: Assets/gone.png"));
    ModelliClient::applica_motion(model, 7);
    // Applied twice, as actors share these clips. The second time must add nothing: walk and the
    // run made from it remain, and the missing clip for fly leaves no entry.
    ModelliClient::applica_motion(model, 7);
    EXPECT_EQ(player.clips->entries.size(), 2);
    EXPECT_EQ(player.clips->find("run")->length, 2);
}

}  // namespace
