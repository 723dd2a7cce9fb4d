// Writes down that the game runs, and in its constructor finds out whether the last run came to its end.
//
//     guard.annota({{"mappa", "village"}});  // what the next run should know if this one breaks off
//
// The record lies in `crash/sessione.json`. That of a run that broke off is kept as `crash/chiusura_START.json`, for
// the CrashReporter to make a report of it.
#pragma once

#include <string>

#include "engine/core/node.h"
#include "engine/files/file_lock.h"
#include "engine/files/json.h"

class SessioneGuardia : public Node {
public:
    SessioneGuardia();

    const Json versione_base;  // of this build: `versione_app.json` in the shipped content
    Json sessione;             // this run's record
    i64 inizio() const { return sessione.get("inizio", i64(0)); }

    void annota(const Json& d);

private:
    void entered() override;
    void leaving() override;
    void set_state(const std::string& stato);

    bool broke_off(const Json& last) const;
    bool still_runs(const Json& last) const;

    FileLock _in_use;  // held by every client, however it ends
    bool _alone;
};
