// Looks at the run from a thread beside the main one: four times a second it brings the log's lines to the run's own
// trace log, and notices when the main loop stands still.
//
//     _watch.start(guard.inizio());
//     _watch.beat();                          // in every frame
//     _watch.set_place("fase 5: in_gioco");   // where the game is, should it stop here
//
// The trace lies in `crash/traccia_PID.log`. While the game stands still, and after that, `crash/blocco_PID.json` tells
// for how long and where; if it never goes on, the next run finds it there.
#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/worker.h"
#include "engine/files/json.h"

class RunWatch {
public:
    static std::string freeze_record_of(int process);

    void start(i64 inizio);
    void stop();  // what still waits gets written

    // These may be called from any thread.
    void hear(const LogEntry& entry);
    void beat();
    void set_paused(bool paused);
    void set_place(const std::string& place);
    std::string waiting_lines() const;

private:
    struct Line {
        i64 at;  // milliseconds
        std::string text;
        std::string stamped() const;
    };
    struct News {  // since the last look
        std::vector<Line> lines = {};
        int lost = 0;
        i64 beat = 0;  // when the last frame began; 0: none yet
        bool paused = false;
        std::string place = {};
    };
    class Trace;
    class Freeze;

    void add_line(std::string text);
    News take_news();
    void watch(const std::stop_token& stop, i64 inizio);

    mutable std::mutex _lock;
    News _news;
    Worker _worker;  // the last, so that it ends first
};
