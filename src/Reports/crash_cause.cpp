/*
 * Finds in a log why the process ended. Times are stripped first, because the later steps look at
 * how a line begins. Then death searches the whole text backwards for a signal, a fatal error or a
 * lack of memory. Only without these does the latest error near the end have to do, and failing
 * that the last line is quoted under an unknown cause.
 */
#include "src/Reports/crash_cause.h"

#include <algorithm>
#include <optional>

#include "engine/text/fill.h"
#include "engine/text/lower_case.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"

namespace {

using Lines = std::vector<std::string_view>;

constexpr std::string_view DIGITS = "0123456789";

// "12.25 ", which the trace log writes before each line.
std::string_view without_time(std::string_view line) {
    // Asks for digits, a point, more digits and a blank: "12.25 ERROR: x" becomes "ERROR: x",
    // while "3.x" and ".5 s" stay whole.
    const size_t point = line.find_first_not_of(DIGITS);
    if (point == 0 || point == line.npos || line[point] != '.') return line;
    const size_t blank = line.find_first_not_of(DIGITS, point + 1);
    const bool stamped = blank != line.npos && blank > point + 1 && line[blank] == ' ';
    return stamped ? line.substr(blank + 1) : line;
}

bool is_out_of_memory(std::string_view line) { return lower_case(line).find("out of memory") != std::string::npos; }
bool begins_with_any(std::string_view line, const std::vector<std::string_view>& beginnings) {
    return std::ranges::any_of(beginnings, [line](std::string_view beginning) { return line.starts_with(beginning); });
}

// The number in "crashed with signal 11".
std::optional<std::string> signal_in(std::string_view line) {
    // The first letter is left out here and checked apart, so that "Crashed" and "crashed" both
    // match.
    constexpr std::string_view SAID = "rashed with signal ";
    const size_t at = line.find(SAID);
    if (at == line.npos || at == 0 || lower_case(line[at - 1]) != 'c') return {};
    const std::string_view rest = line.substr(at + SAID.size());
    const std::string_view number = rest.substr(0, rest.find_first_not_of(DIGITS));
    if (number.empty()) return {};
    return std::string(number);
}

std::vector<std::string> stack_after(const Lines& lines, size_t line, size_t most) {
    std::vector<std::string> stack;
    // Looks through at most twice as many lines as calls are wanted, 60 for 30, so that skipped
    // lines can't draw it far into unrelated text.
    const size_t end = std::min(lines.size(), line + 1 + 2 * most);
    for (size_t i = line + 1; i < end && stack.size() < most; ++i) {
        const bool tells = !trimmed(lines[i]).empty() && !lines[i].starts_with("=====") &&
                           lines[i].find("no debug info") == std::string_view::npos;
        if (tells) stack.emplace_back(lines[i]);
    }
    return stack;
}

std::string error_before(const Lines& lines, size_t line) {
    constexpr size_t NEAR = 14;
    // Goes upwards from the line before the death through at most 14 lines, so the nearest error
    // wins.
    for (size_t i = line; i > 0 && line - i < NEAR; --i)
        if (begins_with_any(lines[i - 1], {"ERROR:", "FATAL:", "SCRIPT ERROR:"})) return trimmed(lines[i - 1]);
    return "";
}

CrashCause told_death(const Lines& lines, size_t line, const std::string& code, size_t most_calls) {
    const std::string reason = error_before(lines, line);
    // The error is joined in before the check for memory: "ERROR: Out of memory" a few lines above
    // "crashed with signal 6" gives OUT_OF_MEMORY instead of SIGNAL_6.
    const std::string message = trimmed(lines[line]) + (reason.empty() ? "" : " | " + reason);
    // Who gets no memory ends with a signal, which alone would tell nothing.
    return {
        is_out_of_memory(message) ? CrashCause::OUT_OF_MEMORY : code,
        message,
        stack_after(lines, line, most_calls)};
}

std::optional<CrashCause> death(const Lines& lines) {
    // Backwards, so that the latest sign counts when the log holds several.
    for (size_t i = lines.size(); i-- > 0;) {
        const std::string_view line = lines[i];
        if (const auto signal = signal_in(line)) return told_death(lines, i, "SIGNAL_" + *signal, 60);
        if (line.starts_with("FATAL:") || line.find("CrashHandlerException") != line.npos)
            return told_death(lines, i, "FATAL", 30);
        if (is_out_of_memory(line)) return CrashCause{CrashCause::OUT_OF_MEMORY, trimmed(line)};
    }
    return {};
}

}  // namespace

CrashCause cause_in(std::string_view log) {
    Lines lines = split(log, '\n');
    for (std::string_view& line : lines) line = without_time(line);
    if (const auto told = death(lines)) return *told;

    constexpr int LOOKED_AT = 15;
    std::string last;
    int looked_at = 0;
    // Empty lines don't count towards the fifteen. The first line that isn't empty is the log's
    // last, and is kept in case no error turns up.
    for (size_t i = lines.size(); i-- > 0 && looked_at < LOOKED_AT;) {
        const std::string line = trimmed(lines[i]);
        if (line.empty()) continue;
        if (looked_at++ == 0) last = line;
        if (begins_with_any(line, {"ERROR:", "SCRIPT ERROR:"}))
            return {CrashCause::LAST_ERROR, line, stack_after(lines, i, 30)};
    }
    constexpr auto
        NO_REASON = "La sessione precedente si e' chiusa senza passare dall'uscita (ultima riga del log: %s)";
    return {CrashCause::UNKNOWN, fill_text(NO_REASON, cut_to_length(last, 200))};
}
