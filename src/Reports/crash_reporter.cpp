/*
 * Collects what goes wrong in the running game, and keeps making reports apart from sending them.
 * Log entries go to the error batches and the run watch; every two seconds _ciclo writes notes for
 * the next run, turns pending errors into a report and lets the queue send when its time has come.
 * Reports are added to the queue even while sending is off. Each frame, update() gives the watch a
 * beat and follows the screen, whose name goes into the notes. The settings must be read before
 * the cycle starts, and leaving() makes its last report before it lets go of the log.
 */
#include "src/Reports/crash_reporter.h"

#include <algorithm>
#include <ctime>

#include "engine/core/secrets.h"
#include "engine/data/cryptography.h"
#include "engine/data/text_forms.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/lower_case.h"
#include "engine/text/split.h"
#include "engine/text/trim.h"
#include "src/Network/build_settings.h"
#include "src/Reports/broken_sessions.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/log_excerpts.h"
#include "src/Reports/machine_state.h"
#include "src/Reports/own_work.h"
#include "src/Reports/report_document.h"
#include "src/Reports/reported_game.h"
#include "src/Reports/sessione_guardia.h"
#include "src/Services/locale.h"

namespace {

const std::string HWID = CrashFiles::FOLDER + "hwid.txt";

// _ciclo compares these times only every 2 seconds, so a sending can start that much later than
// they say.
constexpr i64 FIRST_SEND_MS = 4000, SEND_AGAIN_MS = 60000, LOOK_AGAIN_MS = 5000;

std::string upper_case(std::string text) {
    // The cast matters: std::toupper is undefined for a negative value, which a char beyond ASCII
    // can have.
    for (char& letter : text) letter = char(std::toupper(u8(letter)));
    return text;
}

// Those that nobody types here.
void keep_known_secrets() {
    keep_secret(build_settings.storage_password);
    keep_secret(platform.environment("QW_TEST_PASS"));
    for (const char* name : {"--pass", "--password"}) keep_secret(platform.argument(name).value_or(""));
    // The same key can turn up in a text as hex of either case or as Base64, so each form is kept
    // by itself.
    const Bytes& key = build_settings.whitelist.key;
    for (const std::string& form : {to_hex(key), upper_case(to_hex(key)), to_base64(key)}) keep_secret(form);
}

std::string utc(double unix_time) {  // "2026-12-31T14:16:23Z"
    const auto whole = static_cast<std::time_t>(unix_time);
    // tm counts years from 1900 and months from 0: December 2026 is held as 126 and 11.
    std::tm time = {};
    gmtime_r(&whole, &time);
    constexpr auto FORM = "%04d-%02d-%02dT%02d:%02d:%02dZ";
    return fill_text(FORM, time.tm_year + 1900, time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min, time.tm_sec);
}

}  // namespace

CrashReporter::CrashReporter() : Node("CrashReporter") {
    user_data.make_folder(CrashFiles::QUEUE);
    keep_known_secrets();
    // Watching begins in the constructor, so errors logged before the node enters the tree are
    // collected too.
    _cattura = watch_log([errors = _errors, watch = _watch](const LogEntry& entry) {
        watch->hear(entry);
        errors->hear(entry);
    });
}

// ---- From its start to its end ----

void CrashReporter::entered() {
    // While such an object lives, ErrorBatches drops the errors that are logged, apart from those
    // of trials. Otherwise a fault in reporting could lead to a report about itself, and so on.
    const OwnWork own;
    // Comes first, because the reports on broken sessions and the cycle below both work with cfg.
    carica_config();
    every(2, [this] { _ciclo(); });
    guarded([this] {
        report_broken_sessions(
            cfg,
            [this](const std::string& type) { return head(type); },
            [this](const Json& report) { queue(report); }
        );
    });
    const auto* guard = service<SessioneGuardia>();
    _watch->start(guard ? guard->inizio() : 0);
    _next_send_ms = platform.milliseconds() + FIRST_SEND_MS;
    tree().went_to_background.connect(this, [this] {
        _watch->set_paused(true);
        log_line("[CrashReporter] gioco in pausa (Android: in background)");
    });
    tree().came_to_foreground.connect(this, [this] {
        _watch->set_paused(false);
        log_line("[CrashReporter] gioco ripreso");
    });
    _prova_crash();
}

void CrashReporter::leaving() {
    const OwnWork own;
    // Makes a report of the last errors without waiting for `intervallo_s`. The sender is stopped
    // right after, so the report is left in the queue for a later run.
    if (_errors->pending()) report_errors();
    _cattura.reset();
    _queue.stop();
    _poster.stop();
    end_posting();
    _watch->stop();
}

