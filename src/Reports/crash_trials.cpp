// Makes the game fail on purpose, to see whether a report comes of it: --crash-test=ORDER, or `crash/prova.txt` in the
// player's data, which counts once.
#include <cstdlib>

#include "engine/files/resources.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/scene/model.h"
#include "engine/text/trim.h"
#include "src/Reports/crash_files.h"
#include "src/Reports/crash_reporter.h"

namespace {

// The file wins over the argument. It is removed before the trial starts, or the game would break
// off again at each start.
std::string ordered() {
    const std::string file = CrashFiles::FOLDER + "prova.txt";
    const std::string given = platform.argument("--crash-test").value_or("");
    if (!user_data.exists(file)) return given;
    const std::string order = trimmed(user_data.read_text(file));
    user_data.remove(file);
    return order;
}

[[noreturn]] void abort_with(const std::string& reason) {
    // Logged before the abort, so that the reason stands at the end of the log.
    log_line("FATAL: %s", reason);
    std::abort();
}

}  // namespace

Task CrashReporter::_prova_crash() {
    // Lets entered() finish first, since it is what calls this.
    co_await next_frame();
    const std::string order = ordered();
    if (order.empty()) co_return;
    log_line("[CrashReporter] prova '%s' fra 6 secondi", order);
    co_await seconds(6);
    // Brings the notes up to date just before the fault, for the next run to find.
    annotate();
    if (order == "script") guarded(_prova_errore_script);
    if (order == "motore") _prova_errore_motore();
    if (order == "abort") abort_with("Prova del crash report (--crash-test=abort)");
    if (order == "uccidi") platform.kill_itself();
    if (order == "blocca") {
        log_line("[CrashReporter] prova: thread principale fermo 8 s, poi chiusura");
        // Holds the main thread, so update() isn't called and the watch gets no beat for 8
        // seconds.
        platform.sleep(8);
        platform.kill_itself();
    }
}

// The `_prova` in the name has a use: is_own() in error_batches.cpp looks for it and lets such
// errors through even during the reporter's own work.
void CrashReporter::_prova_errore_motore() {
    const std::string path = "prova_crash_report/non_esiste";
    read_model(resources.read(path).value_or(Bytes()), path);
}

void CrashReporter::_prova_errore_script() {
    log_line("[CrashReporter] prova: chiamata su un oggetto nullo");
    const Ref<Node> nobody;
    nobody->free();
}
