// What a run writes down about itself while it goes on, or doesn't.
#include "src/Reports/run_watch.h"

#include <atomic>

#include "engine/text/split.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/log_excerpts.h"
#include "tests/kit/user_data_test.h"

namespace {

// The watch looks from a thread of its own. Here the clock and the waiting between two looks are
// replaced, so that it looks exactly when a test wants it to, at a time the test has set.
class RunWatchTest : public UserDataTest {
protected:
    RunWatchTest() {
        platform.microseconds = [this] { return now_ms * 1000; };
        platform.stopped_within = [this](const std::stop_token& stop, double) {
            // The count goes up when a look is done, and the thread then stays here until the test
            // wants another. With looks at 1 and wanted_looks raised to 1 it goes on, comes back
            // as 2 and waits again.
            ++looks;
            while (!stop.stop_requested() && looks > wanted_looks) platform.sleep(0.0002);
            return stop.stop_requested();
        };
        watch.start(1234);
        watch.set_place("in the village");
        finish_look();
    }
    void finish_look() const {
        while (looks <= wanted_looks) platform.sleep(0.0002);
    }
    void look_after(i64 milliseconds) {
        // The time must be set before the look is asked for, or the thread could still see the old
        // one.
        now_ms += milliseconds;
        ++wanted_looks;
        finish_look();
    }
    std::vector<std::string> trace() const {
        const std::string text = user_data.read_text(LogExcerpts::trace_of(platform.process_id));
        // The file ends with a line break, so the last element is empty.
        std::vector<std::string> lines;
        for (const std::string_view line : split(text, '\n')) lines.emplace_back(line);
        return lines;
    }
    Json freeze() const { return CrashFiles::read(RunWatch::freeze_record_of(platform.process_id)); }

    std::atomic<i64> now_ms = 1000;
    std::atomic<int> looks = 0, wanted_looks = 0;
    // Declared last and so destroyed first, while the numbers its thread reads still exist.
    RunWatch watch;
};

TEST_F(RunWatchTest, TellsWhereTheGameStandsStill) {
    // The clock began at 1000 ms. Standing still for 1.9 s is not yet told, but at 3100 ms it is
    // 2.1 s and gets a record.
    look_after(1900);
    EXPECT_EQ(freeze().size(), 0u);
    watch.hear({.text = "the last line"});
    look_after(200);
    EXPECT_EQ(freeze().get("inizio", 0), 1234);
    EXPECT_TRUE(freeze().get("in_corso", false));
    EXPECT_EQ(freeze().get("fermo_s", 0.0), 2.1);
    EXPECT_EQ(freeze().get("dove", ""), "in the village");
    look_after(500);
    EXPECT_EQ(freeze().get("fermo_s", 0.0), 2.1);  // told once a second
    look_after(500);
    EXPECT_EQ(freeze().get("fermo_s", 0.0), 3.1);

    watch.beat();
    // No time passes here; the look only lets the watch notice the beat.
    look_after(0);
    EXPECT_FALSE(freeze().get("in_corso", true));
    EXPECT_EQ(freeze().get("fermo_max_s", 0.0), 3.1);
    EXPECT_TRUE(freeze()["fermo_s"].is_null());
    watch.set_paused(true);
    // Ten minutes of pause don't count as standing still, neither during the pause nor right after
    // it.
    look_after(600'000);
    watch.set_paused(false);
    look_after(100);
    watch.stop();
    const std::vector<std::string> expected = {
        "#sessione 1234 " + platform.system,
        "2.90 the last line",
        "3.10 [guardia] gioco fermo da 2.1 s (in the village)",
        "4.10 [guardia] gioco fermo da 3.1 s (in the village)",
        "4.10 [guardia] gioco ripreso dopo 3.1 s (in the village)",
        "604.20 [guardia] uscita",
        ""};
    EXPECT_EQ(trace(), expected);
}

TEST_F(RunWatchTest, KeepsTheLogWithinBounds) {
    for (int i = 0; i < 5000; ++i) watch.hear({.text = "line " + std::to_string(i) + "  "});
    watch.hear({.text = "  \n"});
    look_after(0);
    const std::vector<std::string> lines = trace();
    // The first line, 4000 lines kept, the line about the 1000 lost and the empty end make 4003.
    // The blank line heard last is neither kept nor counted as lost.
    ASSERT_EQ(lines.size(), 4003u);
    EXPECT_EQ(lines[4000], "1.00 line 3999");
    EXPECT_EQ(lines[4001], "[guardia] 1000 righe perse (troppe in 250 ms)");

    // Each line is cut to 1000 characters, and 1100 of them are too much for one file: the full
    // one is put aside and a new one begins, marked as a continuation.
    for (int i = 0; i < 1100; ++i) watch.hear({.text = std::string(1500, 'x')});
    look_after(0);
    EXPECT_EQ(trace()[0], "#sessione 1234 " + platform.system + " (continua)");
    const std::string older = user_data.read_text(LogExcerpts::older_trace_of(platform.process_id));
    EXPECT_TRUE(older.ends_with("\n1.00 " + std::string(1000, 'x') + "\n"));
}

}  // namespace
