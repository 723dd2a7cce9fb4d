// Which errors are worth a report.
#include "src/Reports/error_batches.h"

#include "src/Reports/own_work.h"
#include "tests/kit/user_data_test.h"

namespace {

class ErrorBatchesTest : public UserDataTest {
protected:
    // The place becomes frame 0 of the backtrace and main stays frame 1, so a test can vary text
    // and place separately.
    void fail(const std::string& text, const std::string& place = "Shop::buy (shop.cpp:12)", int times = 1) {
        for (int i = 0; i < times; ++i)
            errors.hear({.kind = LogEntry::script, .text = text, .backtrace = "[0] " + place + "\n[1] main\n"});
    }
    // How often each came, and in brackets how often before that without a report: "3 1(2)".
    std::string next() {
        // Each call uses up the batch, so it counts only what came since the last one. No batch
        // gives an empty string.
        const auto batch = errors.next(cfg);
        if (!batch) return "";
        std::string counts;
        for (const Json& group : batch->errori) {
            counts += (counts.empty() ? "" : " ") + group.get("volte", "");
            const std::string quiet = group.get("volte_non_segnalate_prima", "");
            if (!quiet.empty()) counts += "(" + quiet + ")";
        }
        return counts;
    }

    ErrorBatches errors;
    CrashReportConfig cfg;
};

TEST_F(ErrorBatchesTest, TheSameErrorCountsOnce) {
    fail("no item 5", "Shop::buy (shop.cpp:12)", 100);
    fail("no item 77");
    fail("no item 5", "Shop::buy (shop.cpp:13)");
    EXPECT_EQ(next(), "101 1");
    EXPECT_EQ(next(), "");
}

TEST_F(ErrorBatchesTest, EveryPlaceCountsByItself) {
    const LogWatch watch = watch_log([this](const LogEntry& entry) { errors.hear(entry); });
    const Ref<Node> nobody;
    const std::vector<int> none;
    // The four calls stand on lines of their own, so they differ by place even where their texts
    // are alike.
    for (int i = 0; i < 2; ++i) {
        guarded([&] { nobody->free(); });
        guarded([&] { (*nobody).free(); });
        guarded([&] { log_line("%d", none.at(0)); });
        guarded([&] { log_line("%d", none.at(1)); });
    }
    EXPECT_EQ(next(), "2 2 2 2");
}

TEST_F(ErrorBatchesTest, NobodyHearsOfItAgainAndAgain) {
    cfg.max_errori_report = 2;
    double day = 0;
    platform.unix_time = [&day] { return 1.7e9 + day * 86400; };
    // Three reports in a row tell of the same error. The fourth and fifth time it is only counted.
    for (int i = 0; i < 5; ++i) {
        fail("broken");
        EXPECT_EQ(next(), i < 3 ? "1" : "");
    }
    day = 1;
    // Two groups fill a report, so "broken" is left out a third time, and the next report tells
    // 1(3).
    for (const char* text : {"a", "b", "broken"}) fail(text);
    EXPECT_EQ(next(), "1 1");
    fail("broken");
    EXPECT_EQ(next(), "1(3)");

    cfg.max_report_sessione = 5;  // as many as there were
    fail("c");
    EXPECT_EQ(next(), "");
}

TEST_F(ErrorBatchesTest, LeavesOutWhatIsntWanted) {
    cfg.ignora = {"harmless", "shop.cpp"};
    errors.hear({.kind = LogEntry::error, .text = "a harmless one"});
    errors.hear({.kind = LogEntry::error, .text = "x", .file = "src/shop.cpp"});
    errors.hear({.kind = LogEntry::warning, .text = "x"});
    errors.hear({.text = "a line"});
    {
        // Errors heard while this object lives are left out, so the braces must close before
        // anything else is tried.
        const OwnWork own;
        errors.hear({.kind = LogEntry::error, .text = "the reports' own"});
    }
    EXPECT_EQ(next(), "");
    cfg.avvisi = true;
    errors.hear({.kind = LogEntry::warning, .text = "password: x1y2z3 is wrong"});
    const auto batch = errors.next(cfg);
    ASSERT_TRUE(batch);
    EXPECT_EQ(batch->code_name, "ENGINE_ERROR");
    // In this message the letter y stands only in the password, so finding it would mean that a
    // piece got through.
    EXPECT_EQ(batch->errori[0].to_text().find("y"), std::string::npos) << batch->errori[0].to_text();
}

TEST_F(ErrorBatchesTest, AFloodIsCounted) {
    for (int i = 0; i < 310; ++i) fail("again", "f (a.cpp:1)");
    // Between two reports 300 errors are held, and of 310 the other 10 are only counted.
    EXPECT_EQ(errors.next(cfg)->lost, 10);
}

}  // namespace
