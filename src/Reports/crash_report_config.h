// What is reported, how much of it, and where to. The package server's manifest may change it, then `crash/config.json`
// and `crash/url.txt` in the player's data, then --crash-url= and --crash-report.
//
// Without an address nothing is ever sent: it comes with the build settings or stands in one of these.
#pragma once

#include <string>
#include <vector>

struct CrashReportConfig {
    bool attivo = true;  // false: reports wait, but are never sent
    bool chiusure_anomale = true;
    bool errori_script = true;
    bool errori_motore = true;
    bool errori_shader = true;
    bool avvisi = false;

    int max_per_firma = 3;  // reports of the same error a day
    int max_report_sessione = 15;
    int max_errori_report = 25;
    double intervallo_s = 20;  // between two reports of errors

    int kb_log = 48;  // how much of the logs a report holds
    int kb_log_precedente = 64;
    int kb_traccia = 48;
    int max_kb = 320;
    int max_coda = 30;  // reports that wait

    double timeout_s = 15;
    bool da_sorgenti = false;         // also from a client that is run from its sources
    std::vector<std::string> url;     // the first that takes a report gets it
    std::vector<std::string> ignora;  // errors with one of these texts are dropped

    static CrashReportConfig read();
};
