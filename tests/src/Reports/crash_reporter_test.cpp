// From a fault to the report that those who make the game receive.
#include "src/Reports/crash_reporter.h"

#include "engine/data/text_forms.h"
#include "engine/files/log_file.h"
#include "engine/text/utf8.h"
#include "src/Network/build_settings.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/log_excerpts.h"
#include "src/Reports/sessione_guardia.h"
#include "tests/kit/report_server.h"
#include "tests/kit/user_data_test.h"

namespace {

using Texts = std::vector<std::string>;

// Plays several runs of the game within one process: start() opens a run, end() closes it in
// order, break_off() leaves the record of one that was cut short. The next start() judges that
// record and puts a report in the queue, which a server inside the test may then receive. Most
// checks read the queued files or what the server got.
class CrashReporterTest : public UserDataTest {
protected:
    CrashReporterTest() {
        stop_clock();
        platform.arguments = {"--crash-url=" + server.url()};
        // Replaces the waits between attempts. The wanted seconds are ignored and a thousandth is
        // slept instead, so retries come quickly, while a request to stop is still noticed.
        platform.stopped_within = [](const std::stop_token& stop, double) {
            platform.sleep(0.001);
            return stop.stop_requested();
        };
    }

    CrashReporter& start() {
        // Ends the previous run first, so there is one guard and one reporter at a time. The guard
        // is named before the reporter.
        end();
        the_tree.add_services<SessioneGuardia, CrashReporter>();
        return *(reporter = root.child<CrashReporter>());
    }
    void end() {
        if (auto* guard = root.child<SessioneGuardia>()) guard->free();
        if (reporter) reporter->free();
        frame();
    }
    // What a run leaves that broke off.
    void break_off(const std::function<void()>& before = {}) {
        start();
        if (before) before();
        // Copied while the run is still open. Whatever end() writes when it closes the run in
        // order is then overwritten with this copy, and the next start finds a run that never
        // ended.
        const std::string record = user_data.read_text(CrashFiles::SESSION);
        end();
        user_data.write(CrashFiles::SESSION, record);
    }

    std::vector<Json> queued() const {
        std::vector<Json> reports;
        for (const std::string& name : ReportQueue::files())
            reports.push_back(parse_json(user_data.read_text(CrashFiles::QUEUE + name)).value);
        return reports;
    }
    Texts codes() const {
        Texts found;
        for (const Json& report : queued()) found.push_back(report["exception"].get("code_name", ""));
        return found;
    }
    // Lets frames go by until something has happened that may depend on the server. The limit is
    // in real time, because the game's clock is stopped.
    void until(const std::function<bool()>& reached) {
        const auto latest = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!reached()) {
            // On failure this leaves just until(); the test that called it goes on.
            ASSERT_LT(std::chrono::steady_clock::now(), latest);
            platform.sleep(0.002);
            frame();
        }
    }

    ReportServer server;
    Ref<CrashReporter> reporter;
};

TEST_F(CrashReporterTest, ARunThatBrokeOffIsReportedOnce) {
    // Without an address nothing is sent, so the report stays in the queue to be looked at.
    platform.arguments = {};
    break_off([this] { reporter->fase_caricamento("village: piazzo 3/20", true); });
    start();
    ASSERT_EQ(codes(), Texts({"CHIUSURA_ANOMALA"}));
    const Json report = queued()[0];
    EXPECT_EQ(report.get("type", ""), "crash");
    EXPECT_TRUE(
        report["exception"].get("message", "").find(" | ultima fase: village: piazzo 3/20") != std::string::npos
    );
    EXPECT_EQ(report["game_state"].get("caricamento", ""), "village: piazzo 3/20");
    EXPECT_TRUE(report["sessione_chiusa"]["stato"].is_null());
    EXPECT_TRUE(logged(" - invio spento (sorgenti: -- --crash-report)"));
    // The run before this one was ended in order by start(), and the broken one has been dealt
    // with, so no second report may appear.
    start();
    EXPECT_EQ(queued().size(), 1u);
}

