// How the game runs on the player's machine, for those who make it, if he has agreed. Nobody makes one in the game.
//
//     reporter.enable_opt_in();
//     reporter.record_fps_sample(platform.frames_per_second);
//     reporter.send_report();  // nothing without his consent, nor without an address
//
// What he has decided stands in `telemetry.cfg`.
#pragma once

#include <deque>
#include <string>

#include "engine/core/wait.h"
#include "engine/files/json.h"

class TelemetryReporter : public Node {
public:
    TelemetryReporter();

    std::string report_endpoint;  // empty: there is none

    bool opted_in() const { return _opted_in; }
    void enable_opt_in();
    void disable_opt_in();

    void record_fps_sample(double fps);
    void record_crash();
    Json collect_payload() const;
    Task send_report();
    void save() const;

private:
    double uptime() const;
    double average_fps() const;

    bool _opted_in = false;
    int _crash_count = 0;
    i64 _last_crash_time = 0;
    double _started = 0;
    std::deque<double> _fps;
};
