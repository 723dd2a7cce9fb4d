/*
 * Collects figures about the session and the machine, keeps some of them in a settings file and
 * posts them as JSON on request, if the player has agreed. Consent and crash counts are read at
 * construction and written back by save(). Uptime and frame rates are measured in memory, and the
 * file gets only their latest result.
 */
#include "src/Spare/telemetry_reporter.h"

#include <numeric>

#include "engine/files/settings.h"
#include "engine/net/http.h"
#include "engine/platform/platform.h"

namespace {

constexpr const char* FILE_NAME = "telemetry.cfg";

}  // namespace

TelemetryReporter::TelemetryReporter() : Node("TelemetryReporter"), _started(platform.unix_time()) {
    const Settings settings(FILE_NAME);
    // Consent defaults to false, so without a stored choice nothing is sent.
    _opted_in = settings.get("privacy", "opted_in", false);
    _crash_count = settings.get("stats", "crash_count", 0);
    _last_crash_time = settings.get("stats", "last_crash_time", i64(0));
}

void TelemetryReporter::save() const {
    Settings settings(FILE_NAME);
    settings.set("privacy", "opted_in", _opted_in);
    settings.set("stats", "crash_count", _crash_count);
    settings.set("stats", "last_crash_time", _last_crash_time);
    settings.set("stats", "last_session_uptime_s", uptime());
    // Without samples the average would be 0, so it is left out instead of being stored as a
    // measured value.
    if (!_fps.empty()) settings.set("stats", "last_session_avg_fps", average_fps());
    settings.save();
}

void TelemetryReporter::enable_opt_in() {
    _opted_in = true;
    // Written at once, so the choice outlives a session that ends abruptly.
    save();
    log_line("[Telemetry] Opt-in abilitato");
}

void TelemetryReporter::disable_opt_in() {
    _opted_in = false;
    save();
    log_line("[Telemetry] Opt-in disabilitato");
}

void TelemetryReporter::record_fps_sample(double fps) {
    constexpr size_t MOST = 300;
    _fps.push_back(fps);
    // The average thus covers the last 300 samples, not the whole session: five minutes at one
    // sample a second.
    if (_fps.size() > MOST) _fps.pop_front();
}

void TelemetryReporter::record_crash() {
    ++_crash_count;
    _last_crash_time = i64(platform.unix_time());
    // Saved right here, since the process may not live long enough for a later save.
    save();
}

double TelemetryReporter::uptime() const { return platform.unix_time() - _started; }
double TelemetryReporter::average_fps() const {
    // The empty case avoids a division by zero. The start value must be 0.0: with an integer 0 the
    // sum would lose its fractions at each step. Samples of 60, 30 and 30 give 40.
    return _fps.empty() ? 0 : std::accumulate(_fps.begin(), _fps.end(), 0.0) / double(_fps.size());
}

Json TelemetryReporter::collect_payload() const {
    return {
        {"version", "Velk2027"},
        {"gpu", platform.graphics_adapter},
        {"vendor", platform.graphics_maker},
        {"driver", std::vector<std::string>{platform.graphics_driver}},
        {"os", platform.system},
        {"cpu_count", platform.processors},
        {"uptime_s", uptime()},
        {"avg_fps", average_fps()},
        {"crash_count", _crash_count},
        {"last_crash_time", _last_crash_time},
    };
}

Task TelemetryReporter::send_report() {
    // Tested before the payload is built, so without consent or an address no figures are even
    // gathered.
    if (!_opted_in || report_endpoint.empty()) co_return;
    // A local of the coroutine, so it lives on while the call below is awaited.
    const HttpRequest request = {
        .url = report_endpoint,
        .headers = {"Content-Type: application/json"},
        .post = collect_payload().to_text()};
    co_await http_call(request);
}
