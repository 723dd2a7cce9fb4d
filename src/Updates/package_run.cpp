/*
 * Brings the listed packages here one after the other on a worker thread, while the main thread
 * reads copies of the progress. For each entry, bring waits for the lock between clients and looks
 * for an installed pack; failing that, bring_new downloads, verifies and installs. These steps
 * return an empty string for success or a word for the failure, and the first failure ends the
 * list. _progress is shared and changes only through tell, under _lock; _entries and _source have
 * no lock, so they may be replaced only while the worker stands still.
 */
#include "src/Updates/package_run.h"

#include <algorithm>

#include "engine/data/cryptography.h"
#include "engine/data/packing.h"
#include "engine/files/file_lock.h"
#include "engine/files/placed_file.h"
#include "engine/files/user_data.h"
#include "engine/platform/platform.h"

using namespace PackageRecords;

// ---- The main thread's side ----

void PackageRun::start(std::vector<PackageEntry> entries, Source source) {
    // Both are asked because a stopped run leaves its phase at SCARICA or VERIFICA: the phase
    // alone would block each later start.
    if (progress().running() && _worker.running()) return;
    _worker.stop();
    tell([&](DownloadProgress& progress) {
        const TransferNews last = progress;
        progress = {};
        // The figures about connections outlive the reset, so the last transfer's can still be
        // read until a new one in stretches replaces them.
        progress.connessioni = last.connessioni, progress.tratti = last.tratti, progress.ricevuti = last.ricevuti;
    });
    _entries = std::move(entries);
    _source = std::move(source);
    // Done before the worker starts, so progress() tells of the new run at once. An empty list is
    // FINITO right here.
    turn_to(0);
    _worker.start([this](const std::stop_token& stop) {
        if (!guarded([&] { work(stop); })) fail("lettura");
    });
}

void PackageRun::end() { _worker.stop(); }

DownloadProgress PackageRun::progress() const {
    const std::lock_guard lock(_lock);
    return _progress;
}

// ---- The worker's ----

void PackageRun::work(const std::stop_token& stop) {
    for (size_t i = 0; i < _entries.size(); turn_to(++i)) {
        const std::string error = bring(_entries[i], stop);
        // Looked at before the error, so that a stop isn't shown as ERRORE.
        if (stop.stop_requested()) return;
        if (!error.empty()) return fail(error);
    }
}

// Behind the last one, all is done.
void PackageRun::turn_to(size_t entry) {
    tell([&](DownloadProgress& progress) {
        progress.totale_voci = int(_entries.size());
        progress.scaricati_tot = 0;
        // Counts the sizes of the entries before this one, also of those that were already
        // installed. With sizes 10 and 20, turn_to(1) gives 10, and turn_to(2) gives 30 and
        // FINITO.
        for (size_t i = 0; i < entry; ++i) progress.scaricati_tot += _entries[i].dimensione;
        progress.fase = DownloadProgress::FINITO;
        if (entry == _entries.size()) return;
        progress.fase = DownloadProgress::SCARICA;
        progress.indice = int(entry);
        progress.nome = _entries[entry].nome;
        progress.dim = _entries[entry].dimensione;
        progress.fatti = PartialDownload(_source.partials, _entries[entry]).present();
    });
}

void PackageRun::fail(const std::string& error) {
    tell([&](DownloadProgress& progress) { progress.fase = DownloadProgress::ERRORE, progress.errore = error; });
}

std::string PackageRun::bring(const PackageEntry& entry, const std::stop_token& stop) {
    constexpr double BETWEEN_LOOKS_S = 0.25;
    // Held until this function returns, so that looking for the record, downloading and writing
    // the new record are one step to other clients.
    const FileLock lock(DOWNLOADS);
    while (!lock.take_alone()) {
        tell_present(entry);  // what the other client has brought here
        if (platform.stopped_within(stop, BETWEEN_LOOKS_S)) return "annullato";
    }
    // Read only now that the lock is held: the client we waited for may have installed this very
    // package.
    const Json record = record_of(entry);
    if (record.is_null()) return bring_new(entry, stop);
    // A code pack's record is taken as it is; a data pack is hashed again if its file's time has
    // changed.
    if (entry.kind == PackageEntry::code || is_checked(record)) return "";
    const std::string error = verify(file_of(record), entry, stop);
    if (stop.stop_requested()) return error;
    // The content is still right, so the record only gets the new time, which spares the hashing
    // at the next run.
    if (error.empty()) return write_record(entry) ? "" : "scrittura";
    user_data.remove(file_of(record));
    return bring_new(entry, stop);
}

std::string PackageRun::bring_new(const PackageEntry& entry, const std::stop_token& stop) {
    constexpr int TENTATIVI_RETE = 5, PASSES = 2;
    const PartialDownload partial(_source.partials, entry);
    std::string error;
    int failures = 0;
    for (int pass = 0; pass < PASSES; ++pass) {
        tell_present(entry);
        // The failures are counted over both passes. The pauses are 2, 4, 8, 16 and 30 seconds,
        // the last one cut from 32; after the fifth, one more try decides.
        while (!(error = download(entry, stop)).empty() && failures < TENTATIVI_RETE) {
            constexpr double LONGEST_PAUSE_S = 30;
            if (platform.stopped_within(stop, std::min(double(2 << failures++), LONGEST_PAUSE_S))) return "annullato";
        }
        if (error.empty()) error = verify(partial.file, entry, stop);
        if (error.empty()) error = install(entry);
        // Only a wrong digest is worth a second pass, since going on with the same bytes couldn't
        // mend it. Other errors keep the partial file for a later run, and success leaves the loop
        // here too.
        if (error != "sha256") break;
        partial.remove();
    }
    return error;
}

