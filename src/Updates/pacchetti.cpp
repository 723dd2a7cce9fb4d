/*
 * Mounts the installed packs at the start, works out from the server's manifest what is still due,
 * and lets _run download it. The records are JSON files in FOLDER, so the state outlives a
 * restart. entered() mounts the data packs in a fixed order and the code pack last, on top of
 * them; concludi() does the same after a download. A code pack's start is counted before it is
 * mounted and the count goes back to 0 in segna_avvio_riuscito(), so a pack that keeps failing is
 * dropped. IN_USE stays locked from entered() to leaving().
 */
#include "src/Updates/pacchetti.h"

#include <algorithm>
#include <boost/algorithm/string/join.hpp>
#include <set>

#include "engine/core/find.h"
#include "engine/files/placed_file.h"
#include "engine/files/resources.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"
#include "engine/text/trim.h"
#include "engine/version.h"
#include "src/Network/build_settings.h"

using namespace PackageRecords;

namespace {

const std::string MANIFEST = FOLDER + "manifest.json";
const std::string STARTS = FOLDER + "codice_avvii.json";  // of the code pack, since the last one that went well

// Sorted, so that the order of mounting doesn't depend on the order of the records.
std::vector<std::string> names_in_order(const Json& records) {
    std::vector<std::string> names;
    for (const JsonEntry& record : records.entries()) names.push_back(record.name);
    std::ranges::sort(names);
    return names;
}

std::string version_of(const Json& offer) { return offer.get("versione", "?"); }

std::vector<PackageEntry> data_entries(const Json& manifest) {
    std::vector<PackageEntry> entries;
    std::set<std::string> names;
    for (const Json& offer : manifest["pacchetti"].items()) {
        const auto entry = package_entry(PackageEntry::data, offer);
        // Offers that give no entry are skipped. If a name comes twice, the first offer counts.
        if (entry && names.insert(entry->nome).second) entries.push_back(*entry);
    }
    return entries;
}

std::vector<std::string> discarded_code() { return read(STARTS)["scartati"].as(std::vector<std::string>()); }

bool discarded(const std::string& digest) {
    const std::vector<std::string> digests = discarded_code();
    return find_in(digests, digest);
}

void discard(const std::string& digest) {
    constexpr size_t REMEMBERED = 10;
    std::vector<std::string> digests = discarded_code();
    digests.push_back(digest);
    // Just the last ten digests are kept: the eleventh pushes out the oldest.
    if (digests.size() > REMEMBERED) digests.erase(digests.begin(), digests.end() - REMEMBERED);
    // Read and changed rather than written new, because the same file holds the count of starts.
    Json counter = read(STARTS);
    counter.set("scartati", digests);
    write(STARTS, counter);
}

}  // namespace

// ---- Settings ----

std::string Pacchetti::url_base() const {
    // Later sources win: the build's address, then the player's file unless it is empty, then the
    // argument. The closing slash is added so that names can be appended directly.
    std::string url = build_settings.packages.url;
    if (const std::string own = trimmed(user_data.read_text("pacchetti_url.txt")); !own.empty()) url = own;
    url = platform.argument("--pacchetti-url").value_or(url);
    return url.empty() || url.ends_with('/') ? url : url + "/";
}

int Pacchetti::connessioni() const {
    constexpr int CONNESSIONI_PREDEFINITE = 4, CONNESSIONI_MAX = 8;
    int count = Json(trimmed(user_data.read_text("pacchetti_connessioni.txt"))).as(CONNESSIONI_PREDEFINITE);
    if (const auto given = platform.argument("--pacchetti-connessioni")) count = Json(*given).as(0);
    // A forced number goes before the argument, and the argument before the file. Whatever comes
    // out is held between 1 and 8: 20 gives 8, and 0 gives 1.
    return std::clamp(connessioni_forzate > 0 ? connessioni_forzate : count, 1, CONNESSIONI_MAX);
}

// ---- The start ----

void Pacchetti::entered() {
    // Read even if packs are not in use, because versione_codice() falls back on it.
    base = parse_json(resources.read_text("versione_app.json")).value;
    if (!attivo()) return;
    user_data.make_folder(FOLDER);
    _in_use.emplace(IN_USE);
    // Cleaning deletes and renames files, so it is done just when no other client has the folder
    // in use. Sharing the lock afterwards lets others start, but keeps them from cleaning up under
    // this one.
    if (_in_use->take_alone()) clean_up();
    _in_use->share();
    installati = read(INSTALLED);
    // The names are a copy, so monta() may remove records from installati during the loop.
    for (const std::string& nome : names_in_order(installati)) monta(nome);
    log_line("[Pacchetti] montati %d pacchetti: %s", montati.size(), boost::join(montati, ", "));
    mount_code();
    const std::string unused = codice_motivo.empty() ? "" : " (pacchetto codice non usato: " + codice_motivo + ")";
    log_line("[Pacchetti] APK %d, codice %d%s", versione_apk(), versione_codice(), unused);
}

