/*
 * Gathers errors from the log and turns them into batches for reports. hear() stores entries under
 * the lock; next() takes them all out at once, joins equal ones by their signature, drops those
 * reported often enough today and describes the rest as JSON. Only the pending entries and the
 * count of lost ones are guarded by the lock. The other members are used by next() without it, so
 * next() belongs to one thread at a time. Counts per day are kept in a file, the number of reports
 * only for this run.
 */
#include "src/Reports/error_batches.h"

#include <algorithm>
#include <utility>

#include "engine/data/cryptography.h"
#include "engine/platform/platform.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/own_work.h"
#include "src/Reports/redaction.h"

namespace {

const std::string COUNTERS = CrashFiles::FOLDER + "contatori.json";

// What a kind of log entry is called in signatures and reports, its code there, and the setting
// that switches it on.
struct Kind {
    const char* name;
    const char* code;
    bool CrashReportConfig::*wanted;
};
const Kind& kind_of(const LogEntry& entry) {
    // Indexed by the entry's kind, so the rows must keep the order of LogEntry's kinds. A plain
    // line has no row; hear() turns it away before it can get here.
    static constexpr Kind KINDS[] = {
        {"errore", "ENGINE_ERROR", &CrashReportConfig::errori_motore},
        {"avviso", "ENGINE_ERROR", &CrashReportConfig::avvisi},
        {"script", "SCRIPT_ERROR", &CrashReportConfig::errori_script},
        {"shader", "SHADER_ERROR", &CrashReportConfig::errori_shader},
    };
    return KINDS[entry.kind];
}

// The reports' own faults stay out, except for those that a trial makes on purpose.
bool is_own(const LogEntry& entry) {
    const bool trial = (entry.function + entry.backtrace).find("_prova") != std::string::npos;
    return OwnWork::going_on() && !trial;
}

// An empty text would be found in every entry, which is why CrashReportConfig::read() erases
// those.
bool is_ignored(const LogEntry& entry, const std::vector<std::string>& ignora) {
    return std::ranges::any_of(ignora, [&entry](const std::string& text) {
        return entry.text.find(text) != std::string::npos || entry.file.find(text) != std::string::npos;
    });
}

// A whole run of digits becomes a single '#', so "item 7 of 12" and "item 15 of 300" both give
// "item # of #".
std::string without_numbers(const std::string& text) {
    std::string result;
    for (const char letter : text) {
        const bool digit = letter >= '0' && letter <= '9';
        if (!digit) result += letter;
        else if (!result.ends_with('#')) result += '#';
    }
    return result;
}

// The date is local, so the daily counts start again at the player's midnight.
std::string today() {
    const LocalTime time = platform.local_time(platform.unix_time());
    return fill_text("%04d-%02d-%02d", time.year, time.month, time.day);
}

}  // namespace

void ErrorBatches::hear(const LogEntry& entry) {
    constexpr size_t MOST = 300, LONGEST_BACKTRACE = 4000;
    if (entry.kind == LogEntry::line || is_own(entry)) return;
    // Copied before the lock is taken, so that threads that log at the same time wait only for the
    // push.
    Captured captured = {entry, platform.milliseconds()};
    captured.entry.backtrace.resize(std::min(entry.backtrace.size(), LONGEST_BACKTRACE));
    const std::lock_guard held(_lock);
    // With 300 waiting, the earliest are kept and later ones only counted; the count goes into the
    // next batch.
    if (_pending.size() < MOST) _pending.push_back(std::move(captured));
    else ++_lost;
}

bool ErrorBatches::pending() const {
    const std::lock_guard held(_lock);
    return !_pending.empty();
}

// Joins kind, place and message, as in "errore|items.cpp:88|no item #". The place is the innermost
// call if the backtrace has one, otherwise file and row; its numbers stay, so the same text from
// two rows makes two errors.
std::string ErrorBatches::firma(const LogEntry& entry) {
    constexpr std::string_view INNERMOST = "[0] ";
    constexpr size_t LONGEST = 160;
    std::string place = fill_text("%s:%d", entry.file, entry.row);
    if (const size_t at = entry.backtrace.find(INNERMOST); at != std::string::npos) {
        const size_t begin = at + INNERMOST.size();
        place = trimmed(entry.backtrace.substr(begin, entry.backtrace.find('\n', begin) - begin));
    }
    // Redaction has to come first: with its digits replaced, a secret would no longer be
    // recognised.
    const std::string message = cut_to_length(without_numbers(redacted(entry.text)), LONGEST);
    return fill_text("%s|%s|%s", kind_of(entry).name, place, message);
}

