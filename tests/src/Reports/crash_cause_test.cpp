// Why a run broke off, as its log or the system tells it.
#include "src/Reports/crash_cause.h"

#include "src/Reports/android_exits.h"
#include "tests/kit/game_test.h"

namespace {

using Texts = std::vector<std::string>;

// The text of a log goes in; a code, a message and the lines that follow the cause come out.
TEST(CrashCauseTest, IsReadFromTheEndOfTheLog) {
    struct Case {
        const char* log;
        const char* code;
        const char* message;
        Texts stack = {};
    };
    // Times at the start of a line are dropped, rulers and blank lines are left out of the stack.
    // A FATAL line before a signal is joined to the message by a bar, and if it speaks of memory
    // it also replaces the signal's code. An error followed by 15 more lines is too old to be the
    // cause; then the last line is quoted instead.
    const Case cases[] = {
        {"12.25 crashed with signal 11\n[0] Shop::buy\n=====\n \n[1] main\nERROR: later",
         "SIGNAL_11",
         "crashed with signal 11",
         {"[0] Shop::buy", "[1] main", "ERROR: later"}},
        {"0.10 FATAL: nobody caught this\n0.10 Crashed with signal 6\n[0] abort",
         "SIGNAL_6",
         "Crashed with signal 6 | FATAL: nobody caught this",
         {"[0] abort"}},
        {"FATAL: out of memory\ncrashed with signal 6",
         "OUT_OF_MEMORY",
         "crashed with signal 6 | FATAL: out of memory"},
        {"FATAL: it ends\n[0] here", "FATAL", "FATAL: it ends", {"[0] here"}},
        {"texture: Out Of Memory \nand on", "OUT_OF_MEMORY", "texture: Out Of Memory"},
        {"1.00 SCRIPT ERROR: no item\n[0] use\n2.00 on it goes\n",
         "ULTIMO_ERRORE",
         "SCRIPT ERROR: no item",
         {"[0] use", "on it goes"}},
        {"ERROR: long ago\n1\n2\n3\n4\n5\n6\n7\n8\n9\n10\n11\n12\n13\n14\n15\n",
         "CHIUSURA_ANOMALA",
         "La sessione precedente si e' chiusa senza passare dall'uscita (ultima riga del log: 15)"},
        {"",
         "CHIUSURA_ANOMALA",
         "La sessione precedente si e' chiusa senza passare dall'uscita (ultima riga del log: )"},
    };
    for (const Case& test : cases) {
        const CrashCause cause = cause_in(test.log);
        EXPECT_EQ(cause.code, test.code) << test.log;
        EXPECT_EQ(cause.message, test.message);
        EXPECT_EQ(cause.stack, test.stack) << test.log;
    }
}

// Needed for the platform, which the tests replace with answers of their own.
struct AndroidExitsTest : GameTest {};

TEST_F(AndroidExitsTest, AreReadInTheFormThatTheSystemGives) {
    // The bytes below 32 stand between the readable pieces. Abort is a literal of its own because
    // A and b are hex digits and would be read as part of the escape before them. Of the pieces
    // just the library and the symbol are kept.
    const std::string trace = std::string("\x01libgame.so\x02hello there\x03_ZN4Shop\x04") + "Abort\x05 SIGSEGV";
    platform.system = "Android";
    platform.earlier_exits = [&](int, int) {
        // The first way to get exits: as separate values. 2048 becomes 2 MB, and the time in
        // milliseconds, 1700000000123, loses its last three digits to become seconds.
        return EarlierExits{.exits = {{4711, 5, 11, 100, 2048, 4096, 1700000000123, "crash", trace}}, .count = 1};
    };
    const Json exit = android_exits(4711, 1).uscite.at(0);
    EXPECT_EQ(exit.get("motivo", ""), "CRASH_NATIVE");
    EXPECT_EQ(exit.get("pss_mb", 0), 2);
    EXPECT_EQ(exit.get("quando", i64(0)), 1700000000);
    EXPECT_EQ(exit["traccia"].as(Texts()), Texts({"libgame.so", "_ZN4Shop"}));

    // The second way: no values, just the system's own text, which has to be taken apart.
    platform.earlier_exits = [](int, int) {
        return EarlierExits{
            .count = 2,
            .text =
                "[ApplicationExitInfo(timestamp=1 pid=12 realUid=3 reason=10 (USER REQUESTED) status=-1 importance=400 "
                "description=swiped away state=empty trace=null), ApplicationExitInfo(pid=13 reason=99)]"};
    };
    const std::vector<Json> read = android_exits(0, 5).uscite;
    ASSERT_EQ(read.size(), 2u);
    EXPECT_EQ(read[0].get("pid", 0), 12);
    EXPECT_EQ(read[0].get("motivo", ""), "USER_REQUESTED");
    EXPECT_EQ(read[0].get("stato", 0), -1);
    // The description contains a space, so it can't end at the first one; it goes on up to the
    // next key.
    EXPECT_EQ(read[0].get("descrizione", ""), "swiped away");
    // A reason without a known name stays a number, and a missing importance reads as -1.
    EXPECT_EQ(read[1].get("motivo", ""), "99");
    EXPECT_EQ(read[1].get("importanza", 0), -1);

    // If the system gives nothing, its complaint is handed on unchanged.
    platform.earlier_exits = [](int, int) { return EarlierExits{.problem = "getActivity() -> nil"}; };
    EXPECT_EQ(android_exits(1, 1).problem, "getActivity() -> nil");
}

}  // namespace
