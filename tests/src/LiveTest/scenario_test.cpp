/*
 * Tests how a scenario keeps time, how simulated taps and typing reach the widgets, and which
 * monster a live fight picks. Steps writes down each moment its coroutine wakes, so a string shows
 * what the clock did after hand-made frames. In the fight test the monsters stay in the world from
 * check to check, while chosen() asks a new LiveFight each time.
 */
#include "src/LiveTest/scenario.h"

#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/captcha_hand_off.h"
#include "src/LiveTest/live_fight.h"
#include "tests/kit/world_test.h"

namespace {

class Steps : public Scenario {
public:
    explicit Steps(GameClient& game_client) : Scenario(game_client, "PASSI") {}
    std::string done;
    bool running = true;

private:
    void entered() override { play(); }
    bool clock_runs() const override { return running; }
    Task play() {
        for (const double time : TIMES) {
            co_await at(time);
            done += fill_text("%s ", time);
        }
        co_await pause(1);
        log("fatto: %s", true);
    }
    static constexpr double TIMES[] = {0.5, 1, 1.25, 1.5, 5};
};

TEST_F(GameTest, ScenariosKeepTheirOwnTime) {
    platform.unix_time = [] { return 0.0; };
    platform.local_time = [](double) { return LocalTime{.hour = 14, .minute = 3, .second = 7}; };
    GameClient gc;
    Steps& steps = root.add<Steps>(gc);
    frame(0.5);
    EXPECT_EQ(steps.done, "");
    // A frame's length shows only in the next one: here the scenario has reached 0.5, and the tiny
    // third frame finds it at 1.5.
    frame(1);
    EXPECT_EQ(steps.done, "0.5 ");
    frame(0.01);
    EXPECT_EQ(steps.done, "0.5 1.0 1.25 1.5 ");  // a slow frame leaves nothing out
    steps.running = false;
    pass(10);
    steps.running = true;
    // About 1.5 plus 3 is still short of 5; had the 10 halted seconds counted, "5.0 " would be
    // there.
    pass(3);
    EXPECT_EQ(steps.done, "0.5 1.0 1.25 1.5 ");
    pass(2);
    EXPECT_TRUE(logged("[LIVETEST 14:03:07] PASSI fatto: true"));
}

TEST_F(GameTest, HandsDoWhatThePlayersDo) {
    std::string said;
    Layer& layer = root.add<Layer>(1);
    const auto& greet = layer.add(button{
        .min_size = {100, 40},
        .pressed = {&root, [&] { said += "hello "; }},
    });
    auto& field = layer.add(line_edit{
        .place = {.offset = {0, 50}},
        .min_size = {100, 40},
        .text = "what was there",
        .submitted = {&root, [&](const std::string& text) { said += text; }},
    });
    frame();
    tap(greet);
    // Must replace the old text, or "what was there" would be submitted too.
    write(field, "world");
    press_key(Key::enter);
    EXPECT_EQ(said, "hello world");
}

// ---- Whom the live test fights ----

class LiveFightTest : public WorldTest {
protected:
    LiveFightTest() { gc.world_manager = world; }
    void put_monster(u32 vid, float away, int level) {
        Entity& monster = put(vid, {player->position.x + away, player->position.z});
        monster.entity_type = EntityType::MONSTER;
        monster.level = level;
    }
    u32 chosen() {
        LiveFight fight(gc, captcha);
        // A monster at +9 is 39 from this point and refused, one at +12 is 42 from it and allowed.
        fight.keep_away_from(player->position - Vec3(30, 0, 0));
        fight.go_on(1);
        // 0 means no target, so no monster here may have that id.
        return fight.target() ? fight.target()->entity_id : 0;
    }
    GameClient gc;
    CaptchaHandOff captcha{gc};
};

TEST_F(LiveFightTest, ChoosesTheWeakestNearby) {
    put_monster(1, 7, 1);                                   // too near
    put_monster(2, 95, 1);                                  // too far
    put_monster(3, 9, 1);                                   // where he arrived
    put(4, {player->position.x + 20, player->position.z});  // a player
    EXPECT_EQ(chosen(), 0u);
    put_monster(5, 12, 9);
    put_monster(6, 30, 5);
    put_monster(7, 20, 5);
    // Level decides before distance: 5 is nearer but stronger, and 7 beats 6 by being nearer at
    // equal level.
    EXPECT_EQ(chosen(), 7u);
    platform.arguments = {"--live-test-muori"};
    EXPECT_EQ(chosen(), 5u);
    world->get_entity(5)->die();
    EXPECT_EQ(chosen(), 7u);
}

}  // namespace
