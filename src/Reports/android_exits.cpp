/*
 * Turns what the platform knows of earlier ends of the game into JSON records. The entries that
 * arrived as fields are used first; only if there are none is the plain text searched, and only if
 * that fails too is a problem put into words. Both ways write the same keys for pid, reason,
 * status and importance, but records made from text are marked with dal_testo and have no memory
 * figures, time or trace.
 */
#include "src/Reports/android_exits.h"

#include <algorithm>
#include <array>

#include "engine/platform/platform.h"
#include "engine/text/fill.h"
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "engine/text/utf8.h"

namespace {

// These must agree with the places of the same names in name_of.
enum { CRASH_NATIVE = 5, ANR = 6 };

// The place in the list is the number itself, so names can't be reordered. Numbers outside it are
// kept as digits: 17 becomes "17", and the -1 of a text without a reason becomes "-1".
std::string name_of(int reason) {
    constexpr std::array NAMES = {
        "UNKNOWN",
        "EXIT_SELF",
        "SIGNALED",
        "LOW_MEMORY",
        "CRASH",
        "CRASH_NATIVE",
        "ANR",
        "INITIALIZATION_FAILURE",
        "PERMISSION_CHANGE",
        "EXCESSIVE_RESOURCE_USAGE",
        "USER_REQUESTED",
        "USER_STOPPED",
        "DEPENDENCY_DIED",
        "OTHER",
        "FREEZER",
        "PACKAGE_STATE_CHANGE",
        "PACKAGE_UPDATED",
    };
    return reason >= 0 && reason < std::ssize(NAMES) ? NAMES[reason] : std::to_string(reason);
}

Json record_of(const EarlierExits::Exit& exit) {
    Json record = {
        {"pid", exit.process_id},
        {"motivo", name_of(exit.reason)},
        {"codice", exit.reason},
        {"stato", exit.status},
        {"importanza", exit.importance},
        {"pss_mb", exit.proportional_kb / 1024},
        {"rss_mb", exit.resident_kb / 1024},
        {"quando", exit.unix_ms / 1000},
    };
    if (exit.description) record.set("descrizione", *exit.description);
    if (exit.reason == CRASH_NATIVE || exit.reason == ANR) record.set("traccia", texts_in_trace(exit.trace));
    return record;
}

// Of "pid=4711" the number; -1 if there is none.
int number_after(std::string_view text, std::string_view key) {
    const auto is_of_word = [](char letter) { return std::isalnum(u8(letter)) || letter == '_'; };
    // A hit counts only as a whole word with '=' right behind it: in "subreason=3 reason=5" the
    // key "reason" passes over the first and gives 5.
    for (size_t at = 0; (at = text.find(key, at)) != text.npos; at += key.size()) {
        const std::string_view rest = text.substr(at + key.size());
        if ((at > 0 && is_of_word(text[at - 1])) || !rest.starts_with('=')) continue;
        // The end is looked for from the second character of the value on, so that a minus sign
        // may stand first: "=-1 " gives "-1".
        const std::string_view number = rest.substr(1, rest.find_first_not_of("0123456789", 2) - 1);
        if (const auto read = read_number<int>(number)) return *read;
    }
    return -1;
}

std::string description_in(std::string_view text) {
    constexpr std::string_view KEY = "description=";
    const size_t at = text.find(KEY);
    if (at == text.npos) return "";
    text.remove_prefix(at + KEY.size());
    // A description is free text with blanks and commas of its own, so it ends only where one of
    // these known fields begins.
    for (const std::string_view next : {" state=", " trace="}) text = text.substr(0, text.find(next));
    // Peels from the outside inwards: "killed), " loses the comma and then the bracket, and
    // "killed)]" of the last entry loses "]" before ")".
    for (const std::string_view end : {", ", "]", ")"})
        if (text.ends_with(end)) text.remove_suffix(end.size());
    return std::string(text);
}

}  // namespace

// On Android either uscite or problem is filled; elsewhere both stay empty.
AndroidExits android_exits(int pid, int most) {
    if (platform.system != "Android") return {};
    const EarlierExits known = platform.earlier_exits(pid, most);
    AndroidExits exits;
    for (const EarlierExits::Exit& exit : known.exits) exits.uscite.push_back(record_of(exit));
    if (exits.uscite.empty()) exits.uscite = exits_in_text(known.text);
    if (!exits.uscite.empty()) return exits;
    constexpr auto UNREADABLE = "%d uscite, elementi non leggibili (%s)";
    if (known.count > 0) exits.problem = fill_text(UNREADABLE, known.count, known.problem);
    else if (!known.problem.empty()) exits.problem = known.problem;
    else exits.problem = fill_text("nessuna uscita registrata da Android per il pid %d", pid);
    return exits;
}

std::vector<Json> exits_in_text(std::string_view text) {
    constexpr size_t ENOUGH = 900;
    std::vector<Json> exits;
    // What stands before the first entry comes out as a part too, and is dropped for having no
    // pid.
    for (const std::string_view part : split(text, "ApplicationExitInfo(")) {
        if (part.find("pid=") == part.npos) continue;
        const int reason = number_after(part, "reason");
        Json record = {
            {"pid", number_after(part, "pid")},
            {"motivo", name_of(reason)},
            {"codice", reason},
            {"stato", number_after(part, "status")},
            {"importanza", number_after(part, "importance")},
            {"dal_testo", true},
            {"testo", cut_to_bytes(part, ENOUGH)},
        };
        if (const std::string description = description_in(part); !description.empty())
            record.set("descrizione", description);
        exits.push_back(record);
    }
    return exits;
}

std::vector<std::string> texts_in_trace(std::string_view trace) {
    constexpr size_t LOOKED_AT = 400000, SHORTEST = 6, MOST = 80;
    constexpr std::string_view TELLING[] = {".so", "signal", "SIG", "Abort", "fault", "::"};
    // A text must have six characters or more and either begin like a mangled C++ name or hold one
    // of the telling pieces: "libgame.so" passes, "main.c" doesn't.
    const auto tells = [&](std::string_view text) {
        const auto has = [text](std::string_view part) { return text.find(part) != text.npos; };
        return text.size() >= SHORTEST && (text.starts_with("_Z") || std::ranges::any_of(TELLING, has));
    };
    std::vector<std::string> texts;
    trace = trace.substr(0, LOOKED_AT);
    for (size_t begin = 0, at = 0; at < trace.size() && texts.size() < MOST; ++at) {
        // The trace is binary, so runs of printable ASCII are cut out of it; a byte outside that
        // range ends the run, and the next one begins behind it.
        if (trace[at] >= ' ' && trace[at] <= '~') continue;
        if (const std::string_view text = trace.substr(begin, at - begin); tells(text)) texts.emplace_back(text);
        begin = at + 1;
    }
    return texts;
}
