// Makes this device known to the game's web service, which lets only known devices log in. Whatever comes of it, it
// never holds up a login for more than a few seconds.
#pragma once

#include <string>

#include "engine/core/wait.h"
#include "src/Network/network_log.h"

class WhitelistRequest : public Node {
public:
    explicit WhitelistRequest(NetworkLog& log) : Node("WhitelistRequest"), _log(log) {}

    void start(const std::string& hwid, bool dry_run = false);  // begins a registration, unless one is running
    Task be_registered(std::string hwid);  // renews an old or failed one, and waits for it a little

    bool done = false;  // the last registration has finished
    bool ok = false;
    int last_status = 0;  // of HTTP; 0: no answer
    Signal<void(bool ok, int status)> finished;

    static std::string build_payload(const std::string& hwid);  // sealed; empty for an id that can't be one

private:
    Task registration(std::string hwid, bool dry_run);
    Task post(std::string connect_to, std::string body, bool dry_run);
    void finish(bool success);
    template <class... Values> void log(std::string_view pattern, const Values&... values) {
        _log.write("[whitelist] " + fill_text(pattern, values...));
    }

    NetworkLog& _log;
    Task _running;
    bool _dry_run = false;
    i64 _started_ms = 0;
};
