// The log, and the fence around every callback.
//
//     log_line("[Terreno] Mappa %s: %d blocchi", name, count);  // begins with the tag of its component
//     log_error("can't read %s", path);
//
// Every line goes to standard output, to the log file and to everybody who watches, without the secrets that
// engine/core/secrets.h knows.
#pragma once

#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <string_view>

#include "engine/text/fill.h"

struct LogEntry {
    enum Kind { line = -1, error = 0, warning = 1, script = 2, shader = 3 };  // "script": a callback broke off

    Kind kind = line;
    std::string text;  // without the "ERROR: " that the log puts before it
    // Only of errors and warnings:
    std::string function = {};
    std::string file = {};
    int row = 0;
    std::string backtrace = {};  // "[0] Shop::buy (shop.cpp:12)", a line for each call
};

// As a line of the log: "ERROR: can't read ..."
std::string line_of(const LogEntry& entry);

// Hears every entry, on the thread that wrote it, for as long as the watch is kept.
using LogWatch = std::shared_ptr<const std::function<void(const LogEntry&)>>;
[[nodiscard]] LogWatch watch_log(std::function<void(const LogEntry&)> hear);

void write_log(const LogEntry& entry);
void log_to_console(bool wanted);  // tests keep it quiet

template <class... Values> void log_line(std::string_view pattern, const Values&... values) {
    write_log({.text = fill_text(pattern, values...)});
}

// A pattern that knows where it stands in the code.
struct LocatedPattern {
    template <std::convertible_to<std::string_view> Text>
    LocatedPattern(const Text& text, std::source_location place = std::source_location::current())
        : pattern(text), where(place) {}
    std::string_view pattern;
    std::source_location where;
};
void write_problem(LogEntry::Kind kind, std::string text, const std::source_location& where);

template <class... Values> void log_error(LocatedPattern text, const Values&... values) {
    write_problem(LogEntry::error, fill_text(text.pattern, values...), text.where);
}
template <class... Values> void log_warning(LocatedPattern text, const Values&... values) {
    write_problem(LogEntry::warning, fill_text(text.pattern, values...), text.where);
}
template <class... Values> void log_shader_error(LocatedPattern text, const Values&... values) {
    write_problem(LogEntry::shader, fill_text(text.pattern, values...), text.where);
}

// The one that is being handled.
std::string text_of_exception();
void log_exception();  // with the place that threw it

// Runs a callback. An exception ends the callback, not the game; then the answer is false.
template <class Function> bool guarded(Function&& callback) {
    try {
        callback();
        return true;
    } catch (...) {
        log_exception();
        return false;
    }
}
