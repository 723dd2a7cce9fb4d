// What the log holds after the worst ends.
#include <fcntl.h>
#include <signal.h>
#include <sys/stat.h>

#include <thread>

#include "engine/files/last_words.h"
#include "engine/files/log_file.h"
#include "tests/kit/user_data_test.h"

// Must really use up the stack. The address handed on and the addition after the call keep each
// call's own variable alive, so the recursion can't be turned into a loop. Its name is expected at
// the top of the trace.
static int overflow_the_stack(volatile int* previous) {
    volatile int here = *previous + 1;
    return here > 0 ? overflow_the_stack(&here) + here : 0;  // always on, but the compiler can't know
}

namespace {

using LogFileTest = UserDataTest;

// Each round is one run: the watch closes the log at its end, and the next run finds the file. Of
// eight runs six files are left, the current one and five older, the newest of those last in the
// list.
TEST_F(LogFileTest, KeepsTheLogsOfTheLastRuns) {
    for (int run = 0; run < 8; ++run) {
        const LogWatch log_file = log_to_file(user_data.absolute("logs/velmo.log"));
        log_line("run %d", run);
        log_error("broken");
        const double hour = 3600.0 * run;
        // The rounds take moments, so access and modification time are set an hour apart to make
        // the runs distinct.
        const timespec times[2] = {{static_cast<time_t>(hour), 0}, {static_cast<time_t>(hour), 0}};
        utimensat(AT_FDCWD, user_data.absolute("logs/velmo.log").c_str(), times, 0);
    }
    EXPECT_EQ(user_data.read_text("logs/velmo.log"), "run 7\nERROR: broken\n");
    const std::vector<std::string> names = user_data.files_in("logs");
    ASSERT_EQ(names.size(), 6u);
    EXPECT_EQ(user_data.read_text("logs/" + names.back()), "run 6\nERROR: broken\n");
}

// Both threads write the same line, so their order doesn't matter: the file differs from 2000
// whole lines only if one is torn or lost.
TEST_F(LogFileTest, LinesOfThreadsStayWhole) {
    log_watch.reset();  // the test's own list is for one thread
    const LogWatch log_file = log_to_file(user_data.absolute("velmo.log"));
    const auto write_often = [] {
        for (int i = 0; i < 1000; ++i) log_line("%s", std::string(100, 'x'));
    };
    std::thread other(write_often);
    write_often();
    other.join();
    std::string expected;
    for (int i = 0; i < 2000; ++i) expected += std::string(100, 'x') + "\n";
    EXPECT_EQ(user_data.read_text("velmo.log"), expected);
}

TEST_F(LogFileTest, HoldsTheLastWordsOfTheProcess) {
    struct Case {
        const char* words;
        int signal;
        void (*die)();
    };
    const Case cases[] = {
        {"crashed with signal 11\n[0] overflow_the_stack",
         SIGSEGV,
         [] {
             volatile int start = 0;
             overflow_the_stack(&start);
         }},
        {"crashed with signal 8\n[0] ", SIGFPE, [] { raise(SIGFPE); }},
        {"FATAL: nobody caught this\ncrashed with signal 6\n[0] ",
         SIGABRT,
         [] { std::thread([] { throw std::runtime_error("nobody caught this"); }).join(); }},
    };
    for (const Case& test : cases) {
        const std::string path = user_data.absolute("velmo.log");
        const auto crash = [&] {
            // Kept open until the process dies, so its destructor isn't what brings the last words
            // to the file.
            const LogWatch log_file = log_to_file(path);
            for (const int number : {SIGSEGV, SIGFPE, SIGABRT}) signal(number, SIG_DFL);  // a sanitiser has its own
            write_last_words_to(path);
            write_last_words_to(user_data.absolute("trace.log"));
            catch_fatal_signals();
            test.die();
        };
        // The crash happens in a child process, so the test itself survives and can read the files
        // that were left behind.
        EXPECT_EXIT(crash(), testing::KilledBySignal(test.signal), "crashed with signal");
        EXPECT_NE(user_data.read_text("velmo.log").find(test.words), std::string::npos)
            << user_data.read_text("velmo.log");
    }
    // One file for all three crashes: each must add to it and keep what the ones before have
    // written.
    const std::string trace = user_data.read_text("trace.log");
    for (const char* number : {"11", "8", "6"})
        EXPECT_NE(trace.find(std::string("crashed with signal ") + number), std::string::npos);
}

}  // namespace
