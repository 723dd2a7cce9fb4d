// Hours of play: one live test follows the other in the same game, and all begin anew after the last, until the time is
// over. So one sees what grows and what becomes slow.
//
//     --live-test --live-test-programma=practice/hour_of_play.json --live-test-minuti=60
//
// The file lists the chapters, each with its options: [["seconds=60", "autocaccia"], ["seconds=40", "esc"]]. After each
// of them it tells the memory and the frames, and at the end whether all went well and nothing has grown since the
// second round and the tenth minute; with that it ends the game. Each frame in which the game itself took long has a
// line that says LUNGO.
#pragma once

#include <atomic>
#include <map>
#include <utility>

#include "engine/core/log.h"
#include "src/LiveTest/scenario.h"

class LongPlay : public Scenario {
public:
    explicit LongPlay(GameClient& game_client) : Scenario(game_client, "PROGRAMMA") {}

    void end_chapter() { _chapter_over = true; }

private:
    using Options = std::vector<std::string>;

    void entered() override;
    bool clock_runs() const override { return true; }
    Task play(std::vector<Options> chapters, double seconds);
    Task play_chapter(Options options);
    void tidy_up();
    void frame_drawn();
    void tell_chapter(size_t chapter, int round);

    bool _chapter_over = false;
    LogWatch _watch;
    std::atomic<int> _faults = 0;  // errors, and lines in which a scenario says FAIL
    int _all_faults = 0;           // of the chapters before this one

    // ---- Frames of the present chapter ----
    struct Frames {
        int count = 0, long_ones = 0;
        double length = 0, game = 0, most = 0;  // milliseconds
    } _frames;
    struct {
        int nodes = 0, pictures = 0;
        WorldMark world;
    } _before;  // after the frame before

    // ---- What grows: after each chapter, the first time since all has been played once, and the last ----
    struct Size {
        double memory = 0, nodes = 0;  // MiB
    };
    std::map<size_t, std::pair<Size, Size>> _sizes;
    std::string growth(bool& grows) const;
};
