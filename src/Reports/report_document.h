// The form in which reports are written, and how long they may be.
#pragma once

#include <string>

#include "engine/files/json.h"

namespace ReportDocument {

inline constexpr int VERSIONE = 3;  // of the reporter
std::string user_agent();

// A log's excerpt as reports hold it.
std::string packed(const std::string& excerpt);

std::string written(const Json& report);  // as it is sent

// The same with at most so many KiB, if its logs and errors can be cut so far: what came last stays.
std::string fitted(Json report, int max_kb);

}  // namespace ReportDocument
