// What the player reports himself: he hears at once what became of it.
#include <cmath>

#include "engine/data/text_forms.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "engine/text/trim.h"
#include "engine/text/utf8.h"
#include "src/Reports/crash_reporter.h"
#include "src/Reports/log_excerpts.h"
#include "src/Reports/own_work.h"
#include "src/Reports/redaction.h"
#include "src/Reports/report_document.h"

// The report under way. The worker writes `posted`, and end_posting reads it only after stopping
// the worker, so the two need no lock.
struct CrashReporter::Posting {
    Json report;
    Callback<void(const ReportOutcome& outcome)> finito;
    PostedReport posted = {};
};

Json ReportOutcome::as_json() const {
    Json json = {{"stato", stato}, {"codice", codice}};
    if (numero) json.set("numero", *numero);
    return json;
}

Json CrashReporter::report_segnalazione(const ProblemReport& problem) {
    constexpr size_t LONGEST = 2000;
    const i64 log_size = i64(cfg.kb_log) * 1024;
    // The description is redacted at full length and only then cut. The frame's time is rounded to
    // tenths of a millisecond: 0.01234 s becomes 123.4, then 123, then 12.3.
    Json details = {
        {"categoria", problem.categoria},
        {"descrizione", cut_to_length(redacted(trimmed(problem.descrizione)), LONGEST)},
        {"schermata", _schermata},
        {"finestre_aperte", finestre_aperte()},
        {"fps", platform.frames_per_second},
        {"tempo_fotogramma_ms", std::round(platform.frame_work * 10000) / 10},
        {"oggetti_disegnati", scene_figures.objects},
    };
    if (!_caricamento.empty()) details.set("caricamento", _caricamento);

    Json logs = Json::object();
    const std::string log = LogExcerpts::tail_of(LogExcerpts::ENGINE_LOG, log_size);
    if (!log.empty()) logs.set("velmo_log_tail", ReportDocument::packed(log));
    const std::string written = LogExcerpts::tail_of(LogExcerpts::trace_of(platform.process_id), log_size);
    // The lines still waiting belong after those in the file. Together they may exceed the limit,
    // and end_of may cut inside a line, so redaction comes first: `packed` might not recognise
    // half a secret.
    const std::string trace = LogExcerpts::end_of(redacted(written + _watch->waiting_lines()), size_t(log_size));
    if (!trace.empty()) logs.set("traccia_tail", ReportDocument::packed(trace));

    Json report = head("segnalazione");
    report.set("segnalazione", details);
    report.set("logs", logs);
    if (!problem.foto.empty()) {
        report.set("foto", to_base64(problem.foto));
        report.set("foto_formato", problem.formato);
    }
    return report;
}

void CrashReporter::segnala(ProblemReport problem, Callback<void(const ReportOutcome& outcome)> finito) {
    // One report at a time: a second one is refused, not queued, and its caller hears so at once.
    if (_posting) return finito({.stato = "errore"});
    const Json report = report_segnalazione(problem);
    if (!attivo()) {
        queue(report);
        return finito({.stato = "in_coda"});
    }
    _posting = std::make_shared<Posting>(report, std::move(finito));
    const ReportEndpoints endpoints = {.url = cfg.url, .timeout_s = cfg.timeout_s};
    const std::string text = ReportDocument::written(report);
    // The worker has its own copies of the addresses and the text, so it needn't read the
    // settings. Its plain pointer to the posting stays good because end_posting stops the worker
    // before it lets the posting go.
    _poster.start([this, posting = _posting.get(), endpoints, text](const std::stop_token& stop) {
        const OwnWork own;
        posting->posted = post_report(stop, endpoints, text);
        at_frame_end([this] { end_posting(); });
    });
}

// Also called when the game ends meanwhile: what hasn't been taken by then waits for the next run.
void CrashReporter::end_posting() {
    // A second call finds nothing left to do, so the end of the frame and the end of the game may
    // both ask.
    if (!_posting) return;
    _poster.stop();
    // Cleared before `finito` runs, so that the callback can already start the next report.
    const std::shared_ptr<Posting> posting = std::exchange(_posting, nullptr);
    const ReportOutcome outcome = outcome_of(*posting);
    // A worker stopped before its first attempt leaves the status 0, which outcome_of also turns
    // into "in_coda".
    if (outcome.stato == "in_coda") queue(posting->report);
    const std::string number = outcome.numero ? std::to_string(*outcome.numero) : "-";
    constexpr auto TOLD = "[CrashReporter] segnalazione -> %s HTTP %d: %s n. %s";
    log_line(TOLD, posting->posted.url, outcome.codice, outcome.stato, number);
    posting->finito(outcome);
}

ReportOutcome CrashReporter::outcome_of(const Posting& posting) const {
    constexpr int LONG_S = 300;
    const PostedReport& posted = posting.posted;
    const Json answer = parse_json(posted.body).value;
    if (posted.accepted()) return {"ok", posted.status, answer.get("numero", 0)};
    // Has to come before the test for later tries, which takes in 429 too: a retry_after of 600
    // gives "limite", one of 60 gives "in_coda".
    if (posted.status == 429 && answer.get("retry_after", 0) >= LONG_S) return {"limite", posted.status};
    const bool later = posted.status == 0 || posted.status == 403 || posted.status == 408 || posted.status == 429 ||
                       posted.status >= 500;
    return {later ? "in_coda" : "errore", posted.status};
}
