/*
 * Lays the sources of settings over one another in a single JSON object, so that a later source
 * wins key by key, and then copies the result into the struct. The struct's own initial values
 * serve as defaults for keys that no source has set. Sizes and the timeout are brought into range
 * on the way. The address from the build settings comes in last, and only if no other source has
 * left one.
 */
#include "src/Reports/crash_report_config.h"

#include <algorithm>

#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/trim.h"
#include "src/Network/build_settings.h"
#include "src/Reports/crash_files.h"
#include "src/Updates/pacchetti.h"

namespace {

// Entries are replaced whole: a later `ignora` list takes the place of the earlier one and is not
// joined to it.
void replace(Json& settings, const Json& later) {
    for (const JsonEntry& entry : later.entries()) settings.set(entry.name, entry.value);
}

// An item is either the address itself or an object that holds it under "url".
std::vector<std::string> addresses(const Json& list) {
    std::vector<std::string> found;
    for (const Json& item : list.items()) found.push_back(item.is_object() ? item.get("url", "") : item.as(""));
    std::erase(found, "");
    return found;
}

}  // namespace

CrashReportConfig CrashReportConfig::read() {
    Json settings = Json::object();
    replace(settings, Pacchetti::manifest_locale()["crash_report"]);
    replace(settings, CrashFiles::read(CrashFiles::FOLDER + "config.json"));
    // Replaces the whole list by this one address. The argument is handled after `url.txt`, so it
    // wins over the file.
    const auto send_to = [&settings](const std::string& address) {
        settings.set("url", std::vector{address});
        settings.set("da_sorgenti", true);
    };
    const std::string own = trimmed(user_data.read_text(CrashFiles::FOLDER + "url.txt"));
    if (!own.empty()) send_to(own);
    if (const auto given = platform.argument("--crash-url")) send_to(*given);
    if (platform.has_argument("--crash-report")) settings.set("da_sorgenti", true);

    CrashReportConfig read;
    const auto take = [&settings](const char* key, auto& value) { value = settings.get(key, value); };
    // At the limit of 1048576 KB the size in bytes is 1073741824, which still fits in an int.
    // Negative sizes become 0.
    const auto take_size = [&settings](const char* key, int& value) {
        constexpr int MOST = 1 << 20;
        value = std::clamp(settings.get(key, value), 0, MOST);
    };
    take("attivo", read.attivo);
    take("chiusure_anomale", read.chiusure_anomale);
    take("errori_script", read.errori_script);
    take("errori_motore", read.errori_motore);
    take("errori_shader", read.errori_shader);
    take("avvisi", read.avvisi);
    take("max_per_firma", read.max_per_firma);
    take("max_report_sessione", read.max_report_sessione);
    take("max_errori_report", read.max_errori_report);
    take("intervallo_s", read.intervallo_s);
    take_size("kb_log", read.kb_log);
    take_size("kb_log_precedente", read.kb_log_precedente);
    take_size("kb_traccia", read.kb_traccia);
    take_size("max_kb", read.max_kb);
    take_size("max_coda", read.max_coda);
    constexpr double LONGEST_TIMEOUT = 3600;
    take("timeout_s", read.timeout_s);
    read.timeout_s = std::clamp(read.timeout_s, 0.0, LONGEST_TIMEOUT);
    take("da_sorgenti", read.da_sorgenti);
    take("ignora", read.ignora);
    std::erase(read.ignora, "");
    read.url = addresses(settings["url"]);
    if (read.url.empty() && !build_settings.reports.url.empty()) read.url = {build_settings.reports.url};
    return read;
}
