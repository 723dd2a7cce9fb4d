/*
 * Turns a report's Json into the text that is sent, and shortens it where a limit is given. Logs
 * sit in it redacted and as base64, made by packed(). fitted() cuts and writes again while the
 * text is too long: logs go first, errors only when no log is long enough to cut.
 */
#include "src/Reports/report_document.h"

#include "engine/data/text_forms.h"
#include "engine/text/fill.h"
#include "engine/text/utf8.h"
#include "src/Reports/redaction.h"

std::string ReportDocument::user_agent() { return fill_text("QuenmarWorld-Mobile/%d", VERSIONE); }

std::string ReportDocument::packed(const std::string& excerpt) { return to_base64(as_bytes(redacted(excerpt))); }

namespace {

bool cut_logs(Json& report) {
    constexpr size_t SHORT = 2048;
    Json logs = report["logs"];
    bool cut = false;
    for (const auto& [name, value] : logs.entries()) {
        const std::string log = value.as("");
        if (log.size() <= SHORT) continue;
        // Halved as bytes, since a cut through the base64 could break its groups of four: 8192
        // letters hold 6144 bytes, and the last 3072 make 4096 letters again.
        const Bytes text = from_base64(log).value_or(Bytes());
        size_t middle = text.size() / 2;
        while (middle < text.size() && (text[middle] & 0xC0) == 0x80) ++middle;  // to the next whole letter
        logs.set(name, to_base64(BytesView(text).subspan(middle)));
        cut = true;
    }
    if (cut) report.set("logs", logs);
    return cut;
}

bool cut_errors(Json& report) {
    std::vector<Json> errors = report["errori"].items();
    // Five errors become two, then one, which stays.
    if (errors.size() <= 1) return false;
    errors.resize(errors.size() / 2);
    report.set("errori", errors);
    report.set("errori_tagliati", true);
    return true;
}

}  // namespace

// Names from servers and files may hold any bytes, and whoever expects UTF-8 would refuse the whole report.
std::string ReportDocument::written(const Json& report) {
    return to_utf8(to_code_points(report.to_text({.sorted = true})));
}

std::string ReportDocument::fitted(Json report, int max_kb) {
    constexpr int MOST_CUTS = 12;
    std::string text = written(report);
    // The text can still be over the limit afterwards, when the rounds are used up or nothing more
    // can be cut.
    for (int i = 0; i < MOST_CUTS && i64(text.size()) > i64(max_kb) * 1024; ++i) {
        if (!cut_logs(report) && !cut_errors(report)) break;
        text = written(report);
    }
    return text;
}
