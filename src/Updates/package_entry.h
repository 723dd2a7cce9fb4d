// What the package server's manifest offers: files to bring here, each vouched for by its digest.
//
//     for (const Json& offer : manifest["pacchetti"].items())
//         if (const auto entry = package_entry(PackageEntry::data, offer)) wanted.push_back(*entry);
//
// Name and digest become parts of file names, so an entry with anything else in them is refused. Only of the
// application does a part remain: an old one is held back also if the new one can't be downloaded here.
#pragma once

#include <optional>
#include <string>

#include "engine/files/json.h"

struct PackageEntry {
    enum Kind { data, code, app };

    Kind kind = data;
    std::string nome;      // "codice" and "apk" for these two
    std::string nome_app;  // how the application's new version is called
    std::string sha256;    // as the manifest writes it
    i64 dimensione = 0;    // 0: it can't be downloaded
    std::string url;       // whole, or counted from the server's folder
    Json offer;            // all that the manifest says of it

    std::string file_name(std::string_view ending) const;  // "maps_0123456789abcdef.pck"
    std::string address(const std::string& base) const;
};

std::optional<PackageEntry> package_entry(PackageEntry::Kind kind, const Json& offer);

// Of the pack itself, which may be packed on its way here.
std::string sha_codice(const Json& offer_or_record);
std::string code_file_name(const std::string& sha_codice);  // "codice_0123456789abcdef.pck"

// Two digests may be written in different case.
bool same_digest(std::string_view one, std::string_view other);
std::string app_file_name(const PackageEntry& entry);  // "QuenmarWorld_7.apk"
