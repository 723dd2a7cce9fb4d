// Points in time as parts of file names, which sort by age.
#pragma once

#include <string>

#include "engine/platform/platform.h"
#include "engine/text/fill.h"

inline std::string time_in_name(double unix_time) {  // "2026-12-31T14.16.23"
    const LocalTime time = platform.local_time(unix_time);
    return fill_text(
        "%04d-%02d-%02dT%02d.%02d.%02d",
        time.year,
        time.month,
        time.day,
        time.hour,
        time.minute,
        time.second
    );
}
