// What the player is told of dungeons: when they open, and how long he has inside.
#include "src/Client/server_commands.h"
#include "src/UI/Events/timer_dungeon.h"
#include "src/UI/Events/track_ui.h"
#include "src/UI/Social/whisper_ui.h"
#include "src/World/Ground/map_manager.h"
#include "tests/kit/told_client_test.h"

namespace {

class DungeonsTest : public ToldClientTest {
protected:
    DungeonsTest() {
        // With the clock stopped, server time moves on only by what the tests pass to frame().
        stop_clock();
        gc.server_clock.tell(1'700'000'000);
    }
    void command(const std::string& line) { _esegui_comando_server(gc, line); }
    // The vnum must have been told before, since the result of the search is dereferenced at once.
    const TrackedDungeon& dungeon(int vnum) {
        return *std::ranges::find(gc.dungeons.all(), vnum, &TrackedDungeon::bossVnum);
    }
};

TEST_F(DungeonsTest, OpenAgainInTime) {
    frame(1);
    // One lacks a field, and the last "#" may be missing.
    command("TrackDungeonInfo 1093|3600|0#2092|120|1#4138|9#6091|60|0");
    EXPECT_FALSE(dungeon(1093).status);
    // 4138 came without its third field and still counts as open, while the 0 of 1093 means
    // closed.
    EXPECT_TRUE(dungeon(4138).status);
    // The cooldown is kept as a point in server time, not as seconds left, so nothing has to count
    // it down.
    EXPECT_EQ(dungeon(6091).server_cooldown, gc.server_clock.ora_server() + 60);
    gc.mobile_toggle_window("track");
    look("dungeons");
    EXPECT_NE(gc.track_ui->descrivi().find("Torre dei diavoli=Apre: 1h "), std::string::npos)
        << gc.track_ui->descrivi();

    gc.track_ui->_su_notifica(true);
    gc.track_ui->free();  // he comes to another map, and still hears of it
    frame(58);
    EXPECT_FALSE(dungeon(6091).status);
    // No whisper window exists until the first notice makes one, which shows that none came too
    // early.
    EXPECT_FALSE(gc.whisper_ui);
    frame(1);
    EXPECT_TRUE(dungeon(6091).status);
    ASSERT_TRUE(gc.whisper_ui);
    EXPECT_TRUE(gc.whisper_ui->talks_with("Sussurro"));

    // 3725 is 3600 + 2 * 60 + 5. Parts that are zero are left out, as in "1d ", and a negative
    // time ends at "0s".
    EXPECT_EQ(formato_tempo(3725), "1h 2m 5s ");
    EXPECT_EQ(formato_tempo(86400), "1d ");
    EXPECT_EQ(formato_tempo(-3), "0s");
}

TEST_F(DungeonsTest, TimeRunsOutInside) {
    gc.map_manager.current_map = "map_n_flame_dungeon_01";
    command("RefreshDungeonFloor 1");
    EXPECT_EQ(gc.timer_dungeon->stato(), "map_n_flame_dungeon_01 | Piano 1 | 00:00");
    gc.map_manager.current_map = "defensawe_hydra";
    command("RefreshDungeonTimer 2 600");
    const auto shows = [&](const std::string& time) {
        EXPECT_EQ(gc.timer_dungeon->stato(), "defensawe_hydra | Ondata 2 | " + time);
    };
    frame(0.5);
    shows("10:00");
    look("dungeon_timer");
    frame(1);
    // Goes past the end of the 600 seconds: the display stops at zero and doesn't turn negative.
    frame(600);
    shows("00:00");
    command("RefreshDungeonTimer 2 inf");
    frame(1);
    // "inf" shows as 1440 minutes, a whole day, as minutes are not folded into hours.
    shows("1440:00");
}

}  // namespace
