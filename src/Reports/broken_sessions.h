// Makes a report of each run that broke off, out of what it has left behind: its record, its logs, and what it wrote
// down while it stood still.
#pragma once

#include <functional>

#include "engine/files/json.h"
#include "src/Reports/crash_report_config.h"

// Each is told once, whatever comes of it. `head` makes the beginning that all reports of a type have.
void report_broken_sessions(
    const CrashReportConfig& cfg, const std::function<Json(const std::string& type)>& head,
    const std::function<void(const Json& report)>& queue
);
