// The automatic hunt, in the practice world.
#include "src/Client/Play/auto_caccia.h"

#include <set>

#include "src/Client/Entry/automatic_reentry.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/server_commands.h"
#include "tests/kit/fight_test.h"

namespace {

class HuntTest : public FightTest {
protected:
    // The hunt is asked for by chat, as a player would do it, and has begun only when the client's
    // own hunter is active. That one may not exist before the first start, so the pointer is
    // tested first.
    void hunt(int range = 60) {
        gc.network_manager.send_chat(fill_text("/auto_hunt start 0?0?0 empty %d 1 0", range));
        until([&] { return gc.auto_caccia && gc.auto_caccia->attiva; });
    }
    float way_from(Vec2 place) { return glm::distance(from_above(own().position), place); }
};

TEST_F(HuntTest, ClearsAFieldForTenMinutes) {
    constexpr double TEN_MINUTES = 600, A_FRAME = 0.1;
    constexpr Vec2 FIELD = {584, 505};  // dogs, and wolves beside them
    platform.random = real_platform().random;
    stand_at(FIELD);
    hunt();
    // What shows that he is busy: he moves, or gains experience or a level. While all three stay
    // the same he counts as idle.
    struct State {
        Vec3 place;
        i64 exp = 0;
        int level = 0;
        bool operator==(const State&) const = default;
    } last;
    int deaths = 0, slain = 0;
    double idle = 0, longest_idle = 0;
    float farthest = 0;
    // That makes about 6000 frames, and with the pause in each at least 1.2 seconds of real time.
    for (double passed = 0; passed < TEN_MINUTES; passed += A_FRAME) {
        frame(A_FRAME);
        std::this_thread::sleep_for(std::chrono::microseconds(200));  // the packets need real time
        const State present = {own().position, told().character.exp, told().level};
        // Counts frames in which experience changed, so two beasts slain within one frame count
        // once.
        slain += present.exp != last.exp;
        deaths += told().dead();
        // Any change starts the count anew; 150 frames without one would make 15 seconds and fail
        // the test.
        idle = present == last ? idle + A_FRAME : 0;
        longest_idle = std::max(longest_idle, idle);
        farthest = std::max(farthest, way_from(FIELD));
        last = present;
    }
    EXPECT_EQ(deaths, 0);
    EXPECT_GT(slain, 100);
    EXPECT_LT(longest_idle, 15);  // as long as a fight may last
    EXPECT_LT(farthest, 56 + 5);
}

TEST_F(HuntTest, LeavesAloneWhomHeCannotHurtAndGoesHome) {
    constexpr Vec2 VILLAGE = {512, 533};  // for a few steps around it nobody may fight
    stand_at(VILLAGE);
    const u32 near = appears(STRAY_DOG, {0, 1.5f}).entity_id, far = appears(STRAY_DOG, {0, 3}).entity_id;
    gc.other(near)->take_damage(500);  // more than anybody knows it to have
    hunt(1);
    // Waits until the client's target is this one; -1 stands for no target. The number is captured
    // by value, the fixture through this.
    const auto hunts = [&](i64 vid) { until([=, this] { return gc._target_entity_id == vid; }); };
    hunts(near);
    // Four seconds without success are not yet enough to give the dog up. After that he tries the
    // far one, then has no target and walks back to where he began.
    play(4);
    EXPECT_EQ(gc._target_entity_id, near);
    hunts(far);
    hunts(-1);
    until([&] { return way_from(VILLAGE) < 2; });
    hunts(near);  // once more, after ten seconds

    // An incomplete command must not disturb the hunt that is already running.
    _esegui_comando_server(gc, "auto_hunt start");  // lacks the rest
    EXPECT_TRUE(gc.auto_caccia->attiva);
    gc.network_manager.send_chat("/auto_hunt end");
    until([&] { return !gc.auto_caccia->attiva; });
}

// One after the other: whichever he begins while another is under way would have to wait in vain.
TEST_F(HuntTest, UsesEveryChosenSkill) {
    constexpr int CHOSEN[] = {1, 2, 3};
    practice::Character& character = told().character;
    character.skill_group = 1;
    character.skills = {{1, 1}, {2, 1}, {3, 1}};
    // The character was changed directly in the service, so the client learns of it only through
    // these two packets. The hunt must not start before they have arrived.
    told().line.send(practice::say::skill_group(character));
    told().line.send(practice::say::skills(character));
    until([&] { return gc._skill_group == 1 && gc.skills[3].level == 1; });
    const Entity& wolf = appears(OLD_GREYBACK, {-14, 0});
    gc.network_manager.send_chat("/auto_hunt start 0?0?0 1?2?3 60 1 0");
    until([&] { return gc._target_entity_id == wolf.entity_id; });
    std::set<int> used;
    // A skill counts as used once it has a wait left. Looking after every frame catches each of
    // them, even if the first is ready again before the last is begun.
    for (double passed = 0; passed < 6; passed += FRAME) {
        play(FRAME);
        for (const int skill : CHOSEN)
            if (gc.skills.cooldown_left(skill) > 0) used.insert(skill);
    }
    EXPECT_EQ(used, std::set<int>(std::begin(CHOSEN), std::end(CHOSEN)));
}

TEST_F(HuntTest, RisesAgainAndHuntsOnWhereTheGateLeadsUntilHeLeaves) {
    hunt();
    told().kill();
    // He doesn't rise at once: after two and a half seconds he must still lie there.
    play(2.5);
    EXPECT_TRUE(told().dead());
    until([&] { return !told().dead(); });
    told().warp("map_b2");
    // The change of map is over when the client plays again, the service has the player back, and
    // his map is the new one.
    until([&] { return playing() && service->find_player("Arvid") && told().map.kind.name == "map_b2"; });
    EXPECT_TRUE(told().affects & practice::Player::HUNTS_BY_ITSELF);  // and everybody sees it
    const Vec2 arrived = from_above(own().position);
    told().heal(told().most_hp);
    // The experience is remembered as the waiting begins, so only something slain on the new map
    // ends it.
    until([&, exp = told().character.exp] { return told().character.exp > exp; });
    EXPECT_LT(way_from(arrived), 56);
    gc.game_manager.set_player_data("Arvidas", told().vid);  // he was renamed
    play(0.5);
    EXPECT_TRUE(gc.auto_caccia->attiva);

    gc.network_manager.disconnect_from_server();
    // The signal is given by hand, and the return it may set off is called off. So the next entry
    // is a fresh one, into which the hunt must not be carried.
    gc.network_manager.disconnected.emit("timeout");
    gc.reentry._annulla_rientro();  // he comes back some other time
    enter_game();
    EXPECT_FALSE(gc.auto_caccia->attiva);
}

}  // namespace