void CrashReporter::update(double) {
    const OwnWork own;
    _watch->beat();
    follow_screen();
}

// Each of the three jobs keeps its own time, so a long `intervallo_s` does not hold up the notes
// or the sending.
void CrashReporter::_ciclo() {
    constexpr i64 BETWEEN_NOTES = 5000;
    const OwnWork own;
    const i64 now = platform.milliseconds();
    if (now - _annotated_ms >= BETWEEN_NOTES) {
        _annotated_ms = now;
        annotate();
    }
    if (_errors->pending() && double(now - _last_batch_ms) >= cfg.intervallo_s * 1000) {
        // Set before the batch is made, so a batch that turns out not worth a report also uses up
        // the interval. With 20 s, one at 50000 ms is followed by the next at 70000 ms at the
        // earliest.
        _last_batch_ms = now;
        report_errors();
    }
    if (now >= _next_send_ms && attivo()) send_queue();
}

// ---- Settings ----

void CrashReporter::carica_config() { cfg = CrashReportConfig::read(); }

// Needs all three: reporting switched on, at least one address, and an exported game or leave to
// send from the sources.
bool CrashReporter::attivo() const { return cfg.attivo && !cfg.url.empty() && (platform.exported || cfg.da_sorgenti); }

// ---- What the next run should know, if this one breaks off ----

void CrashReporter::annotate() {
    // Called for its side effect: once the game's controller is there, this writes its id to the
    // file where later runs find it.
    hwid();
    auto* guard = service<SessioneGuardia>();
    if (!guard) return;
    const Json memory = memoria();
    // Keeps the highest value seen under each name: 210 and then 180 leaves 210. Peaks between two
    // calls of annotate() go unnoticed.
    for (const auto& [name, value] : memory.entries())
        _mem_picco.set(name, std::max(value.as(i64(0)), _mem_picco.get(name, i64(0))));
    Json notes = stato_gioco();
    notes.set("ultimo_segno", i64(platform.unix_time()));
    notes.set("versione_codice", versions()["codice"]);
    notes.set("mem", memory);
    notes.set("mem_picco", _mem_picco);
    if (!_caricamento.empty()) notes.set("caricamento", _caricamento);
    if (!_schermata.empty()) notes.set("schermata", _schermata);
    notes.set("fotogramma", tree().frame_number());
    notes.set("render", MachineState::render());
    guard->annota(notes);
}

void CrashReporter::follow_screen() {
    constexpr int FRAMES_BETWEEN = 15;
    const ReportedGame* game = reported_game();
    const int phase = game ? game->fase() : -1;
    // Asks for the screen every 15 frames, or at once when the phase changes. _fase is empty at
    // first and so equals no number, not even -1, which makes the very first call look.
    if (++_frames_since_look < FRAMES_BETWEEN && phase == _fase) return;
    _frames_since_look = 0;
    _fase = phase;
    const std::string seen = game ? game->schermata() : "avvio";
    if (seen == _schermata) return;
    _schermata = seen;
    log_line("[CrashReporter] schermata: %s", seen);
    tell_place();
    annotate();
}

// The text and the place change with each call, but the notes are written at most once in 150 ms,
// since loading can report many small steps. After a write at 1000 ms, a call at 1100 ms writes
// only if it is forced. A text that was passed over still reaches the notes with the next
// annotate(), unless a newer one has replaced it.
void CrashReporter::fase_caricamento(const std::string& testo, bool forza) {
    constexpr i64 BETWEEN_NOTES = 150;
    const OwnWork own;
    _caricamento = testo;
    tell_place();
    const i64 now = platform.milliseconds();
    if (!forza && now - _loading_annotated_ms < BETWEEN_NOTES) return;
    _loading_annotated_ms = now;
    annotate();
}

void CrashReporter::tell_place() {
    // Before there is a game this gives "avvio | caricamento: village: piazzo 3/20", and just
    // "avvio" when nothing is loading.
    _watch->set_place(_schermata + (_caricamento.empty() ? "" : " | caricamento: " + _caricamento));
}

// ---- Reports ----

// When the game ends, those who know have left before.
const Json& CrashReporter::versions() {
    // Looked up anew on each call while the guard is among the services; after that the copy made
    // earlier is used.
    if (_versions.is_null() || service<SessioneGuardia>()) _versions = MachineState::versioni();
    return _versions;
}

