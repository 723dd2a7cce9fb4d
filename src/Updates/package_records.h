// What is installed, as it is written down in the player's data: `installati.json` holds a record of each data pack,
// `codice.json` that of the code pack. Whatever a record doesn't name counts for nothing.
//
// Several clients may share all this. Each holds IN_USE as long as it reads packs, so that nobody deletes them, and
// DOWNLOADS while it brings one here.
#pragma once

#include <string>

#include "src/Updates/package_entry.h"

namespace PackageRecords {

inline const std::string FOLDER = "pacchetti/";
inline const std::string INSTALLED = FOLDER + "installati.json";
inline const std::string CODE = FOLDER + "codice.json";
inline const std::string IN_USE = FOLDER + "in_use.lock";
inline const std::string DOWNLOADS = FOLDER + "downloads.lock";

Json read(const std::string& file);  // without entries if there is none
bool write(const std::string& file, const Json& json);

// The file that a record names; empty for a name that leads elsewhere.
std::string file_of(const Json& record);
// Of just this version of the package, whose file is there; null: it isn't installed.
Json record_of(const PackageEntry& entry);

// Of a data pack whose digest has been checked.
bool write_record(const PackageEntry& entry);
// False once the file has another time than it had then. It may still be the same: copied to another disk, say.
bool is_checked(const Json& record);

}  // namespace PackageRecords
