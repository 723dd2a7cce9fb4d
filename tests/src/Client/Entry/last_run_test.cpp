/*
 * Checks the note that a run leaves about how it ended, and what the next start logs from it. The
 * first frame marks the run as unfinished, and closing or freeing the client marks it as ended
 * well.
 */
#include "src/Client/Entry/last_run.h"

#include "src/Client/game_client.h"
#include "tests/kit/user_data_test.h"

namespace {

class LastRunTest : public UserDataTest {
protected:
    LastRunTest() {
        platform.arguments = {"--no-whitelist"};
        platform.unix_time = [] { return 1'700'000'000.0; };
    }
    // A missing entry counts as a bad end here.
    bool ended_well() const { return load_lastrun_state().get("clean_shutdown", false); }
};

TEST_F(LastRunTest, TellsHowTheRunEnded) {
    auto& gc = root.add<GameClient>();
    EXPECT_TRUE(load_lastrun_state().is_null());
    frame();
    EXPECT_FALSE(ended_well());
    EXPECT_FALSE(logged("CRASH RECOVERY"));
    the_tree.close_requested.emit();
    EXPECT_TRUE(ended_well());

    reload_game();
    frame();
    frame();
    EXPECT_FALSE(ended_well());
    // The reloaded game marks itself unfinished, but must not take its own mark for a crash of the
    // run before.
    EXPECT_FALSE(logged("CRASH RECOVERY"));
    (void)gc;
    root.child<GameClient>()->free();
    EXPECT_TRUE(ended_well());
}

TEST_F(LastRunTest, NextStartTellsWhatIsKnown) {
    struct Case {
        const char* file;
        bool summary, banner;
    };
    // The clock stands at 1,700,000,000, so the notes are an hour old, except for one of 25 hours,
    // too old for the summary. The banner ignores age but needs an explicit false.
    for (const Case& c : {
             Case{R"({"timestamp": 1699996400.5, "clean_shutdown": false, "last_map": "moor"})", true, true},
             Case{R"({"timestamp": 1699996400, "clean_shutdown": true})", true, false},
             Case{R"({"timestamp": 1699910000, "clean_shutdown": false})", false, true},
             Case{R"({"timestamp": 1699996400})", true, false},
             Case{"[1, 2]", false, false},
             Case{"{", false, false},
         }) {
        user_data.write("lastrun.json", c.file);
        log.clear();
        _check_lastrun_prompt();
        _check_crash_recovery_banner();
        EXPECT_EQ(logged("Lastrun state disponibile"), c.summary) << c.file;
        EXPECT_EQ(logged("CRASH RECOVERY"), c.banner) << c.file;
    }
}

}  // namespace
