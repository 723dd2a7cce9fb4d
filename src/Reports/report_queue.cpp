/*
 * Each report becomes one JSON file in the queue folder, written by add() on the caller's thread
 * and sent by send_all() on the worker's. Between those two only the files are shared; _sent
 * carries the outcome of a round to result(), which reads it once the worker has ended. A file
 * leaves the queue when it is empty, when the server has given a final answer, or when add() finds
 * too many.
 */
#include "src/Reports/report_queue.h"

#include <algorithm>

#include "engine/files/file_lock.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/own_work.h"
#include "src/Reports/report_document.h"

using CrashFiles::QUEUE;

namespace {

// Counts up from the present millisecond until a name is free, so a second report of the same type
// in one millisecond gets the next number: 1700000000000_x.json, then 1700000000001_x.json.
std::string free_name(const std::string& type) {
    for (i64 time = i64(platform.unix_time() * 1000);; ++time) {
        const std::string name = fill_text("%d_%s.json", time, type);
        if (!user_data.exists(QUEUE + name)) return name;
    }
}

}  // namespace

std::vector<std::string> ReportQueue::files() {
    std::vector<std::string> names = user_data.files_in(QUEUE);
    std::erase_if(names, [](const std::string& name) { return !name.ends_with(".json"); });  // is being written
    return names;
}

ReportQueue::Queued ReportQueue::add(const Json& report, const CrashReportConfig& cfg) {
    const std::string type = report.get("type", "x");
    const bool whole = type == "segnalazione";  // the player has chosen what it holds
    const std::string text = whole ? ReportDocument::written(report) : ReportDocument::fitted(report, cfg.max_kb);
    const std::string file = QUEUE + free_name(type);
    // Errors come while somebody plays, who shouldn't wait for the disk.
    const bool written = report["errori"].is_null() ? user_data.write(file, text)
                                                    : user_data.write_unsynced(file, text);
    if (!written) return {};
    const std::vector<std::string> waiting = files();
    // With max_coda at 20 and 23 files waiting, i takes 0, 1 and 2, and those three go. Adding on
    // the left avoids a difference that would wrap around when fewer files wait than may.
    for (size_t i = 0; i + size_t(cfg.max_coda) < waiting.size(); ++i) user_data.remove(QUEUE + waiting[i]);
    return {file.substr(QUEUE.size()), text.size()};
}

void ReportQueue::send(ReportEndpoints endpoints) {
    _begun = true;
    _sent = false;
    _worker.start([this, endpoints = std::move(endpoints)](const std::stop_token& stop) {
        const OwnWork own;
        _sent = send_all(stop, endpoints);
    });
}

std::optional<bool> ReportQueue::result() {
    if (!_begun || _worker.running()) return {};
    _worker.stop();  // it has ended: from here on, what it wrote is ours
    _begun = false;
    return _sent;
}

bool ReportQueue::send_all(const std::stop_token& stop, const ReportEndpoints& endpoints) {
    constexpr double PAUSE = 1.5;
    const FileLock lock(CrashFiles::FOLDER + "coda.lock");
    if (!lock.take_alone()) return true;  // another client sends them
    // The list is read once, so a report added during the round waits for the next one.
    for (const std::string& name : files()) {
        const std::string text = user_data.read_text(QUEUE + name);
        if (text.empty()) {
            user_data.remove(QUEUE + name);
            continue;
        }
        const PostedReport posted = post_report(stop, endpoints, text);
        // A stop with no answer leaves the file for later. If an answer did come, it is still
        // dealt with below, or a report already taken would be sent twice.
        if (stop.stop_requested() && posted.status == 0) return false;
        if (posted.worth_another_try()) {
            const std::string reason = posted.status ? fill_text("HTTP %d", posted.status) : "rete";
            log_line("[CrashReporter] invio non riuscito (%s), riprovo piu' tardi", reason);
            return false;
        }
        // Refused reports go too: kept, they would be posted again in every round.
        user_data.remove(QUEUE + name);
        if (posted.accepted())
            log_line("[CrashReporter] report inviato: %s -> %s HTTP %d", name, posted.url, posted.status);
        else log_line("[CrashReporter] report rifiutato: %s HTTP %d", name, posted.status);
        if (platform.stopped_within(stop, PAUSE)) return false;
    }
    return true;
}