TEST_F(CrashReporterTest, OnlyARunThatBrokeOffCounts) {
    struct Case {
        const char* what;
        std::string record;
        size_t reports;
    };
    // A pause, an orderly end or a record with another base version gives no report. An empty
    // record or one full of zero bytes does count, since a power cut leaves such files. In the
    // damaged one, the last sign minus the beginning would be 5 - (-9223372036854775808), which
    // doesn't fit in an i64.
    const Case cases[] = {
        {"ended in order", R"({"stato": "chiusa", "inizio": 5, "pid": 1})", 0},
        {"killed in the background", R"({"stato": "in_pausa", "inizio": 5})", 0},
        {"ended by an update", R"({"stato": "aperta", "inizio": 5, "versione_base": {"apk": 3}})", 0},
        {"the machine has started anew, and another program has its number", R"({"stato": "aperta", "pid": 1})", 1},
        {"its times are damaged", R"({"stato": "aperta", "inizio": -9223372036854775808, "ultimo_segno": 5})", 1},
        {"the power was cut", "", 1},
        {"the power was cut while it was written", std::string(200, '\0'), 1},
    };
    for (const Case& test : cases) {
        // Has to come before the record is written, or the old run's closing would replace it.
        end();
        // Cases count their reports from zero, so what the last one queued has to go.
        for (const std::string& name : ReportQueue::files()) user_data.remove(CrashFiles::QUEUE + name);
        user_data.write(CrashFiles::SESSION, test.record);
        start();
        EXPECT_EQ(queued().size(), test.reports) << test.what;
    }

    end();
    const FileLock another_client(CrashFiles::FOLDER + "in_use.lock");
    // The held lock stands for a second client. The same kind of record gave a report above; now
    // its run counts as alive.
    another_client.share();
    user_data.write(CrashFiles::SESSION, R"({"stato": "aperta", "pid": 1})");
    // The last case left its report in the queue, so the count is compared and not expected to be
    // 0.
    const size_t before = queued().size();
    start();
    EXPECT_EQ(queued().size(), before) << "it still runs";
}

TEST_F(CrashReporterTest, TellsWhereTheRunStoodStillAndWhatItsLogsSay) {
    i64 inizio = 0;
    // The beginning identifies a run. It is noted while the run lives, because the trace and the
    // freeze record below must carry the same value to be taken as this run's.
    break_off([&] { inizio = root.child<SessioneGuardia>()->inizio(); });
    const auto leave = [&](const std::string& trace, const std::string& log, i64 freeze_of) {
        // Both runs share the test's process, so its id names the files of the broken run as well.
        user_data.write(LogExcerpts::trace_of(platform.process_id), trace);
        user_data.write("logs/velmo2027.log", log);
        const Json freeze = {
            {"inizio", freeze_of},
            {"in_corso", true},
            {"fermo_s", 8.1},
            {"dove", "here"},
            {"ultima_riga", "pass: x1"}};
        CrashFiles::write(RunWatch::freeze_record_of(platform.process_id), freeze);
    };
    // Kept for the second half, as the first start uses up the record on the disk.
    const std::string record = user_data.read_text(CrashFiles::SESSION), head = LogExcerpts::trace_head(inizio) + "x\n";

    leave(head + "1.00 [guardia] still\n1.00 chat\n", "", inizio);
    start();
    Json report = queued().back();
    EXPECT_EQ(report["exception"].get("code_name", ""), "GIOCO_FERMO");
    EXPECT_TRUE(
        report["exception"].get("message", "").starts_with("gioco fermo da 8.1 s quando e' stato chiuso (here) | ")
    );
    // The last line was "pass: x1"; what follows such a word is masked before it enters a report.
    EXPECT_EQ(report["blocco"].get("ultima_riga", ""), "pass: ***");
    // The guard's line is kept, while the chat line and the head of the trace are left out.
    EXPECT_EQ(as_text(*from_base64(report["logs"].get("traccia_eventi", ""))), "1.00 [guardia] still");

    // The trace didn't get the very last words, and the freeze was another run's.
    end();
    user_data.write(CrashFiles::SESSION, record);
    // The trace stops at the FATAL line, but the log goes on to the signal and the stack, so the
    // log decides. A beginning that differs by 1 is enough to make the freeze another run's.
    leave(head + "1.00 FATAL: why\n", "FATAL: why\ncrashed with signal 6\n[0] f (a.cpp:1)\n", inizio - 1);
    start();
    report = queued().back();
    EXPECT_EQ(report["exception"].get("code_name", ""), "SIGNAL_6");
    EXPECT_EQ(report["stack_trace"][0].as(""), "[0] f (a.cpp:1)");
    EXPECT_TRUE(report["blocco"].is_null());
    EXPECT_EQ(report.get("file_log_precedente", ""), "velmo2027.log");
}

