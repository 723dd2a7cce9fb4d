// A game without a window, whose time passes when the test says so.
#pragma once

#include <gtest/gtest.h>

#include <mutex>
#include <thread>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/ui/controls.h"

class GameTest : public testing::Test {
protected:
    GameTest() {
        screen = Screen();
        the_tree.input.controls = &screen;
        log_to_console(false);
    }

    // Frames of a quarter of a second add up without rounding. What moves needs shorter ones.
    void pass(double seconds, double each = 0.25) {
        for (double passed = 0; passed < seconds; passed += each) frame(each);
    }
    void frame(double delta = 0.25) {
        _clock_us += static_cast<i64>(delta * 1e6);
        the_tree.frame(delta);
        screen.lay_out();
        take_lines_of_others();
    }

    // From now on the platform's clock stands still, except while frames pass.
    void stop_clock() {
        platform.microseconds = [this] { return _clock_us; };
    }
    void work_for(double seconds) { _clock_us += static_cast<i64>(seconds * 1e6); }  // time that passes within a frame

    // What the player does; true if somebody took it.
    bool press(Vec2 point) { return the_tree.input.pointer({.position = point}); }
    bool move(Vec2 point) { return the_tree.input.pointer({.kind = PointerEvent::motion, .position = point}); }
    bool release(Vec2 point) { return the_tree.input.pointer({.kind = PointerEvent::release, .position = point}); }
    void click(const Control& control) {
        const Vec2 middle = control.on_screen(control.size() / 2.0f);
        press(middle);
        release(middle);
    }

    bool logged(std::string_view part) {
        take_lines_of_others();
        return std::ranges::any_of(log, [part](const std::string& line) { return line.find(part) != line.npos; });
    }

private:
    // Both outlive the tree, whose nodes ask for the time to the last.
    struct OwnPlatform {
        OwnPlatform() { platform = real_platform(); }
        ~OwnPlatform() { platform = real_platform(); }  // the next test may have no such base
    } _platform;
    i64 _clock_us = 1'000'000;

    // Tests read the log as they like, so what other threads write waits until the test's own one takes it.
    void take_lines_of_others() {
        const std::lock_guard held(_others_lock);
        std::ranges::move(std::exchange(_from_others, {}), std::back_inserter(log));
    }
    void add_line(const LogEntry& entry) {
        if (std::this_thread::get_id() == _own_thread) {
            take_lines_of_others();
            log.push_back(line_of(entry));
        } else {
            const std::lock_guard held(_others_lock);
            _from_others.push_back(line_of(entry));
        }
    }
    const std::thread::id _own_thread = std::this_thread::get_id();
    std::mutex _others_lock;
    std::vector<std::string> _from_others;

protected:
    std::vector<std::string> log;
    LogWatch log_watch = watch_log([this](const LogEntry& entry) { add_line(entry); });
    Tree the_tree;
    Node& root = the_tree.root();
};

template <class T> void PrintTo(const Watched<T>& option, std::ostream* out) {
    *out << testing::PrintToString(static_cast<const T&>(option));
}
