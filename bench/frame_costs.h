// What frames cost: processor time of the main thread and of the process, and the clock's.
#pragma once

#include <algorithm>
#include <ctime>
#include <string>
#include <vector>

#include "engine/files/json.h"

// Reads three clocks before and after a stretch of work and reports how the differences are
// spread, in milliseconds. A call of end() adds one cost per clock, measured from the latest
// begin(). add_to() sorts copies, so sampling may go on after a report, but it needs at least one
// finished pair before it.
class FrameCosts {
public:
    void begin() {
        for (Clock& clock : _clocks) clock.start = now(clock.id);
    }
    void end() {
        for (Clock& clock : _clocks) clock.costs.push_back(now(clock.id) - clock.start);
    }
    void add_to(Json& report) const {
        for (const Clock& clock : _clocks) {
            std::vector<double> sorted = clock.costs;
            std::ranges::sort(sorted);
            // Of 15 costs these are the indices 7 and 13; a single cost is all four figures.
            const double median = sorted[sorted.size() / 2], p90 = sorted[sorted.size() * 9 / 10];
            report.set(clock.name, {{"least", sorted[0]}, {"median", median}, {"p90", p90}, {"most", sorted.back()}});
        }
    }

private:
    struct Clock {
        std::string name;
        clockid_t id;
        double start = 0;
        std::vector<double> costs = {};
    };
    static double now(clockid_t id) {
        timespec time = {};
        clock_gettime(id, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    }
    std::vector<Clock> _clocks = {
        {"main_ms", CLOCK_THREAD_CPUTIME_ID},
        {"process_ms", CLOCK_PROCESS_CPUTIME_ID},
        {"wall_ms", CLOCK_MONOTONIC},
    };
};