TEST_F(CrashReporterTest, OnAPhoneThePlayerMayEndItAtAnyTime) {
    platform.system = "Android";
    int reason = 10;
    // Takes reason by reference, so that the later change to 3 reaches the next question. The exit
    // carries the test's own process id, by which it fits the record.
    platform.earlier_exits = [&](int, int) {
        return EarlierExits{.exits = {{.process_id = platform.process_id, .reason = reason}}, .count = 1};
    };
    break_off();
    start();
    // An exit with reason 10 is the player's own doing: no report, but it is noted in a file of
    // its own.
    EXPECT_EQ(queued().size(), 0u);
    EXPECT_EQ(CrashFiles::read("crash/uscite_utente.json")["uscite"].size(), 1u);
    reason = 3;
    break_off();
    start();
    EXPECT_EQ(codes(), Texts({"ANDROID_LOW_MEMORY"}));
}

TEST_F(CrashReporterTest, ErrorsOfTheGameAreSent) {
    // The tail of this file goes into the report, so the log must be written to it before the
    // error happens.
    const LogWatch log_file = log_to_file(user_data.absolute(LogExcerpts::ENGINE_LOG));
    start();
    const Ref<Node> nobody;
    // The same error twice makes one entry with a count of 2, not two entries.
    for (int i = 0; i < 2; ++i) guarded([&] { nobody->free(); });
    std::vector<ReceivedReport> received;
    // The reports are stored from within the condition, so those that ended the wait are the ones
    // examined below.
    until([&] { return !(received = server.received()).empty(); });
    const Json& report = received[0].report;
    EXPECT_EQ(report.get("type", ""), "script_error");
    EXPECT_EQ(report["errori"][0].get("volte", 0), 2);
    EXPECT_GT(report["stack_trace"].size(), 0u);
    const std::string log(as_text(*from_base64(report["logs"].get("velmo_log_tail", ""))));
    EXPECT_NE(log.find("SCRIPT ERROR: used a Node that is gone"), std::string::npos);
    const std::string& head = received[0].head;
    EXPECT_TRUE(head.starts_with("POST /api/crash-report HTTP/1.1\r\n"));
    for (const char* line : {"Content-Type: application/json", "User-Agent: QuenmarWorld-Mobile/3"})
        EXPECT_NE(head.find(std::string(line) + "\r\n"), std::string::npos) << head;
    // A report leaves the queue once the server has taken it.
    until([&] { return queued().empty(); });

    log_error("in the last moment");
    // Ending at once leaves no time to send, so the error must reach the queue on the way out.
    end();
    EXPECT_EQ(codes(), Texts({"ENGINE_ERROR"}));  // for the next run to send
}

TEST_F(CrashReporterTest, ReportsAreUtf8WhateverTheyTell) {
    platform.arguments = {};
    start();
    // A lone E9 byte is Latin-1 and not valid UTF-8. It comes in by two ways: through the log, and
    // through a player's own words.
    log_error("can't read caf\xE9.png");
    reporter->segnala({.categoria = "altro", .descrizione = "caf\xE9"}, {});
    end();
    ASSERT_EQ(ReportQueue::files().size(), 2u);
    for (const std::string& name : ReportQueue::files()) {
        const std::string text = user_data.read_text(CrashFiles::QUEUE + name);
        // Reading the text into code points and writing it again changes it if any byte was
        // invalid.
        EXPECT_EQ(text, to_utf8(to_code_points(text)));
    }
}