void PackageRun::tell_present(const PackageEntry& entry) {
    const i64 present = PartialDownload(_source.partials, entry).present();
    tell([&](DownloadProgress& progress) { progress.fase = DownloadProgress::SCARICA, progress.fatti = present; });
}

std::string PackageRun::download(const PackageEntry& entry, const std::stop_token& stop) {
    constexpr i64 WORTH_SEVERAL_CONNECTIONS = 32 << 20;
    const PartialDownload partial(_source.partials, entry);
    const auto tell_news = [this](const TransferNews& news) {
        tell([&](DownloadProgress& progress) {
            progress.fatti = news.fatti;
            // News from a single connection has no stretches; it must not wipe the figures of an
            // earlier transfer.
            if (news.tratti == 0) return;
            progress.connessioni = news.connessioni, progress.tratti = news.tratti, progress.ricevuti = news.ricevuti;
        });
    };
    const PackageTransfer transfer = {entry, entry.address(_source.base), partial, stop, tell_news};
    const bool large = entry.dimensione >= WORTH_SEVERAL_CONNECTIONS;
    if (_source.connections > 1 && large && !_without_ranges.contains(transfer.address)) {
        const std::string error = transfer.in_stretches(_source.connections);
        // Any other result, success included, is final for this try; only a server without ranges
        // leads on to the single connection.
        if (error != "senza_range") return error;
        log_line("[Pacchetti] %s: il server non risponde 206 ai Range, una sola connessione", transfer.address);
        // Kept as long as this object lives, so that further tries and runs don't ask in stretches
        // again.
        _without_ranges.insert(transfer.address);
    }
    return transfer.over_one_connection();
}

std::string PackageRun::verify(const std::string& file, const PackageEntry& entry, const std::stop_token& stop) {
    // From here `fatti` counts the bytes hashed, so it starts from 0 once more.
    tell([](DownloadProgress& progress) { progress.fase = DownloadProgress::VERIFICA, progress.fatti = 0; });
    const std::string digest = sha256_of_file(file, [&](i64 done) {
        tell([done](DownloadProgress& progress) { progress.fatti = done; });
        return !stop.stop_requested();
    });
    // Comes before the look at the digest, so that hashing broken off by a stop isn't taken for a
    // read error.
    if (stop.stop_requested()) return "annullato";
    if (digest.empty()) return "lettura";
    return same_digest(digest, entry.sha256) ? "" : "sha256";
}

std::string PackageRun::install(const PackageEntry& entry) {
    if (entry.kind == PackageEntry::code) return install_code(entry);
    const PartialDownload partial(_source.partials, entry);
    const bool app = entry.kind == PackageEntry::app;
    const std::string name = app ? app_file_name(entry) : entry.file_name(".pck");
    // The bytes must be on the disk before the file gets its final name; otherwise a power cut
    // could leave a record that vouches for a damaged pack.
    if (!PlacedFile(partial.file).sync() || !user_data.rename(partial.file, FOLDER + name)) return "scrittura";
    user_data.remove(partial.map);
    // The application gets no record: its file in place is all there is.
    if (app || write_record(entry)) return "";
    user_data.rename(FOLDER + name, partial.file);  // so that it needn't come once more
    return "scrittura";
}

// The pack may have been packed once more for its way here.
std::string PackageRun::install_code(const PackageEntry& entry) {
    constexpr i64 MOST_UNPACKED = 64 << 20;
    const PartialDownload partial(_source.partials, entry);
    const i64 size = entry.offer.get("pck_dimensione", i64(0));
    if (size > MOST_UNPACKED) return "decompressione";  // a small file may hold as much
    std::optional<Bytes> pack = user_data.read(partial.file);
    // A stated size is also the limit for unpacking; without one the limit is 64 MiB.
    if (pack && entry.url.ends_with(".gz")) pack = unpacked(*pack, size_t(size > 0 ? size : MOST_UNPACKED));
    if (!pack || pack->empty() || (size > 0 && i64(pack->size()) != size)) return "decompressione";
    const std::string digest = sha_codice(entry.offer), name = code_file_name(digest);
    // verify has checked the file as it was sent, this checks the pack inside. The word "sha256"
    // makes bring_new throw the partial away and fetch it once more.
    if (!same_digest(sha256(*pack), digest)) return "sha256";
    if (!user_data.write(FOLDER + name, as_text(*pack))) return "scrittura";
    Json record = {
        {"file", name},
        {"sha256", digest},
        {"dimensione", entry.offer.get("pck_dimensione", entry.dimensione)},
    };
    for (const char* fact : {"versione", "motore", "progetto", "apk_minimo"})
        record.set(fact, entry.offer[fact].is_null() ? Json("") : entry.offer[fact]);
    // Written after the pack, so the record never names a file that isn't there yet. The partial
    // goes last: if the record can't be written, the download is still at hand.
    if (!write(CODE, record)) return "scrittura";
    partial.remove();
    return "";
}
