/*
 * Takes every entry through write_log, which passes the text through harmless and without_secrets,
 * prints it and then tells the watchers, on the calling thread. write_problem and log_exception
 * only add where the trouble arose. All threads share the list of watchers under a lock, which
 * isn't held while they are told.
 */
#include "engine/core/log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>
#include <new>
#include <vector>

#include "engine/core/backtrace.h"
#include "engine/core/numbers.h"
#include "engine/core/secrets.h"
#include "engine/text/harmless.h"

namespace {

std::atomic<bool> to_console = true;
std::mutex watchers_lock;
// Weak, so that a watch ends as soon as its owner lets go of it; a later entry clears it from the
// list.
std::vector<std::weak_ptr<const std::function<void(const LogEntry&)>>> watchers;

// Gives owning pointers, so that the watchers can run without the lock: one that calls watch_log
// needs it itself.
std::vector<LogWatch> present_watchers() {
    const std::lock_guard lock(watchers_lock);
    std::erase_if(watchers, [](const auto& watcher) { return watcher.expired(); });
    std::vector<LogWatch> present;
    for (const auto& watcher : watchers)
        if (LogWatch watch = watcher.lock()) present.push_back(std::move(watch));
    return present;
}

}  // namespace

std::string line_of(const LogEntry& entry) {
    switch (entry.kind) {
        case LogEntry::line: return entry.text;
        case LogEntry::error: return "ERROR: " + entry.text;
        case LogEntry::warning: return "WARNING: " + entry.text;
        case LogEntry::script: return "SCRIPT ERROR: " + entry.text;
        case LogEntry::shader: return "SHADER ERROR: " + entry.text;
    }
    return entry.text;
}

LogWatch watch_log(std::function<void(const LogEntry&)> hear) {
    auto watch = std::make_shared<const std::function<void(const LogEntry&)>>(std::move(hear));
    const std::lock_guard lock(watchers_lock);
    watchers.emplace_back(watch);
    return watch;
}

void log_to_console(bool wanted) { to_console = wanted; }

void write_log(const LogEntry& given) {
    LogEntry entry = given;
    if (entry.kind != LogEntry::shader) entry.text = harmless(std::move(entry.text));  // their compilers are believed
    // On the copy and before any output, so console and watchers get the same text.
    if (holds_secret(entry.text) || holds_secret(entry.backtrace)) {
        entry.text = without_secrets(entry.text);
        entry.backtrace = without_secrets(entry.backtrace);
    }
    if (to_console) {
        const std::string lines = line_of(entry) + "\n" + entry.backtrace;
        std::FILE* const console = entry.kind == LogEntry::line ? stdout : stderr;
        std::fwrite(lines.data(), 1, lines.size(), console);
        std::fflush(console);  // whoever reads it from a file or a pipe sees it at once, too
    }
    // A watcher that logs something itself would hear itself for ever.
    static thread_local bool telling = false;
    // Such an entry has already had its turn at the console; only the watchers don't hear it.
    // Other threads have a flag of their own.
    if (telling) return;
    telling = true;
    for (const LogWatch& watch : present_watchers()) {
        try {
            (*watch)(entry);
        } catch (const std::exception& broken) {
            std::fprintf(stderr, "ERROR: a watcher of the log failed: %s\n", broken.what());
        }
    }
    telling = false;
}

void write_problem(LogEntry::Kind kind, std::string text, const std::source_location& where) {
    write_log({
        .kind = kind,
        .text = std::move(text),
        .function = where.function_name(),
        .file = where.file_name(),
        .row = static_cast<int>(where.line()),
    });
}

// Throws the exception again to learn its type, so one must be being handled; otherwise the
// program terminates. bad_alloc is itself a std::exception and has to come first.
std::string text_of_exception() {
    try {
        throw;
    } catch (const std::bad_alloc&) {
        return "out of memory";
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "unknown exception";
    }
}

void log_exception() {
    LogEntry entry = {.kind = LogEntry::script, .text = text_of_exception()};
    // Still the original throw: the `throw;` in text_of_exception doesn't pass through
    // __cxa_throw, where the calls are recorded.
    const std::vector<CodePlace> calls = calls_of_last_throw();
    if (!calls.empty()) {
        entry.function = calls.front().function;
        entry.file = calls.front().file;
        entry.row = calls.front().row;
    }
    entry.backtrace = as_text(calls);
    write_log(entry);
}
