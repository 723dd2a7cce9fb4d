/*
 * Keeps the JSON records of installed packs and judges by them whether a package is here.
 * record_of wants record, digest and file to agree; is_checked then tells by the file's time
 * whether the digest has to be computed anew. write_record takes that time from the file in its
 * final place, so the file must be moved there first.
 */
#include "src/Updates/package_records.h"

#include <cstdlib>

#include "engine/files/user_data.h"

namespace {

i64 time_of(const std::string& file) { return i64(user_data.changed_at(file) * 1000); }

}  // namespace

Json PackageRecords::read(const std::string& file) {
    const Json json = user_data.read_json(file);
    return json.is_object() ? json : Json::object();
}

bool PackageRecords::write(const std::string& file, const Json& json) {
    return user_data.write(file, json.to_text({.indent = 1, .sorted = true}));
}

std::string PackageRecords::file_of(const Json& record) {
    const std::string name = record.get("file", "");
    return name.empty() || name.find('/') != name.npos ? "" : FOLDER + name;
}

Json PackageRecords::record_of(const PackageEntry& entry) {
    const bool code = entry.kind == PackageEntry::code;
    const Json record = code ? read(CODE) : read(INSTALLED)[entry.nome];
    const std::string file = file_of(record), digest = code ? sha_codice(entry.offer) : entry.sha256;
    return !file.empty() && record.get("sha256", "") == digest && user_data.exists(file) ? record : Json();
}

bool PackageRecords::write_record(const PackageEntry& entry) {
    const std::string name = entry.file_name(".pck");
    // The whole list is read, changed and written back, so two clients at once could lose a
    // record. PackageRun calls this while it holds DOWNLOADS.
    Json installed = read(INSTALLED);
    installed.set(
        entry.nome,
        Json{
            {"file", name},
            {"sha256", entry.sha256},
            {"dimensione", entry.dimensione},
            {"verificato", time_of(FOLDER + name)},
        }
    );
    return write(INSTALLED, installed);
}

bool PackageRecords::is_checked(const Json& record) {
    constexpr i64 ROUNDING_MS = 2000;  // by the file systems of memory cards
    // A file recorded at 10000 and found at 12000 still counts, at 12001 no longer.
    return std::abs(time_of(file_of(record)) - record.get("verificato", i64(0))) <= ROUNDING_MS;
}