std::optional<ErrorBatch> ErrorBatches::next(const CrashReportConfig& cfg) {
    std::unique_lock held(_lock);
    // Both are emptied in one locked step, and the slow work on the copy is done without the lock,
    // so hear() can go on.
    const std::vector<Captured> errors = std::exchange(_pending, {});
    const int lost = std::exchange(_lost, 0);
    held.unlock();

    // The pending errors have been taken out by now, so past this limit they are dropped and don't
    // pile up.
    if (_reports >= cfg.max_report_sessione) return {};
    const std::vector<Group> groups = allowed(grouped(errors, cfg), cfg);
    if (groups.empty()) return {};
    ++_reports;
    const auto is_script = [](const Group& group) { return group.first.entry.kind == LogEntry::script; };
    ErrorBatch batch = {.of_script = std::ranges::any_of(groups, is_script), .lost = lost};
    batch.code_name = batch.of_script ? "SCRIPT_ERROR" : kind_of(groups.front().first.entry).code;
    for (const Group& group : groups) batch.errori.push_back(told(group));
    return batch;
}

std::vector<ErrorBatches::Group> ErrorBatches::grouped(
    const std::vector<Captured>& errors, const CrashReportConfig& cfg
) {
    std::vector<Group> groups;
    for (const Captured& error : errors) {
        if (!(cfg.*kind_of(error.entry).wanted) || is_ignored(error.entry, cfg.ignora)) continue;
        const std::string firma = ErrorBatches::firma(error.entry);
        // Groups stay in the order in which their errors first came, and each keeps its first
        // entry; repeats only raise the count.
        const auto known = std::ranges::find(groups, firma, &Group::firma);
        if (known != groups.end()) ++known->volte;
        else groups.push_back({firma, error});
    }
    return groups;
}

// `crash/contatori.json` holds how many of today's reports had which error.
std::vector<ErrorBatches::Group> ErrorBatches::allowed(std::vector<Group> groups, const CrashReportConfig& cfg) {
    constexpr size_t KEY = 16;
    if (groups.empty()) return {};
    const Json counters = CrashFiles::read(COUNTERS);
    // Counts from another day are disregarded, as is a file that can't be read.
    Json firme = counters.get("giorno", "") == today() ? counters["firme"] : Json::object();
    std::vector<Group> chosen;
    for (Group& group : groups) {
        const std::string key = sha256(as_bytes(group.firma)).substr(0, KEY);
        const int reported = firme.get(key, 0);
        // With `max_per_firma` at 3, an error that has been in 0, 1 or 2 reports today passes, and
        // the next time it is held back. Reports count here, not how often the error came.
        if (reported >= cfg.max_per_firma || std::ssize(chosen) >= cfg.max_errori_report) {
            // Remembered so that told() can mention these the next time the error does get into a
            // report.
            _quiet[group.firma] += group.volte;
            continue;
        }
        firme.set(key, reported + 1);
        chosen.push_back(std::move(group));
    }
    if (!chosen.empty()) CrashFiles::write(COUNTERS, {{"giorno", today()}, {"firme", firme}});
    return chosen;
}

Json ErrorBatches::told(const Group& group) {
    const LogEntry& entry = group.first.entry;
    Json told = {
        {"firma", group.firma},
        {"tipo", kind_of(entry).name},
        {"messaggio", redacted(entry.text)},
        {"dettaglio", ""},
        {"file", entry.file},
        {"riga", entry.row},
        {"funzione", entry.function},
        {"stack", redacted(entry.backtrace)},
        {"volte", group.volte},
        {"secondi_dall_avvio", group.first.at / 1000},
    };
    // Told once and then forgotten, so the next report counts only from here on.
    if (const auto quiet = _quiet.find(group.firma); quiet != _quiet.end()) {
        told.set("volte_non_segnalate_prima", quiet->second);
        _quiet.erase(quiet);
    }
    return told;
}
