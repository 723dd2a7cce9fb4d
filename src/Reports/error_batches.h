// Collects the errors of the running game, and makes of them now and then one batch that is worth a report: the same
// error counts once, and not on every day again and again.
//
//     _errors.hear(entry);  // from any thread
//     if (const auto batch = _errors.next(cfg)) report(*batch);
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/log.h"
#include "engine/files/json.h"
#include "src/Reports/crash_report_config.h"

struct ErrorBatch {
    bool of_script = false;
    std::string code_name;     // "SCRIPT_ERROR"
    std::vector<Json> errori;  // the first one first
    int lost = 0;              // there were too many at once
};

class ErrorBatches {
public:
    void hear(const LogEntry& entry);
    bool pending() const;
    std::optional<ErrorBatch> next(const CrashReportConfig& cfg);  // all that is pending; nothing: not worth a report

    // Numbers don't tell two errors apart: "no item 5" and "no item 7" of one place are the same.
    static std::string firma(const LogEntry& entry);

private:
    struct Captured {
        LogEntry entry;
        i64 at;  // milliseconds
    };
    struct Group {
        std::string firma;
        Captured first;
        int volte = 1;
    };
    static std::vector<Group> grouped(const std::vector<Captured>& errors, const CrashReportConfig& cfg);
    std::vector<Group> allowed(std::vector<Group> groups, const CrashReportConfig& cfg);
    Json told(const Group& group);

    mutable std::mutex _lock;
    std::vector<Captured> _pending;
    int _lost = 0;

    int _reports = 0;                   // of this run
    std::map<std::string, int> _quiet;  // how often an error came without being reported
};