void Pacchetti::leaving() {
    // The download ends before the lock is let go, as it works in the same folder.
    _run.end();
    _in_use.reset();
}

// Packs without a record are old, or the program ended just before it was written: then what the server still offers
// becomes a download that only has to be checked. So it does, too, if the records themselves are lost.
void Pacchetti::clean_up() const {
    // The files of the code pack and of all installed packs stay where they are.
    std::set<std::string> kept = {file_of(read(CODE))};
    const Json records = read(INSTALLED);
    for (const JsonEntry& record : records.entries()) kept.insert(file_of(record.value));
    const Json manifest = manifest_locale();
    const std::vector<PackageEntry> offered = data_entries(manifest);
    for (const std::string& name : user_data.files_in(FOLDER)) {
        const std::string file = FOLDER + name;
        if (name.ends_with(".pck.tmp")) user_data.remove(file);
        if (name.starts_with("QuenmarWorld_") && name.ends_with(".apk")) {
            // The prefix has 13 characters and the ending 4: a name of 19 leaves the two between
            // them as the version.
            const std::string version = name.substr(13, name.size() - 17);
            // If that is no number, the default is one above the installed version, so the file
            // stays. The installed version and older ones go.
            if (Json(version).as(versione_apk() + 1) <= versione_apk()) user_data.remove(file);
        }
        if (!name.ends_with(".pck") || kept.contains(file)) continue;
        const auto entry = std::ranges::find(offered, name, [](const auto& each) { return each.file_name(".pck"); });
        if (entry != offered.end()) {
            const PartialDownload partial(cartella_parziali, *entry);
            // An old map would describe what the partial file held before, so it goes once the
            // pack has taken that place.
            if (user_data.rename(file, partial.file)) user_data.remove(partial.map);
        } else if (records.size() > 0 || manifest.size() > 0) {
            // Done just if there are records or a manifest. With neither, nothing is known about
            // the pack, and it stays.
            user_data.remove(file);
        }
    }
}

// A damaged file is deleted, which makes the pack due again. One that has only changed its time is due as well: the
// next run looks at its digest, which here would keep the player waiting before the first picture.
bool Pacchetti::monta(const std::string& nome) {
    const Json record = installati[nome];
    const std::string file = file_of(record);
    // Takes the record out of memory; the file of records is not written here.
    const auto drop = [&] {
        installati.remove(nome);
        return false;
    };
    if (file.empty() || !user_data.exists(file)) return drop();
    // The size is a quick test that spares the digest at each start. A record without one gives
    // -1, which no file has, so its file counts as damaged.
    if (user_data.size(file) != record.get("dimensione", i64(-1))) {
        log_warning("[Pacchetti] %s e' danneggiato", user_data.absolute(file));
        user_data.remove(file);
        return drop();
    }
    if (!is_checked(record)) {
        log_line("[Pacchetti] %s e' da verificare", user_data.absolute(file));
        return drop();
    }
    if (!resources.mount(user_data.absolute(file))) {
        log_warning("[Pacchetti] %s non montabile", user_data.absolute(file));
        // Mounting can fail for other reasons than the content, so the file is deleted only if its
        // digest is wrong too.
        if (!same_digest(sha256_of_file(file), record.get("sha256", ""))) user_data.remove(file);
        return drop();
    }
    // concludi() mounts packs again that were already there, and they must not be listed twice.
    if (!find_in(montati, nome)) montati.push_back(nome);
    return true;
}

// ---- The code pack ----

int Pacchetti::versione_codice() const { return codice_montato.get("versione", base.get("codice", 0)); }

std::string Pacchetti::motore() { return ENGINE_VERSION; }

