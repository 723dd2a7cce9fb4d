#include "engine/core/log.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <array>
#include <cstdio>

namespace {

// Otherwise a live test's verdict would only be seen once the game is closed, or never.
TEST(Log, ALineReachesAPipeAtOnce) {
    std::array<int, 2> pipe_ends = {};
    ASSERT_EQ(pipe2(pipe_ends.data(), O_NONBLOCK), 0);
    std::fflush(stdout);
    const int usual = dup(STDOUT_FILENO);
    dup2(pipe_ends[1], STDOUT_FILENO);
    log_to_console(true);
    log_line("%d sheep", 3);
    std::array<char, 32> text = {};
    const ssize_t read_bytes = read(pipe_ends[0], text.data(), text.size());
    std::fflush(stdout);
    log_to_console(false);
    dup2(usual, STDOUT_FILENO);
    for (const int file : {usual, pipe_ends[0], pipe_ends[1]}) close(file);
    ASSERT_GT(read_bytes, 0);
    EXPECT_EQ(std::string(text.data(), size_t(read_bytes)), "3 sheep\n");
}

}  // namespace
