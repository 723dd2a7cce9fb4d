// The parts of logs that reports carry. They come as they are: redact them before they leave.
#pragma once

#include <string>

#include "engine/core/numbers.h"

namespace LogExcerpts {

inline const std::string ENGINE_LOG = "logs/velmo.log";

std::string trace_of(int process);        // its trace log: "crash/traccia_4711.log"
std::string older_trace_of(int process);  // what had no room there
std::string trace_head(i64 inizio);       // begins the first line of both

std::string tail_of(const std::string& file, i64 bytes);  // whole lines; empty if there is no such file
std::string end_of(const std::string& text, size_t bytes);

// A session that is over, known by its process and its start.
struct Session {
    i64 inizio = 0;
    int pid = 0;

    std::string engine_log() const;  // its file; empty if none is left
    std::string trace(i64 bytes) const;
    std::string events() const;  // the lines that tell what it was about
};

}  // namespace LogExcerpts