TEST_F(CrashReporterTest, WhatNobodyTakesIsTriedAgain) {
    const auto fill = [](int count) {
        for (int i = 0; i < count; ++i) ReportQueue::add({{"type", "crash"}, {"i", i}}, {});
    };
    // The queue holds 30, so the two oldest, 0 and 1, are dropped and 2 is sent first.
    fill(32);  // two too many
    // 400 is final and drops report 2, 200 takes report 3, 503 keeps report 4 for later: 30 - 2 =
    // 28 remain. The empty answer is a failure of the network, after which the attempts go on.
    server.answer({"400 ", "200 ", "503 ", "", "200 "});
    start();
    until([&] { return logged("invio non riuscito (HTTP 503)"); });
    EXPECT_EQ(queued().size(), 28u);
    Texts order;
    for (const ReceivedReport& each : server.received()) order.push_back(each.report.get("i", ""));
    EXPECT_EQ(order, Texts({"2", "3", "4"}));
    const double failed_at = now();
    until([&] { return logged("invio non riuscito (rete)"); });
    // After a failure the next attempt waits; more than 50 seconds of game time lie between the
    // two.
    EXPECT_GT(now() - failed_at, 50);
    until([&] { return queued().empty(); });
}

TEST_F(CrashReporterTest, GoesToTheFirstWhoTakesIt) {
    // Neither a 503 nor a 403 ends the search: the next address is tried.
    ReportServer tired({"503 "}), shut({"403 "});
    // Cuts the five letters of "https" off the url and puts "http" there, which gives the same
    // address without encryption.
    const std::string plain = "http" + server.url().substr(5);
    const Texts addresses = {plain, "nowhere", tired.url(), shut.url(), server.url()};
    // da_sorgenti permits sending although no argument asks for it.
    user_data.write("crash/config.json", Json{{"url", addresses}, {"da_sorgenti", true}}.to_text());
    platform.arguments = {};
    ReportQueue::add({{"type", "crash"}}, {});
    start();
    until([&] { return queued().empty() && logged(" -> " + server.url() + " HTTP 200"); });
    // One for each of the three servers. The plain address and the one that isn't a url add
    // nothing.
    EXPECT_EQ(tired.received().size() + shut.received().size() + server.received().size(), 3u);
}

TEST_F(CrashReporterTest, NothingLeavesBeforeItMay) {
    // With the build's own address gone, what a case gives is the sole source.
    build_settings.reports.url = "";
    const std::string own = server.url();
    struct Case {
        Texts arguments;
        std::string config, url_file;
        bool sends;
    };
    // An address in the config needs --crash-report as well; one in url.txt or in --crash-url is
    // enough by itself. An attivo of false in the config outweighs even the argument. Of two
    // --crash-url the unusable x doesn't keep the good one from counting. In the config, an
    // address may be a text or an object with a url.
    const Case cases[] = {
        {{}, "", "", false},
        {{"--crash-report"}, "", "", false},  // there is no address
        {{}, R"({"url": [")" + own + R"("]})", "", false},
        {{"--crash-report"}, R"({"url": [{"url": ")" + own + R"("}]})", "", true},
        {{}, "", " " + own + "\n", true},
        {{"--crash-url=" + own}, R"({"attivo": false})", "", false},
        {{"--crash-url=x", "--crash-url=" + own}, "", "y", true},
    };
    for (const Case& test : cases) {
        // Both files are written even when empty, so nothing is left over from the previous case.
        user_data.write("crash/config.json", test.config);
        user_data.write("crash/url.txt", test.url_file);
        platform.arguments = test.arguments;
        EXPECT_EQ(start().attivo(), test.sends) << testing::PrintToString(test.arguments) << test.config;
    }
}

