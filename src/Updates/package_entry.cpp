/*
 * Turns one offer of the manifest into a checked PackageEntry, and derives from an entry the file
 * names and the address under which it is kept and fetched. package_entry is the gate: it looks at
 * name, digests and size, so the functions that join them into paths don't look again. Digests
 * keep the manifest's case, which is why they are compared through same_digest.
 */
#include "src/Updates/package_entry.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/data/text_forms.h"
#include "engine/net/http.h"

namespace {

constexpr i64 MOST_BYTES = i64(1) << 40;
constexpr size_t DIGITS_IN_NAME = 16;

// Neither a dot nor a slash passes, so a name can't lead into another folder or bring an ending of
// its own.
bool is_name(std::string_view text) {
    const auto fits = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-';
    };
    return !text.empty() && text.size() <= 100 && std::ranges::all_of(text, fits);
}

bool is_digest(std::string_view text) { return text.size() == 64 && from_hex(text); }

}  // namespace

std::string PackageEntry::file_name(std::string_view ending) const {
    return nome + "_" + sha256.substr(0, DIGITS_IN_NAME) + std::string(ending);
}

std::string PackageEntry::address(const std::string& base) const {
    const bool whole = url.starts_with("http://") || url.starts_with("https://");
    return encoded_url(whole ? url : base + url);
}

std::optional<PackageEntry> package_entry(PackageEntry::Kind kind, const Json& offer) {
    constexpr const char* OWN_NAMES[] = {"", "codice", "apk"};
    if (!offer.is_object()) return {};
    PackageEntry entry = {
        .kind = kind,
        .nome = kind == PackageEntry::data ? offer.get("nome", "") : OWN_NAMES[kind],
        .nome_app = kind == PackageEntry::app ? offer.get("nome", "") : "",
        .sha256 = offer.get("sha256", ""),
        .dimensione = offer.get("dimensione", i64(0)),
        .url = offer.get("url", ""),
        .offer = offer,
    };
    const bool size_fits = entry.dimensione > 0 && entry.dimensione <= MOST_BYTES;
    // Without `pck_sha256`, sha_codice gives `sha256` again, so the second digest test matters
    // only for an offer that has both.
    if (is_name(entry.nome) && is_digest(entry.sha256) && is_digest(sha_codice(offer)) && size_fits) return entry;
    log_warning("[Pacchetti] voce del manifest rifiutata: %s", offer.to_text().substr(0, 300));
    if (kind != PackageEntry::app) return {};
    // The application's entry goes on with its offer, such as `versione`, while the empty digest
    // and the size 0 mark it as not to be downloaded.
    entry.sha256.clear();
    entry.dimensione = 0;
    return entry;
}

std::string sha_codice(const Json& offer_or_record) {
    return offer_or_record.get("pck_sha256", offer_or_record.get("sha256", ""));
}

std::string code_file_name(const std::string& sha_codice) {
    return "codice_" + sha_codice.substr(0, DIGITS_IN_NAME) + ".pck";
}

bool same_digest(std::string_view one, std::string_view other) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; };
    return std::ranges::equal(one, other, {}, lower, lower);
}

std::string app_file_name(const PackageEntry& entry) {
    return fill_text("QuenmarWorld_%d.apk", entry.offer.get("versione", 0));
}
