// Looks at the start whether the installation is whole: shaders, the content's most important files, the services, and
// a folder that can be written to. It only tells; the game starts in any case.
//
//     HealthCheck::log_report(HealthCheck::run());
#pragma once

#include <string>
#include <vector>

struct HealthReport {
    std::vector<std::string> errors = {}, warnings = {};
    std::string summary = {};  // in one line
    bool ok() const { return errors.empty(); }

    struct Stats {
        int shaders_ok = 0, shaders_total = 0, shaders_runtime_ok = 0;
        int assets_ok = 0, assets_total = 0;
        int autoloads_ok = 0, autoloads_total = 0;
        int node_count = 0, orphan_count = 0, resource_count = 0;
        long process_time_us = 0;  // of the last frame
    } stats = {};
};

namespace HealthCheck {

HealthReport run();
void log_report(const HealthReport& report);

}  // namespace HealthCheck
