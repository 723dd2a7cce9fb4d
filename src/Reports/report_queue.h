// Reports that wait to be sent, each as a file in `crash/coda`, the oldest first. They stay there until somebody has
// taken them, also over the end of the game.
//
//     _queue.add(report, cfg);                      // on the main thread
//     _queue.send({.url = cfg.url});                // by a thread of its own, which ends with the object
//     if (const auto all_sent = _queue.result()) ...
#pragma once

#include <optional>

#include "engine/core/worker.h"
#include "engine/files/json.h"
#include "src/Reports/crash_report_config.h"
#include "src/Reports/report_post.h"

class ReportQueue {
public:
    struct Queued {
        std::string file;  // empty: it couldn't be written
        size_t size = 0;
    };
    static Queued add(const Json& report, const CrashReportConfig& cfg);
    static std::vector<std::string> files();

    void send(ReportEndpoints endpoints);
    bool sending() const { return _worker.running(); }
    std::optional<bool> result();  // of what send() has begun, once: whether nothing has to be tried again
    void stop() { _worker.stop(); }

private:
    static bool send_all(const std::stop_token& stop, const ReportEndpoints& endpoints);

    bool _begun = false;
    bool _sent = false;
    Worker _worker;  // the last, so that it ends first
};
