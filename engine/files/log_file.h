// The log on the disk.
//
//     const LogWatch log_file = log_to_file(user_data.absolute("logs/velmo.log"));  // as long as it is kept
//
// The log of the run before stays beside it, as "velmo2026-12-31T14.16.23.log" with the time of its last line.
#pragma once

#include <string>

#include "engine/core/log.h"

[[nodiscard]] LogWatch log_to_file(const std::string& path);
