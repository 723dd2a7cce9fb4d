/*
 * Registers the device over HTTPS in a task of its own: a payload sealed with AES-256-GCM is
 * posted to the configured origin and, unless that was accepted, a second time with another
 * connection target. The outcome goes into `done`, `ok` and `last_status`, which be_registered
 * watches. `start` has to come first, since be_registered renews only a registration that has
 * finished. A failure doesn't stop the caller, who goes on after a limited wait.
 */
#include "src/Network/whitelist_request.h"

#include "engine/data/cryptography.h"
#include "engine/data/text_forms.h"
#include "engine/net/http.h"
#include "engine/platform/platform.h"
#include "src/Network/build_settings.h"

namespace {

constexpr double HTTP_TIMEOUT_S = 4;
constexpr int RETRIES = 3;
constexpr double BACKOFF_BASE_S = 1;  // doubled after each try
// Far shorter than a registration can take: three tries of 4 s with pauses of 1 and 2 s make 15 s
// for one post, and there may be two.
constexpr double WHITELIST_MAX_WAIT_S = 6;
constexpr double WHITELIST_RINNOVO_S = 300;

// "No" is an answer; everything else may be different the next time.
bool is_final(int status) { return status == 200 || (status >= 400 && status <= 499 && status != 429); }

}  // namespace

void WhitelistRequest::start(const std::string& hwid, bool dry_run) {
    // A running registration goes on with the id and mode it was begun with.
    if (!_running.done()) return;
    _dry_run = dry_run;
    _started_ms = platform.milliseconds();
    _running = registration(hwid, dry_run);
}

Task WhitelistRequest::be_registered(std::string hwid) {
    const double age = double(platform.milliseconds() - _started_ms) / 1000;
    // A dry run ends with `ok` false, so without the check on `_dry_run` a real registration would
    // follow it here.
    if (done && !_dry_run && (!ok || age >= WHITELIST_RINNOVO_S)) {
        log("nuova registrazione (ultima %d s fa, esito %s)", age, ok ? "true" : "false");
        start(hwid);
    }
    if (done) co_return;
    log("attendo la registrazione prima di collegarmi all'auth...");
    const i64 deadline = platform.milliseconds() + i64(WHITELIST_MAX_WAIT_S * 1000);
    co_await until([this, deadline] { return done || platform.milliseconds() >= deadline; });
    log("esito: done=%s ok=%s status=%d", done ? "true" : "false", ok ? "true" : "false", last_status);
}

Task WhitelistRequest::registration(std::string hwid, bool dry_run) {
    done = ok = false;
    last_status = 0;
    const std::string payload = dry_run ? "" : build_payload(hwid);
    if (payload.empty() && !dry_run) {
        log("payload non costruito (hwid '%s')", hwid);
        co_return finish(false);
    }
    const std::string body = dry_run ? R"({"dry_run":true})" : R"({"payload":")" + payload + R"("})";
    const char* what = dry_run ? "dry-run" : "register";
    // In a dry run a 400 counts too, which spares the second post; `ok` stays false all the same.
    const auto accepted = [this, dry_run] { return last_status == 200 || (dry_run && last_status == 400); };

    // The service's own machine first; its certificate still has to be that of the service.
    co_await post(build_settings.whitelist.origin, body, dry_run);
    if (accepted()) {
        log("%s OK (origin) status=%d", what, last_status);
        co_return finish(!dry_run);
    }
    // Even a final refusal such as 403 leads to the second post.
    log("origin status=%d, provo il nome", last_status);
    const std::string where_the_name_leads;
    co_await post(where_the_name_leads, body, dry_run);
    log("%s %s (dns) status=%d", what, accepted() ? "OK" : "FAIL", last_status);
    finish(accepted() && !dry_run);
}

// Leaves the answer in `last_status`.
Task WhitelistRequest::post(std::string connect_to, std::string body, bool dry_run) {
    const HttpRequest request = {
        .url = "https://" + build_settings.whitelist.host + "/api/whitelist/register",
        .headers = {"Content-Type: application/json", "Accept: application/json", "User-Agent: QuenmarClient/1.1"},
        .post = body,
        .connect_to = connect_to,
        .limits = {.whole = HTTP_TIMEOUT_S},
    };
    double pause = BACKOFF_BASE_S;
    for (int attempt = 1; attempt <= RETRIES; ++attempt, pause *= 2) {
        const HttpAnswer answer = co_await http_call(request);
        // 0 isn't final, so a try without an answer is repeated, like a 429 or a 503.
        last_status = answer.complete() ? answer.status : 0;
        if (!answer.complete()) log("%s: %s, nessuna risposta", request.url, answer.problem);
        else if (dry_run || answer.status != 200)
            log("%s -> %d %s", request.url, answer.status, answer.body.substr(0, 160));
        if (is_final(last_status) || attempt == RETRIES) co_return;
        co_await seconds(pause);
    }
}

void WhitelistRequest::finish(bool success) {
    // Set before the signal, so that listeners find the finished state.
    ok = success;
    done = true;
    finished.emit(ok, last_status);
}

std::string WhitelistRequest::build_payload(const std::string& hwid) {
    if (hwid.size() < 8 || hwid.size() > 128) return "";
    constexpr auto FORM = R"({"hwid":"%s","ts":%d,"nonce":"%s"})";
    const std::string message = fill_text(FORM, hwid, i64(platform.unix_time()), to_hex(random_bytes(8)));
    const Bytes nonce = random_bytes(12);
    // The nonce goes in front, since whoever opens the blob needs the same 12 bytes.
    Bytes blob = nonce;
    const Bytes sealed = seal_aes_256_gcm(build_settings.whitelist.key, nonce, as_bytes(message));
    blob.insert(blob.end(), sealed.begin(), sealed.end());
    return to_base64(blob);
}