std::string Pacchetti::codice_compatibile(const Json& offer) const {
    // The first hindrance found is returned as text, and an empty text means that the pack fits. A
    // missing version counts as 0 and is refused as not newer.
    if (!base.is_object()) return "APK senza versione_app.json";
    const int version = offer.get("versione", 0), lowest_apk = offer.get("apk_minimo", 0);
    const std::string engine = offer.get("motore", "");
    if (version <= base.get("codice", 0))
        return fill_text("non piu' nuovo del codice dell'APK (%s <= %s)", version, base.get("codice", 0));
    // The engine has to be the very same; a newer one is refused as well.
    if (engine != motore()) return fill_text("motore %s, questo APK %s", engine, motore());
    if (offer.get("progetto", "") != base.get("progetto", "")) return "progetto diverso (serve l'APK nuovo)";
    if (lowest_apk > versione_apk()) return fill_text("richiede l'APK %s (installato %s)", lowest_apk, versione_apk());
    return "";
}

std::string Pacchetti::reason_against(const Json& record) const {
    constexpr int MOST_STARTS = 2;
    const std::string digest = record.get("sha256", ""), file = file_of(record);
    // More than a question: it may put the digest among the discarded ones or delete the file. The
    // digest of the whole file, the longest step, comes last.
    if (const std::string reason = codice_compatibile(record); !reason.empty()) return reason;
    if (discarded(digest)) return "scartato dopo avvii falliti";
    const Json counter = read(STARTS);
    // mount_code() counts first: the first start makes it 1, the second 2, and the third finds 2
    // here and gives the pack up. Another digest isn't touched by this count.
    if (counter.get("sha256", "") == digest && counter.get("avvii", 0) >= MOST_STARTS) {
        discard(digest);
        return fill_text("%d avvii di fila senza arrivare al login", MOST_STARTS);
    }
    if (file.empty() || !user_data.exists(file)) return "file mancante";
    if (same_digest(sha256_of_file(file), digest)) return "";
    user_data.remove(file);
    return "sha256 sbagliato";
}

void Pacchetti::mount_code() {
    const Json record = read(CODE);
    if (record.size() == 0) return;
    codice_motivo = reason_against(record);
    if (!codice_motivo.empty()) {
        log_warning("[Pacchetti] pacchetto codice %s non montato: %s", version_of(record), codice_motivo);
        // Without its record the pack is no longer tried, and clean_up() no longer keeps its file.
        // The reason stays in codice_motivo.
        user_data.remove(CODE);
        return;
    }
    Json counter = read(STARTS);
    const std::string digest = record.get("sha256", "");
    // The count goes on for the same digest and begins at 1 for a new one.
    counter.set("avvii", counter.get("sha256", "") == digest ? counter.get("avvii", 0) + 1 : 1);
    counter.set("sha256", digest);
    // What can't be counted might end every start from now on.
    const std::string file = user_data.absolute(file_of(record));
    // Written before mounting, so that a start that ends during the mounting is counted too.
    if (!write(STARTS, counter) || !resources.mount(file)) {
        codice_motivo = "non montabile";
        return log_warning("[Pacchetti] %s non montabile", file);
    }
    // Set after the mounting, so versione_codice() names the pack's version only once it is in
    // use.
    codice_montato = record;
    _shader_watch = watch_log([this](const LogEntry& entry) {
        if (entry.kind == LogEntry::shader) _shader_failed = true;
    });
}

// A black window is none, and at the third start the pack that makes it is gone.
void Pacchetti::segna_avvio_riuscito() {
    _shader_watch.reset();
    if (codice_montato.is_null()) return;
    // The count is left as it is, so restarts for a broken shader lead to the limit as well.
    if (_shader_failed) return riavvia("uno shader guasto");
    Json counter = read(STARTS);
    if (counter.get("avvii", 0) == 0) return;
    counter.set("avvii", 0);
    write(STARTS, counter);
}

// ---- What the server offers ----

Json Pacchetti::manifest_locale() { return read(MANIFEST); }
void Pacchetti::salva_manifest_locale(const Json& manifest) { write(MANIFEST, manifest); }

std::vector<PackageEntry> Pacchetti::da_scaricare(const Json& manifest) const {
    std::vector<PackageEntry> due = data_entries(manifest);
    // A pack is left out if it has a record and that record is still checked; one without the
    // other keeps it due.
    std::erase_if(due, [](const PackageEntry& entry) {
        const Json record = record_of(entry);
        return !record.is_null() && is_checked(record);
    });
    return due;
}

