/*
 * Checks the form of log lines: bracketed category, line breaks turned to spaces, and % forms
 * filled only when arguments come along.
 */
#include "src/Services/logger.h"

#include "tests/kit/game_test.h"

namespace {

class LoggerTest : public GameTest {};

TEST_F(LoggerTest, PutsTheCategoryBeforeTheMessage) {
    Logger::net("100%% %d\nend ");
    Logger::error("");
    Logger::shop("START (size=%d)", 40);
    EXPECT_EQ(log, (std::vector<std::string>{"[Net] 100%% %d end ", "[ERROR] ", "[Shop] START (size=40)"}));
}

}  // namespace
