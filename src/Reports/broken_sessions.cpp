/*
 * Collects the records that earlier runs left in the crash folder and makes a report of those that
 * the player didn't end himself. The constructor of BrokenSession gathers everything: logs,
 * events, the freeze record, the cause and what Android says. The other public methods only read
 * what it has stored. A run that the player closed goes into a short list instead of the queue.
 */
#include "src/Reports/broken_sessions.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/fill.h"
#include "engine/text/split.h"
#include "src/Reports/android_exits.h"
#include "src/Reports/crash_cause.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/log_excerpts.h"
#include "src/Reports/redaction.h"
#include "src/Reports/report_document.h"
#include "src/Reports/run_watch.h"

namespace {

// What is known of a run that broke off.
struct BrokenSession {
    BrokenSession(const Json& session_record, const CrashReportConfig& cfg);

    Json record;
    std::string log_file, log, trace, events;
    CrashCause cause;
    Json freeze;  // null: it never stood still
    Json exit;    // as Android tells it
    // Filled only on Android, and only when none of its exits belongs to this run's pid.
    AndroidExits other_exits;

    i64 inizio() const { return record.get("inizio", 0u); }  // a damaged record may say anything
    int pid() const { return record.get("pid", 0); }
    bool frozen() const { return freeze.get("in_corso", false); }
    // A game that stood still is reported even if Android says that the player closed it, since
    // the freeze may be why he did. Without an exit from Android the reason is empty and the run
    // counts as broken.
    bool ended_by_player() const {
        const std::string reason = exit.get("motivo", "");
        return (reason == "USER_REQUESTED" || reason == "USER_STOPPED") && !frozen();
    }
    Json report(Json head) const;

private:
    void find_cause();
    void ask_android();
    std::string message() const;
};

// The text of a whole number, or "?".
std::string known(const Json& value) {
    const std::optional<i64> number = value.whole();
    return number ? std::to_string(*number) : "?";
}

// What its record holds of the game, rather than of the run.
constexpr std::string_view OF_THE_GAME =
    "fase in_gioco mappa x y pg livello account server caricamento schermata fotogramma mem mem_picco render";

// The logs have to be there before find_cause, which reads nothing else. They are redacted as they
// are loaded, so the message and the calls that the cause takes from them come from redacted text
// too.
BrokenSession::BrokenSession(const Json& session_record, const CrashReportConfig& cfg) : record(session_record) {
    const LogExcerpts::Session session = {inizio(), pid()};
    log_file = session.engine_log();
    log = redacted(LogExcerpts::tail_of(log_file, i64(cfg.kb_log_precedente) * 1024));
    trace = redacted(session.trace(i64(cfg.kb_traccia) * 1024));
    events = session.events();
    const Json left = CrashFiles::read(RunWatch::freeze_record_of(pid()));
    // Pids are used again, so the start has to match as well before a freeze is taken for this
    // run's. The defaults differ on purpose: a freeze record without a start gives -1, which
    // doesn't equal the 0 of a session record without one.
    if (left.get("inizio", i64(-1)) == inizio()) freeze = left;
    if (!freeze.is_null() && !freeze["ultima_riga"].is_null())
        freeze.set("ultima_riga", redacted(freeze.get("ultima_riga", "")));
    find_cause();
    ask_android();
}

// The engine's log has the very last words, with the signal and its calls. The trace is written by a thread that dies
// with the others, and knows at best why the process was about to end.
void BrokenSession::find_cause() {
    cause = cause_in(log);
    // A certain cause from the log stands. Otherwise the trace, if there is one, has the last
    // word, and its answer replaces the log's.
    if (!cause.certain() && !trace.empty()) cause = cause_in(trace);
}

void BrokenSession::ask_android() {
    if (platform.system != "Android") return;
    constexpr int RECENT = 5;
    // Asks for this very pid first. If that brings nothing, the latest five of any process are
    // fetched, which can still go into the report as a hint when ours isn't among them.
    AndroidExits exits = android_exits(pid(), 1);
    if (exits.uscite.empty()) exits = android_exits(0, RECENT);
    const auto ours = [this](const Json& one) { return one.get("pid", 0) == pid(); };
    const auto found = std::ranges::find_if(exits.uscite, ours);
    if (found != exits.uscite.end()) {
        exit = *found;
        return;
    }
    other_exits = exits;
    // If the list has entries of other processes, android_exits has named no problem, so the
    // reason why ours is missing is given here.
    constexpr auto NOT_AMONG = "pid %d non fra le ultime %d uscite";
    if (other_exits.problem.empty()) other_exits.problem = fill_text(NOT_AMONG, pid(), exits.uscite.size());
}

// Begins with the cause and appends the rest behind " | ". Only a freeze is put in front, so that
// it is read before whatever the log ended with.
std::string BrokenSession::message() const {
    std::string text = cause.message;
    if (!exit.is_null()) {
        constexpr auto ANDROID = " | Android: %s stato %s, %s, memoria del processo PSS %s MB / RSS %s MB";
        const std::string reason = exit.get("motivo", ""), state = known(exit["stato"]);
        const std::string description = exit.get("descrizione", "");
        text += fill_text(ANDROID, reason, state, description, known(exit["pss_mb"]), known(exit["rss_mb"]));
    }
    if (frozen()) {
        constexpr auto FROZEN = "gioco fermo da %s s quando e' stato chiuso (%s) | ";
        text = fill_text(FROZEN, freeze.get("fermo_s", "?"), freeze.get("dove", "")) + text;
    }
    if (!record["schermata"].is_null()) text += " | schermata: " + record.get("schermata", "");
    if (!record["caricamento"].is_null()) text += " | ultima fase: " + record.get("caricamento", "");
    const Json mem = record["mem"];
    if (mem.size() > 0) {
        // The native heap is preferred; statica_mb stands in when the record lacks it.
        const Json heap = mem["heap_nativo_mb"].is_null() ? mem["statica_mb"] : mem["heap_nativo_mb"];
        constexpr auto MEMORY = " | memoria: heap %s MB, video %s MB, processo %s MB";
        text += fill_text(MEMORY, known(heap), known(mem["video_mb"]), known(mem["processo_mb"]));
    }
    return text;
}

Json BrokenSession::report(Json head) const {
    // The logs come first, then Android, then the freeze. If the logs tell nothing, an exit with
    // the reason ANR gives ANDROID_ANR, and GIOCO_FERMO is left for frozen runs of which Android
    // had no exit.
    std::string code = cause.code;
    if (code == CrashCause::UNKNOWN && !exit.is_null()) code = "ANDROID_" + exit.get("motivo", "");
    if (code == CrashCause::UNKNOWN && frozen()) code = "GIOCO_FERMO";
    head.set("exception", {{"code_name", code}, {"message", message()}});
    if (!freeze.is_null()) head.set("blocco", freeze);
    if (!exit.is_null()) {
        head.set("android_uscita", exit);
    } else if (platform.system == "Android") {
        head.set("android_uscite_recenti", other_exits.uscite);
        head.set("android_uscita_errore", other_exits.problem);
    }
    Json session = record;
    session.remove("stato");
    // The run lived at least until its last sign: a start of 1000 and a sign at 1090 give 90. If
    // the sign is missing or lies before the start, the difference is negative and becomes 0.
    session.set("durata_s_almeno", std::max<i64>(0, record.get("ultimo_segno", 0u) - inizio()));
    head.set("sessione_chiusa", session);
    // Calls found in the logs are preferred. Android's are only readable pieces of its trace, and
    // serve when the logs gave no calls at all.
    const bool told_by_android = cause.stack.empty() && exit["traccia"].size() > 0;
    head.set("stack_trace", told_by_android ? exit["traccia"] : Json(cause.stack));
    Json logs = {{"velmo_log_precedente", ReportDocument::packed(log)}};
    if (!trace.empty()) logs.set("traccia_precedente", ReportDocument::packed(trace));
    if (!events.empty()) logs.set("traccia_eventi", ReportDocument::packed(events));
    head.set("logs", logs);
    // Keeps the name without its folders. With no slash, npos + 1 wraps to 0 and the whole text
    // stays.
    head.set("file_log_precedente", log_file.substr(log_file.rfind('/') + 1));
    // Copies these fields out for the game's state; they remain in sessione_chiusa as well. Those
    // that the record lacks are left out rather than sent as null.
    Json game = Json::object();
    for (const std::string_view name : split(OF_THE_GAME, ' '))
        if (!record[name].is_null()) game.set(name, record[name]);
    head.set("game_state", game);
    return head;
}

// The player has swiped it away: that is no fault, but it is remembered.
void remember_end_by_player(const BrokenSession& session) {
    constexpr size_t REMEMBERED = 20;
    const std::string file = CrashFiles::FOLDER + "uscite_utente.json";
    std::vector<Json> exits = CrashFiles::read(file)["uscite"].items();
    exits.push_back({
        {"inizio", session.inizio()},
        {"ultimo_segno", session.record.get("ultimo_segno", i64(0))},
        {"schermata", session.record.get("schermata", "")},
        {"fase", session.record.get("fase", -1)},
        {"android", session.exit},
    });
    // New ones are added at the end, so the oldest stand in front: of 21 entries the first goes.
    if (exits.size() > REMEMBERED) exits.erase(exits.begin(), exits.end() - REMEMBERED);
    CrashFiles::write(file, {{"uscite", exits}});
    constexpr auto NO_REPORT = "[CrashReporter] la sessione precedente l'ha chiusa il giocatore (%s): nessun report";
    log_line(NO_REPORT, session.exit.get("motivo", ""));
}

}  // namespace