std::optional<PackageEntry> Pacchetti::codice_da_scaricare(const Json& manifest) const {
    const Json offer = manifest["codice"];
    if (!offer.is_object() || offer.size() == 0) {
        // A manifest without a code pack withdraws the installed one. What is mounted stays until
        // the program ends, and the next start uses the APK's own code. So this question changes
        // files, also when pulisci_parziali() asks it.
        if (user_data.remove(CODE)) log_line("[Pacchetti] il manifest non ha piu' il pacchetto codice: tolto");
        return {};
    }
    if (const std::string reason = codice_compatibile(offer); !reason.empty()) {
        log_line("[Pacchetti] codice %s del server non usabile: %s", version_of(offer), reason);
        return {};
    }
    const auto entry = package_entry(PackageEntry::code, offer);
    // Nothing is due if the offer gives no entry, its digest was discarded, or it has a record
    // already.
    if (!entry || discarded(sha_codice(offer)) || !record_of(*entry).is_null()) return {};
    return entry;
}

std::optional<PackageEntry> Pacchetti::apk_da_aggiornare(const Json& manifest) const {
    const Json offer = manifest["apk"];
    // Elsewhere than on Android this needs the argument. Without a readable base there is no
    // version to compare, and a missing minimum counts as 0.
    const bool asked = platform.system == "Android" || platform.has_argument("--prova-apk");
    if (!asked || !base.is_object() || offer.get("minimo", 0) <= versione_apk()) return {};
    return package_entry(PackageEntry::app, offer);
}

void Pacchetti::pulisci_parziali(const Json& manifest) const {
    const FileLock lock(DOWNLOADS);
    if (!lock.take_alone()) return;  // another client may have a newer manifest
    std::set<std::string> wanted;
    const auto keep = [&](const PackageEntry& entry) {
        const PartialDownload partial(cartella_parziali, entry);
        // Two files belong to a download, the data and its map, and both have to stay for it to go
        // on.
        wanted.insert({partial.file, partial.map});
    };
    std::ranges::for_each(data_entries(manifest), keep);
    if (const auto code = codice_da_scaricare(manifest)) keep(*code);
    if (const auto app = apk_da_aggiornare(manifest)) keep(*app);
    for (const std::string& name : user_data.files_in(cartella_parziali)) {
        const bool partial = name.ends_with(".part") || name.ends_with(".part.json");
        if (partial && !wanted.contains(cartella_parziali + name)) user_data.remove(cartella_parziali + name);
    }
}

i64 Pacchetti::byte_parziali(const PackageEntry& entry) const {
    // An installed pack counts in full, another one with what its partial file already holds.
    return record_of(entry).is_null() ? PartialDownload(cartella_parziali, entry).present() : entry.dimensione;
}

i64 Pacchetti::spazio_libero() { return user_data.free_space(FOLDER); }

// ---- Downloading ----

void Pacchetti::avvia(std::vector<PackageEntry> entries) {
    _run.start(std::move(entries), {url_base(), connessioni(), cartella_parziali});
}

// In the order of the next start, the code pack on top again.
void Pacchetti::concludi() {
    // The run has to be over before the records are read, so that they hold all it has written.
    _run.end();
    installati = read(INSTALLED);
    for (const std::string& nome : names_in_order(installati)) monta(nome);
    if (!codice_montato.is_null()) resources.mount(user_data.absolute(file_of(codice_montato)));
    log_line("[Pacchetti] pronti %d pacchetti: %s", montati.size(), boost::join(montati, ", "));
}

// ---- The application ----

std::string Pacchetti::file_apk(const PackageEntry& entry) {
    const std::string file = FOLDER + app_file_name(entry);
    // The size is compared first, which spares the digest of a file that is still incomplete.
    const bool whole = user_data.size(file) == entry.dimensione && same_digest(sha256_of_file(file), entry.sha256);
    return whole ? file : "";
}

bool Pacchetti::apri_apk(const std::string& path) {
    const std::string file = user_data.absolute(path);
    const bool accepted = platform.open_address(file);
    log_line("[Pacchetti] installazione APK %s -> %s", file, accepted ? "OK" : "rifiutata");
    return accepted;
}

std::string Pacchetti::pagina_apk(const PackageEntry& entry) {
    std::string page = entry.offer.get("pagina", "");
    // The page from the settings goes through the same test as the server's. An empty result means
    // that there is no page to open.
    if (page.empty()) page = build_settings.packages.app_page;
    // The address comes from a server: nothing but a web page is opened.
    return page.starts_with("https://") || page.starts_with("http://") ? page : "";
}

void Pacchetti::riavvia(std::string_view reason) {
    log_line("[Pacchetti] riavvio per %s", reason);
    // Set before quit(), so that the wish is known when the program ends.
    platform.restart_wanted = true;
    platform.quit();
}
