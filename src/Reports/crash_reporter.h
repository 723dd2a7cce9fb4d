// Tells those who make the game what went wrong in it: runs that broke off, errors in the log, and what a player
// reports himself. Reports wait in the player's data until somebody has taken them; see crash_report_config.h for where
// they go and why, without an address, nowhere.
//
//     if (auto* reporter = service<CrashReporter>()) reporter->fase_caricamento("village: piazzo 3/20");
//
//     reporter->segnala({.categoria = "mappe", .descrizione = text, .foto = jpeg}, {this, &Window::on_outcome});
//
// The SessioneGuardia, which stands before it among the services, knows how the last run ended; RunWatch looks at this
// one. What a report tells of the game comes from its controller, the ReportedGame.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/core/wait.h"
#include "src/Reports/android_exits.h"
#include "src/Reports/crash_report_config.h"
#include "src/Reports/error_batches.h"
#include "src/Reports/report_queue.h"
#include "src/Reports/run_watch.h"

struct ProblemReport {
    std::string categoria;    // a word such as "mappe"
    std::string descrizione;  // in the player's own words
    Bytes foto = {};          // a picture of the screen; empty: none
    std::string formato = "jpg";
};

struct ReportOutcome {
    std::string stato;               // "ok"; "in_coda": it will be sent later; "limite": there are too many; "errore"
    int codice = 0;                  // of HTTP; 0: no answer
    std::optional<int> numero = {};  // only with "ok"; 0: it has got none

    Json as_json() const;
};

class CrashReporter : public Node, public EveryFrame, public WhilePaused {
public:
    CrashReporter();

    void carica_config();
    bool attivo() const;  // whether reports are sent; they are collected in any case

    void segnala(ProblemReport problem, Callback<void(const ReportOutcome& outcome)> finito);
    Json report_segnalazione(const ProblemReport& problem);

    // What the game is loading. A forced one is written down at once.
    void fase_caricamento(const std::string& testo, bool forza = false);

    Json memoria() const;  // in MiB: {"statica_mb": 210, "video_mb": 80, ...}
    std::string hwid();    // what the server knows this device by, or did in an earlier run
    Json stato_gioco() const;
    std::vector<std::string> finestre_aperte() const;
    std::vector<Json> uscite_android(int pid = 0, int quante = 3) const;

private:
    void entered() override;
    void leaving() override;
    void update(double delta) override;

    // crash_reporter.cpp
    void _ciclo();
    void annotate();
    void follow_screen();
    void tell_place();
    void report_errors();
    void queue(const Json& report) const;
    void send_queue();
    Json head(const std::string& type);
    const Json& versions();

    // problem_reports.cpp
    struct Posting;
    void end_posting();
    ReportOutcome outcome_of(const Posting& posting) const;

    // crash_trials.cpp
    Task _prova_crash();
    static void _prova_errore_motore();
    static void _prova_errore_script();

    CrashReportConfig cfg;
    // Threads that are just telling the log something hold on to these two, whatever becomes of this node.
    const std::shared_ptr<ErrorBatches> _errors = std::make_shared<ErrorBatches>();
    const std::shared_ptr<RunWatch> _watch = std::make_shared<RunWatch>();
    LogWatch _cattura;

    std::string _hwid;
    Json _versions;
    std::string _schermata;
    std::string _caricamento;
    std::optional<int> _fase;  // of the session, when the screen was last looked at
    int _frames_since_look = 0;
    Json _mem_picco = Json::object();
    i64 _annotated_ms = 0;
    i64 _loading_annotated_ms = 0;
    i64 _last_batch_ms = 0;
    i64 _next_send_ms = 0;

    std::shared_ptr<Posting> _posting;  // the problem report that is on its way
    ReportQueue _queue;
    Worker _poster;  // the last, so that it ends first
};
