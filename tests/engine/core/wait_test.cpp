// Waits that end in bad moments.
#include "engine/core/wait.h"

#include <stdexcept>

#include "tests/kit/game_test.h"

namespace {

using WaitTest = GameTest;

// Its coroutines add to steps at each point they reach, so a test can read how far one got. They
// start running at the call, up to their first wait that isn't over yet.
class Waiter : public Node {
public:
    Signal<> rang;
    Signal<void(int count)> counted;
    std::string steps;

    Task wait_twice() {
        steps += "a";
        co_await seconds(1);
        steps += "b";
        co_await seconds(1);
        steps += "c";
    }
    // After free() the coroutine runs on to its next co_await and ends there, so the second line
    // is reached and the last is not.
    Task free_in_wait() {
        co_await seconds(1);
        free();
        steps += "still running";
        co_await next_frame();
        steps += "never";
    }
    Task wait_for(Ref<Waiter> other) {
        // This copy lives as long as the coroutine does, so held.use_count() tells whether it
        // still exists.
        const std::shared_ptr<int> local = held;
        co_await other->rang;
        steps += "rang";
    }
    Task add_up(Ref<Waiter> other) {
        int sum = 0;
        // Listens anew in each round, so an emit that follows at once must find it waiting again.
        for (int i = 0; i < 3; ++i) sum += co_await other->counted;
        steps += std::to_string(sum);
    }
    Task wait_for_the_past() {
        co_await Wait{.over = {}, .is_over = true};
        steps += "at once";
    }
    Task fail_in_wait() {
        co_await seconds(1);
        throw std::runtime_error("broken");
    }
    Task wait_for_task(Ref<Waiter> other) {
        co_await other->wait_twice();
        steps += "done";
    }
    Task stop_itself() {
        // Needed so that the call returns and its result is stored in task before task.stop()
        // runs.
        co_await next_frame();
        task.stop();
        steps += "runs on";
        co_await next_frame();
        steps += "never";
    }
    Task stop_while_sliding() {
        const std::shared_ptr<int> local = held;
        // After stop() the callback still finishes and writes through local, so the coroutine's
        // variables must exist until it returns.
        co_await slide(0, 1, 1, [&](double value) {
            if (value >= 0.5) task.stop();
            *local = static_cast<int>(value * 100);
        });
        steps += "never";
    }

    std::shared_ptr<int> held = std::make_shared<int>();
    Task task;
};

// The second wait would be over within pass(5), where "c" would be written to a deleted node.
TEST_F(WaitTest, EndsWithItsNode) {
    Waiter& waiter = root.add<Waiter>();
    waiter.wait_twice();
    pass(1);
    EXPECT_EQ(waiter.steps, "ab");
    waiter.free();
    pass(5);
}

// Three frames of 0.25 s leave the wait one short. The last look at steps is handed to the root,
// because work left with the waiter would die with it; it runs at the frame's end, while the
// memory is still there.
TEST_F(WaitTest, FreesItsOwnNode) {
    Waiter& waiter = root.add<Waiter>();
    waiter.free_in_wait();
    pass(0.75);
    std::string seen;
    root.at_frame_end([&] { seen = waiter.steps; });
    frame();
    EXPECT_EQ(seen, "still running");
    frame();
}

// Both waits are due in the fourth frame, but second is freed just before it. Its wait must be
// dropped, while first goes on and frees itself.
TEST_F(WaitTest, IsDueInTheFrameInWhichItsNodeIsFreed) {
    Waiter& first = root.add<Waiter>();
    Waiter& second = root.add<Waiter>();
    first.free_in_wait();
    first.rang.connect(&root, [&] { second.free(); });
    second.wait_twice();
    pass(0.75);
    first.rang.emit();
    frame();
    EXPECT_EQ(root.children().size(), 0u);
}

// The count of 2 is the member and the coroutine's copy. Back at 1, the coroutine is destroyed,
// and the empty steps show that it didn't go on past its wait.
TEST_F(WaitTest, ForASignalWhoseNodeDiesEndsAtOnce) {
    Waiter& waiter = root.add<Waiter>();
    Waiter& silent = root.add<Waiter>();
    waiter.wait_for(silent);
    EXPECT_EQ(waiter.held.use_count(), 2);
    silent.free();
    frame();
    EXPECT_EQ(waiter.held.use_count(), 1);
    EXPECT_EQ(waiter.steps, "");
}

// Five emits with no frame between them: the task takes 1 + 2 + 3 = 6 and is over before 4 and 5
// come.
TEST_F(WaitTest, TakesEverythingThatTheSignalTells) {
    Waiter& waiter = root.add<Waiter>();
    Waiter& other = root.add<Waiter>();
    waiter.add_up(other);
    for (int i = 1; i <= 5; ++i) other.counted.emit(i);
    EXPECT_EQ(waiter.steps, "6");
}

TEST_F(WaitTest, WhatIsOverTakesNoFrame) {
    Waiter& waiter = root.add<Waiter>();
    waiter.wait_for_the_past();
    EXPECT_EQ(waiter.steps, "at once");
}

// It is thrown in a later frame, when the code that started the task has long gone on and can't
// catch it.
TEST_F(WaitTest, ExceptionIsLoggedAndTheGameGoesOn) {
    root.add<Waiter>().fail_in_wait();
    pass(2);
    EXPECT_TRUE(logged("SCRIPT ERROR: broken"));
}

// The inner task takes two seconds, or eight frames: after 1.75 s it still waits, and 0.5 s more
// is enough for both. What it writes goes to inner.steps, so outer.steps stays empty until then.
TEST_F(WaitTest, ForAnotherTask) {
    Waiter& outer = root.add<Waiter>();
    Waiter& inner = root.add<Waiter>();
    outer.wait_for_task(inner);
    pass(1.75);
    EXPECT_EQ(outer.steps, "");
    pass(0.5);
    EXPECT_EQ(outer.steps, "done");
}

// The "a" was written at the call, before stop(). Neither the time nor the signal may wake them
// afterwards.
TEST_F(WaitTest, StoppedFromOutside) {
    Waiter& waiter = root.add<Waiter>();
    Waiter& other = root.add<Waiter>();
    Task timed = waiter.wait_twice();
    Task listening = waiter.wait_for(other);
    timed.stop();
    listening.stop();
    EXPECT_TRUE(timed.done());
    other.rang.emit();
    pass(3);
    EXPECT_EQ(waiter.steps, "a");
}

TEST_F(WaitTest, StoppedFromInsideRunsToItsNextWait) {
    Waiter& waiter = root.add<Waiter>();
    waiter.task = waiter.stop_itself();
    pass(1);
    EXPECT_EQ(waiter.steps, "runs on");
    EXPECT_TRUE(waiter.task.done());

    waiter.task = waiter.stop_while_sliding();
    pass(2);
    // The slide reaches 0.5 after two of its four frames. That call still stores 50; 75 or 100
    // would mean that it went on.
    EXPECT_EQ(*waiter.held, 50);
    EXPECT_TRUE(waiter.task.done());
}

// Only the time outside the pause counts: 0.5 + 0.25 is one frame short of a second, so "b" comes
// with the next.
TEST_F(WaitTest, StandsStillInAPause) {
    Waiter& waiter = root.add<Waiter>();
    waiter.wait_twice();
    pass(0.5);
    the_tree.paused = true;
    pass(10);
    the_tree.paused = false;
    pass(0.25);
    EXPECT_EQ(waiter.steps, "a");
    frame();
    EXPECT_EQ(waiter.steps, "ab");
}

}  // namespace
