// What is installed, as it is written down in the player's data: `installati.json` holds a record of each data pack,
// `codice.json` that of the code pack. Whatever a record doesn't name counts for nothing.
#pragma once

#include <string>

#include "engine/files/json.h"

namespace PackageRecords {

inline const std::string FOLDER = "pacchetti/";
inline const std::string INSTALLED = FOLDER + "installati.json";
inline const std::string CODE = FOLDER + "codice.json";

Json read(const std::string& file);  // without entries if there is none
bool write(const std::string& file, const Json& json);

// The file that a record names; empty for a name that leads elsewhere.
std::string file_of(const Json& record);
// A record keeps it from the moment when the file's digest was checked: another one means that it has changed since.
i64 stamp(const std::string& file);

}  // namespace PackageRecords
