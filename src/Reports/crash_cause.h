// Why a run broke off, as the end of its log tells it.
//
//     const CrashCause cause = cause_in(log);  // "SIGNAL_11", "crashed with signal 11 | ERROR: ...", its calls
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct CrashCause {
    static constexpr auto UNKNOWN = "CHIUSURA_ANOMALA", OUT_OF_MEMORY = "OUT_OF_MEMORY", LAST_ERROR = "ULTIMO_ERRORE";

    std::string code = {};
    std::string message = {};
    std::vector<std::string> stack = {};

    bool certain() const { return code != UNKNOWN && code != LAST_ERROR; }  // the process itself has told
};

CrashCause cause_in(std::string_view log);
