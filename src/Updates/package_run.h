// Downloads a list of packages on a thread of its own, one after the other: brings each here, checks its digest, and
// puts it in its place. After a failure the list ends there; what has come so far stays for the next run.
//
//     _run.start(entries, {.base = url_base(), .connections = connessioni()});
//     const DownloadProgress progress = _run.progress();  // once a frame
//
// A package counts as installed from the moment in which its record is written, and by then it lies on the disk.
#pragma once

#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "engine/core/worker.h"
#include "src/Updates/package_entry.h"
#include "src/Updates/package_records.h"
#include "src/Updates/package_transfer.h"

struct DownloadProgress : TransferNews {  // of the present entry
    enum Fase { FERMO, SCARICA, VERIFICA, FINITO, ERRORE };

    Fase fase = FERMO;
    int indice = 0;
    int totale_voci = 0;
    std::string nome = {};
    i64 dim = 0;
    i64 scaricati_tot = 0;    // what this run has installed, in bytes
    std::string errore = {};  // a word such as "timeout"

    bool running() const { return fase == SCARICA || fase == VERIFICA; }
};

class PackageRun {
public:
    struct Source {
        std::string base;                               // the server's folder
        int connections = 1;                            // for a large package
        std::string partials = PackageRecords::FOLDER;  // where they lie until they are whole
    };

    void start(std::vector<PackageEntry> entries, Source source);  // ignored while one is going
    void end();                                                    // stops one that isn't over
    DownloadProgress progress() const;

private:
    void work(const std::stop_token& stop);
    void turn_to(size_t entry);
    void fail(const std::string& error);
    std::string bring(const PackageEntry& entry, const std::stop_token& stop);
    std::string bring_new(const PackageEntry& entry, const std::stop_token& stop);
    void tell_present(const PackageEntry& entry);
    std::string download(const PackageEntry& entry, const std::stop_token& stop);
    std::string verify(const std::string& file, const PackageEntry& entry, const std::stop_token& stop);
    std::string install(const PackageEntry& entry);
    std::string install_code(const PackageEntry& entry);

    template <class Change> void tell(const Change& change) {
        const std::lock_guard lock(_lock);
        change(_progress);
    }

    std::vector<PackageEntry> _entries;
    Source _source;
    std::set<std::string> _without_ranges;  // addresses whose server sends only whole files
    mutable std::mutex _lock;
    DownloadProgress _progress;
    Worker _worker;  // the last, so that it ends first
};
