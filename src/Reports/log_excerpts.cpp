/*
 * Cuts the pieces of log files that reports quote: the last lines of a file, or the lines of a
 * finished session that tell what happened. Session finds its files by process number and start
 * time. Raw bytes come from last_bytes, lose a torn first line in tail_of and pass through sound.
 * Only events() redacts what it gives; callers of the others have to do it themselves.
 */
#include "src/Reports/log_excerpts.h"

#include <algorithm>
#include <deque>
#include <string_view>

#include "engine/files/placed_file.h"
#include "engine/files/user_data.h"
#include "engine/text/fill.h"
#include "engine/text/split.h"
#include "engine/text/utf8.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/redaction.h"

namespace {

constexpr std::string_view EVENTS[] = {
    "[CrashReporter]",
    "[guardia]",
    "PHASE CHANGED",
    "BuildingLoader",
    "[RenderConfig]",
    "[DynRes]",
    "[Watchdog]",
    "ERROR",
    "WARNING",
    "[Terreno] Mappa",
    "Main character",
    "Character selected",
    "Mount equipaggiato",
    "[Pacchetti]",
    "Login success",
    "WARP",
    "[Warp",
    "Rientro",
    "Disconnect",
    "ShaderWarmup",
    "[Player] PRIMO",
};

bool is_event(std::string_view line) {
    return std::ranges::any_of(EVENTS, [line](std::string_view mark) { return line.find(mark) != line.npos; });
}

// Logs may hold anything, and a report is UTF-8.
std::string sound(std::string_view text) { return to_utf8(to_code_points(text)); }

// A size below zero counts as an empty file. The text is cut to what was really read, so a failed
// read gives an empty one and no unfilled bytes.
std::string last_bytes(const std::string& file, i64 count) {
    const PlacedFile opened(file, false);
    Bytes bytes(size_t(std::clamp<i64>(user_data.size(file), 0, count)));
    const i64 read = opened.is_open() ? opened.read(user_data.size(file) - i64(bytes.size()), bytes) : 0;
    return std::string(as_text(bytes).substr(0, size_t(std::max<i64>(0, read))));
}

}  // namespace

std::string LogExcerpts::trace_of(int process) { return CrashFiles::FOLDER + fill_text("traccia_%d.log", process); }
std::string LogExcerpts::older_trace_of(int process) {
    return CrashFiles::FOLDER + fill_text("traccia_%d_1.log", process);
}
// Without the blank at the end, the start 170 would also match a file that begins with 1700.
std::string LogExcerpts::trace_head(i64 inizio) { return fill_text("#sessione %d ", inizio); }

std::string LogExcerpts::tail_of(const std::string& file, i64 bytes) {
    if (file.empty()) return "";
    std::string text = last_bytes(file, bytes);
    const bool whole = user_data.size(file) <= bytes;
    // When only a part was read, its first line may be torn and goes: the last 7 bytes of
    // "abcd\nefgh\n" are "d\nefgh\n", which leaves "efgh\n". A single line longer than the limit
    // leaves nothing.
    const size_t first_end = whole ? 0 : text.find('\n');
    return first_end == text.npos ? "" : sound(text.substr(whole ? 0 : first_end + 1));
}

std::string LogExcerpts::end_of(const std::string& text, size_t bytes) {
    return text.size() > bytes ? sound(text.substr(text.size() - bytes)) : text;
}

std::string LogExcerpts::Session::engine_log() const {
    constexpr double WRITTEN_BEFORE = 5;  // the log begins a little earlier than the session
    const size_t name_at = ENGINE_LOG.find('/') + 1;
    const std::string folder = ENGINE_LOG.substr(0, name_at), current = ENGINE_LOG.substr(name_at);
    const std::string stem = current.substr(0, current.rfind('.'));
    std::string latest;
    // Begins as the earliest time allowed and rises with each match, so the file changed last
    // wins.
    double changed = double(inizio) - WRITTEN_BEFORE;
    for (const std::string& name : user_data.files_in(folder)) {
        if (name == current || !name.starts_with(stem) || !name.ends_with(".log")) continue;
        const double at = user_data.changed_at(folder + name);
        if (at < changed) continue;
        latest = folder + name;
        changed = at;
    }
    return latest;
}

std::string LogExcerpts::Session::trace(i64 bytes) const {
    const std::string file = trace_of(pid), head = trace_head(inizio);
    // Process numbers are given out again, so the file may be another session's; its first line
    // decides.
    if (!user_data.read_text(file).starts_with(head)) return "";
    return tail_of(file, bytes);
}

std::string LogExcerpts::Session::events() const {
    constexpr size_t MOST = 160, LONGEST = 300, LONGEST_TEXT = 24576;
    std::deque<std::string> lines;
    // The older file comes first, so the lines stay in order and pop_front drops the oldest.
    for (const std::string& file : {older_trace_of(pid), trace_of(pid)}) {
        const std::string trace = user_data.read_text(file);
        if (!trace.starts_with(trace_head(inizio))) continue;
        for (const std::string_view line : split(trace, '\n')) {
            if (!is_event(line)) continue;
            lines.push_back(cut_to_length(redacted(std::string(line)), LONGEST));
            if (lines.size() > MOST) lines.pop_front();
        }
    }
    std::string text;
    for (const std::string& line : lines) text += (text.empty() ? "" : "\n") + line;
    // 160 lines of 300 letters make 48000, so this limit can still cut off the beginning.
    return end_of(text, LONGEST_TEXT);
}
