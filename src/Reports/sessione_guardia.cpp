/*
 * The constructor judges the record of the last run and then overwrites it with this run's own, so
 * what is needed of the old one has to be saved in between. After that the state follows the
 * tree's signals, and annota() adds what else is worth knowing. A record still "aperta" at the
 * next start points to a run that broke off, unless that run is still going or the application was
 * updated.
 */
#include "src/Reports/sessione_guardia.h"

#include "engine/core/tree.h"
#include "engine/files/resources.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/fill.h"
#include "src/Reports/crash_files.h"

using CrashFiles::SESSION;

namespace {

const std::string OPEN = "aperta", PAUSED = "in_pausa", CLOSED = "chiusa";

Json build_record() {
    const Json record = parse_json(resources.read_text("versione_app.json")).value;
    return record.is_object() ? record : Json::object();
}

std::string lock_file() {
    user_data.make_folder(CrashFiles::FOLDER);
    return CrashFiles::FOLDER + "in_use.lock";
}

// After a power cut some disks have a file's name, but not what was last written to it. Its run has broken off too.
Json last_session() {
    const Json last = CrashFiles::read(SESSION);
    if (last.size() > 0 || !user_data.exists(SESSION)) return last;
    // Without a "pid" it can't pass for a running client, and with the present build it can't pass
    // for an older version, so broke_off() says yes.
    return {{"stato", OPEN}, {"inizio", i64(user_data.changed_at(SESSION))}, {"versione_base", build_record()}};
}

}  // namespace

SessioneGuardia::SessioneGuardia()
    : Node("SessioneGuardia"), versione_base(build_record()), _in_use(lock_file()), _alone(_in_use.take_alone()) {
    // Taking it alone has shown whether another client holds it. Sharing it lets further clients
    // hold it along with this one.
    _in_use.share();
    const i64 now = i64(platform.unix_time());
    Json last = last_session();
    if (broke_off(last)) {
        last.set("rilevata", now);
        const std::string copy = fill_text("chiusura_%d.json", last.get("inizio", i64(0)));
        CrashFiles::write(CrashFiles::FOLDER + copy, last, CrashFiles::safe);
    }
    sessione = {
        {"stato", OPEN},
        {"inizio", now},
        {"versione_base", versione_base},
        {"piattaforma", platform.system},
        {"pid", platform.process_id},
        {"stato_precedente", last.get("stato", "")},
    };
    CrashFiles::write(SESSION, sessione, CrashFiles::safe);
}

// A new version of the application ends the old one without asking it.
bool SessioneGuardia::broke_off(const Json& last) const {
    // If neither record has an "apk", both give "" and count as the same version.
    const bool updated = last["versione_base"].get("apk", "") != versione_base.get("apk", "");
    return last.get("stato", "") == OPEN && !still_runs(last) && !updated;
}

// After a new start of the machine, any program may have the old number. It doesn't hold the lock.
bool SessioneGuardia::still_runs(const Json& last) const {
    const int process = last.get("pid", 0);
    // If the last run had our own number, it must have ended. If it was 4120, we are 5200, 4120
    // runs and the lock was held, it counts as a second client beside us.
    const bool another = process > 0 && process != platform.process_id && platform.process_runs(process);
    return another && !_alone && platform.system != "Android";
}

void SessioneGuardia::entered() {
    tree().went_to_background.connect(this, [this] { set_state(PAUSED); });
    tree().came_to_foreground.connect(this, [this] { set_state(OPEN); });
    tree().close_requested.connect(this, [this] { set_state(CLOSED); });
}

void SessioneGuardia::leaving() { set_state(CLOSED); }

void SessioneGuardia::set_state(const std::string& stato) {
    // Saves a write when close_requested has already set "chiusa" and leaving() follows.
    if (sessione.get("stato", "") == stato) return;
    sessione.set("stato", stato);
    CrashFiles::write(SESSION, sessione, CrashFiles::safe);
}

// All entries are compared first and written at most once, so repeating known values costs no disk
// access. Unlike changes of state, these are written without CrashFiles::safe.
void SessioneGuardia::annota(const Json& d) {
    bool changed = false;
    for (const auto& [name, value] : d.entries()) {
        if (sessione[name] == value) continue;
        sessione.set(name, value);
        changed = true;
    }
    if (changed) CrashFiles::write(SESSION, sessione);
}
