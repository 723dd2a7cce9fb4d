/*
 * Stamps messages with the local time and passes them on twice: to the program's log and, after
 * without_secrets and harmless have filtered them, to a file that starts empty each session.
 */
#include "src/Network/network_log.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/secrets.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/harmless.h"

namespace {

constexpr const char* DEBUG_LOG_PATH = "debug_output.txt";

}  // namespace

void NetworkLog::open() {
    user_data.remove(DEBUG_LOG_PATH);
    _file = user_data.append(DEBUG_LOG_PATH);
    // A failure here isn't fatal: writing to the unopened stream does nothing, and lines still
    // reach write_log.
    if (!_file) log_error("Failed to open log file: %s", user_data.absolute(DEBUG_LOG_PATH));
}

void NetworkLog::write(const std::string& message) {
    const LocalTime time = platform.local_time(platform.unix_time());
    const std::string day = fill_text("%04d-%02d-%02d", time.year, time.month, time.day);
    const std::string line = fill_text("[%sT%02d:%02d:%02d] %s", day, time.hour, time.minute, time.second, message);
    write_log({.text = line});
    _file << harmless(without_secrets(line)) << '\n';

    const i64 now = platform.milliseconds();
    // Flushing at most once a second keeps busy traffic cheap. The price is that the last lines
    // before a crash may be missing from the file.
    if (now - _flushed_ms < 1000) return;
    _file.flush();
    _flushed_ms = now;
}

std::string _bytes_to_hex(BytesView data) {
    std::string text;
    for (const u8 byte : data) text += fill_text(text.empty() ? "%02X" : " %02X", byte);
    return text;
}