void report_broken_sessions(
    const CrashReportConfig& cfg, const std::function<Json(const std::string& type)>& head,
    const std::function<void(const Json& report)>& queue
) {
    for (const std::string& name : user_data.files_in(CrashFiles::FOLDER)) {
        if (!name.starts_with("chiusura_") || !name.ends_with(".json")) continue;
        // Has to be read before the file is removed below; from then on this copy is all there is.
        const Json record = CrashFiles::read(CrashFiles::FOLDER + name);
        // Before anything else: what is in it may never end another start. Whoever removes it reports it.
        if (!user_data.remove(CrashFiles::FOLDER + name)) continue;
        // By now the record is gone even if such reports are switched off, so switching them on
        // later doesn't bring up old runs.
        if (record.size() == 0 || !cfg.chiusure_anomale) continue;
        const BrokenSession session(record, cfg);
        if (session.ended_by_player()) {
            remember_end_by_player(session);
            continue;
        }
        const Json report = session.report(head("crash"));
        queue(report);
        const LocalTime began = platform.local_time(double(session.inizio()));
        constexpr auto BROKEN = "[CrashReporter] chiusura anomala della sessione del %04d-%02d-%02d %02d:%02d:%02d: %s";
        // Read back from the report, because report() may have replaced an unknown cause with
        // Android's reason or the freeze.
        const std::string code = report["exception"].get("code_name", "");
        log_line(BROKEN, began.year, began.month, began.day, began.hour, began.minute, began.second, code);
    }
}
