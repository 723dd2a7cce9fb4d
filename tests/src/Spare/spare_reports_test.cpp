// What stands ready for developers and for those who want to help them.
#include "engine/files/settings.h"
#include "src/Spare/error_log_panel.h"
#include "src/Spare/telemetry_reporter.h"
#include "tests/kit/report_server.h"
#include "tests/kit/user_data_test.h"

namespace {

using SpareReportsTest = UserDataTest;

TEST_F(SpareReportsTest, ThePanelListsTheLastFiftyWhenItOpens) {
    // The log belongs to the class and not to a panel, so entries from before have to go first.
    ErrorLogPanel::clear_log();
    auto& panel = root.add<ErrorLogPanel>();
    const auto toggle = [&] {
        the_tree.input.key({.key = Key::f2});
        the_tree.input.key({.key = Key::f2, .pressed = false});
        frame();
    };
    const auto lines = [&] { return panel.descendants<Label>().size() - 1; };  // without the title
    // Of notes 0 to 50 the oldest is left out. The title is label 0, so label 1 holds note 1.
    for (int i = 0; i < 51; ++i) ErrorLogPanel::report_info("note " + std::to_string(i));
    toggle();
    EXPECT_EQ(lines(), 50u);
    EXPECT_TRUE(panel.descendants<Label>()[1]->text->ends_with("INFO: note 1"));
    // Infos stay in the panel's own list, while errors also reach the general log, as the end
    // shows.
    EXPECT_FALSE(logged("note"));
    ErrorLogPanel::clear_log();
    ErrorLogPanel::report_error("broken");
    // An open panel keeps the lines it had when it opened. It has to be closed and opened again to
    // show the single new entry.
    EXPECT_EQ(lines(), 50u);
    toggle();
    toggle();
    EXPECT_EQ(lines(), 1u);
    EXPECT_TRUE(logged("ERROR: broken"));
}

TEST_F(SpareReportsTest, FiguresOnlyLeaveWithThePlayersConsent) {
    ReportServer server;
    auto& reporter = root.add<TelemetryReporter>();
    reporter.report_endpoint = server.url();
    // Without consent the task is over at once, and the server must end up with just the later
    // report.
    EXPECT_TRUE(reporter.send_report().done());
    // The first sample is 1000 and the other 300 are 60. Just the last 300 count, for with all of
    // them the average would be about 63.
    for (int i = 0; i < 301; ++i) reporter.record_fps_sample(i ? 60 : 1000);
    reporter.record_crash();
    reporter.enable_opt_in();
    const Task sent = reporter.send_report();
    // The report needs both real time for the server and frames to move the task on.
    while (!sent.done()) {
        platform.sleep(0.002);
        frame();
    }
    const std::vector<ReceivedReport> received = server.received();
    ASSERT_EQ(received.size(), 1u);
    EXPECT_EQ(received[0].report.get("avg_fps", 0.0), 60);
    EXPECT_EQ(received[0].report.get("crash_count", 0), 1);

    // Consent is kept in the file, so a new reporter knows of it. Saving without samples must not
    // overwrite the last average.
    EXPECT_TRUE(TelemetryReporter().opted_in());
    TelemetryReporter().save();  // it has no figures of its own
    EXPECT_EQ(Settings("telemetry.cfg").get("stats", "last_session_avg_fps", 0.0), 60);
}

}  // namespace