// The part that reports have in common, to which the caller adds its own fields. A version that
// isn't known shows as "?".
Json CrashReporter::head(const std::string& type) {
    const Json state = stato_gioco(), build = versions();
    const auto* locale = service<Locale>();
    return {
        {"type", type},
        {"platform", lower_case(platform.system)},
        {"client", "velmo"},
        {"timestamp", utc(platform.unix_time())},
        {"hwid", hwid()},
        {"server_name", state.get("server", "")},
        {"client_version", fill_text("apk %s / codice %s", build.get("apk", "?"), build.get("codice", "?"))},
        {"versioni", build},
        {"locale", locale ? locale->get_locale() : ""},
        {"system", MachineState::system()},
        {"game_state", state},
        {"reporter", ReportDocument::VERSIONE},
        {"uptime_s", platform.milliseconds() / 1000},
    };
}

void CrashReporter::report_errors() {
    const std::optional<ErrorBatch> batch = _errors->next(cfg);
    if (!batch) return;
    // next() gives no batch without errors, so there is a first one. It stands for the whole
    // report in "exception" and "stack_trace", while "errori" holds them all.
    const Json& first = batch->errori.front();
    Json report = head(batch->of_script ? "script_error" : "engine_error");
    report.set(
        "exception",
        {
            {"code_name", batch->code_name},
            {"message", first["messaggio"]},
            {"file", first["file"]},
            {"line", first["riga"]},
            {"function", first["funzione"]},
        }
    );
    report.set("errori", batch->errori);
    // The loop's views point into this string, so it has to outlive them; the calls are copied
    // before they go into the report.
    const std::string stack = first.get("stack", "");
    std::vector<std::string> calls;
    for (const std::string_view call : split(stack, '\n'))
        if (!call.empty()) calls.emplace_back(call);
    report.set("stack_trace", calls);
    if (batch->lost) report.set("errori_persi", batch->lost);
    // `kb_log` counts in KB, so 48 asks for 49152 bytes.
    const std::string log = LogExcerpts::tail_of(LogExcerpts::ENGINE_LOG, i64(cfg.kb_log) * 1024);
    report.set("logs", {{"velmo_log_tail", ReportDocument::packed(log)}});
    queue(report);
}

void CrashReporter::queue(const Json& report) const {
    const ReportQueue::Queued queued = ReportQueue::add(report, cfg);
    if (queued.file.empty()) return;
    const std::string off = attivo() ? "" : " - invio spento (sorgenti: -- --crash-report)";
    log_line("[CrashReporter] report in coda: %s (%d KB)%s", queued.file, queued.size / 1024, off);
}

// One step of sending, taken again by _ciclo once _next_send_ms is reached. While a sending runs,
// nothing changes. If one ended with something unsent, the next try waits 60 seconds; if the queue
// is empty, the next look comes in 5. Otherwise what waits is sent now.
void CrashReporter::send_queue() {
    if (_queue.sending()) return;
    const i64 now = platform.milliseconds();
    // Two questions in one: whether there is a result at all, and whether it says that something
    // was left over. No result must not count as a failure.
    if (const auto all_sent = _queue.result(); all_sent && !*all_sent) _next_send_ms = now + SEND_AGAIN_MS;
    else if (ReportQueue::files().empty()) _next_send_ms = now + LOOK_AGAIN_MS;
    else _queue.send({.url = cfg.url, .timeout_s = cfg.timeout_s});
}

// ---- What reports tell ----

Json CrashReporter::memoria() const { return MachineState::memoria(); }

std::string CrashReporter::hwid() {
    if (!_hwid.empty()) return _hwid;
    if (ReportedGame* game = reported_game()) {
        _hwid = game->hwid();
        user_data.write_unsynced(HWID, _hwid);
        return _hwid;
    }
    constexpr size_t LENGTH = 16;
    const std::string known = trimmed(user_data.read_text(HWID));
    return known.empty() ? upper_case(sha256(as_bytes(platform.device_id)).substr(0, LENGTH)) : known;
}

Json CrashReporter::stato_gioco() const {
    const ReportedGame* game = reported_game();
    return game ? game->stato_gioco() : Json::object();
}

std::vector<std::string> CrashReporter::finestre_aperte() const {
    const ReportedGame* game = reported_game();
    return game ? game->finestre_aperte() : std::vector<std::string>();
}

std::vector<Json> CrashReporter::uscite_android(int pid, int quante) const { return android_exits(pid, quante).uscite; }
