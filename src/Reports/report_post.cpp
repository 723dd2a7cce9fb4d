/*
 * Sends a report by HTTP POST to one address after another until an answer settles the matter.
 * post() makes a single attempt and limits how much of the answer is kept; post_report() judges
 * the status and hands back the last attempt, successful or not.
 */
#include "src/Reports/report_post.h"

#include "engine/net/http.h"
#include "engine/platform/platform.h"
#include "src/Reports/report_document.h"

namespace {

PostedReport post(HttpClient& http, const ReportEndpoints& endpoints, const std::string& url, const std::string& text) {
    constexpr size_t LONGEST_BODY = 65536;
    constexpr i64 LONGEST_READING = 3000;
    PostedReport posted = {.url = url};
    // Nothing is sent to such an address; the status stays 0, so post_report goes on to the next.
    if (!url.starts_with("https://")) return posted;
    i64 began = 0;
    const auto take_body = [&](const HttpAnswer&, BytesView part) {
        if (began == 0) began = platform.milliseconds();
        // Tested before adding, so the body may pass the limit by one part; later parts are
        // dropped.
        if (posted.body.size() < LONGEST_BODY) posted.body += as_text(part);
        // The three seconds run from the first part, not from the request.
        return platform.milliseconds() - began < LONGEST_READING;
    };
    const HttpAnswer answer = http.fetch({
        .url = encoded_url(url),
        .headers =
            {
                "Content-Type: application/json",
                "Accept: application/json",
                "User-Agent: " + ReportDocument::user_agent(),
            },
        .post = text,
        .limits = {.connect = endpoints.timeout_s, .answer = endpoints.timeout_s, .idle = LONGEST_READING / 1000.0},
        .receive = take_body,
    });
    posted.status = answer.status;
    return posted;
}

}  // namespace

PostedReport post_report(const std::stop_token& stop, const ReportEndpoints& endpoints, const std::string& report) {
    HttpClient http(stop);
    PostedReport posted;
    for (const std::string& url : endpoints.url) {
        if (stop.stop_requested()) return {};
        posted = post(http, endpoints, url, report);
        // 408 and 429 end the search although a later try may help: the caller gets that answer.
        const bool ask_next = posted.status == 0 || posted.status == 403 || posted.status >= 500;
        if (!ask_next) break;
    }
    return posted;
}