TEST_F(CrashReporterTest, APlayerHearsWhatBecameOfHisReport) {
    struct Case {
        const char* answer;
        const char* outcome;
        size_t queued;
    };
    // A 429 with 600 seconds to wait is a limit and the report is dropped; with 60 it is queued.
    // No answer at all queues it too, with code 0. A 400 drops it. An answer of 200 that can't be
    // read still counts as success, with number 0.
    const Case cases[] = {
        {R"(200 {"numero": 42})", R"({"codice":200,"numero":42,"stato":"ok"})", 0},
        {"200 thanks", R"({"codice":200,"numero":0,"stato":"ok"})", 0},
        {R"(429 {"retry_after": 600})", R"({"codice":429,"stato":"limite"})", 0},
        {R"(429 {"retry_after": 60})", R"({"codice":429,"stato":"in_coda"})", 1},
        {"400 {}", R"({"codice":400,"stato":"errore"})", 0},
        {"", R"({"codice":0,"stato":"in_coda"})", 1},
    };
    for (const Case& test : cases) {
        server.answer({test.answer});
        start();
        Texts outcomes;
        const auto hear = [&](const ReportOutcome& outcome) {
            // Sorted keys make the text the same whatever order the fields were added in.
            outcomes.push_back(outcome.as_json().to_text({.sorted = true}));
        };
        const std::string text = "  write to me@mail.example " + std::string(3000, 'x');
        reporter->segnala({.categoria = "mappe", .descrizione = text, .foto = {1, 2, 3}}, {&root, hear});
        // The first is still on its way, so this one is refused at once and its outcome is heard
        // before the first one's.
        reporter->segnala({.categoria = "chat", .descrizione = "another"}, {&root, hear});
        EXPECT_EQ(outcomes, Texts({R"({"codice":0,"stato":"errore"})"}));  // one after the other
        until([&] { return outcomes.size() == 2; });
        EXPECT_EQ(outcomes.back(), test.outcome);
        ASSERT_EQ(queued().size(), test.queued);
        const Json report = server.received().at(0).report;
        // The spaces in front are gone, the mail address is masked, and the text of over 3000
        // characters is cut to 2000.
        EXPECT_TRUE(report["segnalazione"].get("descrizione", "").starts_with("write to ***@*** xxx"));
        EXPECT_EQ(report["segnalazione"].get("descrizione", "").size(), 2000u);
        EXPECT_EQ(report.get("foto", ""), "AQID");
        // Otherwise the next case would begin by sending what this one left.
        for (const std::string& name : ReportQueue::files()) user_data.remove(CrashFiles::QUEUE + name);
    }
}

TEST_F(CrashReporterTest, NeverKeepsTheGameFromEnding) {
    server.answer({"silence"});
    // Keeps the sender busy with a request that isn't finished before the player's own report
    // joins it.
    ReportQueue::add({{"type", "crash"}}, {});
    start();
    until([&] { return server.received().size() == 1; });
    std::string outcome;
    reporter->segnala({.categoria = "chat", .descrizione = "it hangs"}, {&root, [&](const ReportOutcome& told) {
                                                                             outcome = told.stato;
                                                                         }});
    until([&] { return server.received().size() == 1; });
    const auto began = std::chrono::steady_clock::now();
    end();
    // Measured in real time: ending must break off the requests and not wait for them. The
    // player's report is then told as queued, and both files remain for another run.
    EXPECT_LT(std::chrono::steady_clock::now() - began, std::chrono::seconds(3));
    EXPECT_EQ(outcome, "in_coda");
    EXPECT_EQ(queued().size(), 2u);
}

TEST_F(CrashReporterTest, LongReportsLoseWhatIsOldest) {
    const std::string log(300'000, 'x');
    // As base64 the long log takes 400004 characters, more than the 320 KB, or 327680, allowed
    // below. It has to be cut at its beginning so that "end" survives, while the short one stays
    // whole.
    const Json crash = {{"type", "crash"}, {"logs", {{"a", to_base64(as_bytes(log + "end"))}, {"b", "c2hvcnQ="}}}};
    ReportQueue::add(crash, {});
    // A player's photo isn't shortened, though its 600000 characters are far above that size.
    ReportQueue::add({{"type", "segnalazione"}, {"foto", log + log}}, {});
    // Nine errors of 100000 characters are too much; two remain, and errori_tagliati says that
    // some were left out.
    Json errors = {{"type", "engine_error"}, {"errori", std::vector<std::string>(9, std::string(100'000, 'e'))}};
    ReportQueue::add(errors, {});
    const std::vector<Json> reports = queued();
    ASSERT_EQ(reports.size(), 3u);
    EXPECT_TRUE(as_text(*from_base64(reports[0]["logs"].get("a", ""))).ends_with("xend"));
    EXPECT_LT(reports[0].to_text().size(), 320u * 1024);
    EXPECT_EQ(reports[0]["logs"].get("b", ""), "c2hvcnQ=");
    EXPECT_EQ(reports[1].get("foto", "").size(), 600'000u);
    EXPECT_EQ(reports[2]["errori"].size(), 2u);
    EXPECT_TRUE(reports[2].get("errori_tagliati", false));
}

}  // namespace
