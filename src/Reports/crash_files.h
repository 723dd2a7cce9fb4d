// The folder `crash` of the player's data: whatever is known of faults lies there until it is sent.
#pragma once

#include <string>

#include "engine/files/json.h"

namespace CrashFiles {

inline const std::string FOLDER = "crash/";
inline const std::string QUEUE = FOLDER + "coda/";
inline const std::string SESSION = FOLDER + "sessione.json";

Json read(const std::string& file);  // without entries where there is none, or nothing that can be read

// Nobody ever finds half a file. One that is `safe` also outlives a power cut.
enum Safety { soon_outdated, safe };
bool write(const std::string& file, const Json& json, Safety safety = soon_outdated);

}  // namespace CrashFiles
