// Keeps the game's content up to date from a package server: puts installed packs over the shipped content at the
// start, and knows from the server's manifest what there is to download. The screen that asks for it is PacchettiUI.
//
//     auto* packages = service<Pacchetti>();
//     const std::vector<PackageEntry> due = packages->da_scaricare(manifest);
//     packages->avvia(due);                        // and then, once a frame:
//     const DownloadProgress progress = packages->stato();
//     packages->concludi();                        // what has come counts from now on
//
// Without the address of a server it does nothing: it comes with the build settings, stands in `pacchetti_url.txt` in
// the player's data, or follows --pacchetti-url=.
//
// There are data packs, and at most one code pack: it holds newer parts of the client itself, such as its shaders,
// lies above all others, and is given up if twice in a row the game didn't get to a picture with it.
#pragma once

#include <atomic>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/node.h"
#include "engine/files/file_lock.h"
#include "src/Updates/package_run.h"

class Pacchetti : public Node {
public:
    Pacchetti() : Node("Pacchetti") {}

    bool attivo() const { return !url_base().empty(); }
    std::string url_base() const;  // ends in "/"; empty: there is no server
    int connessioni() const;       // for a large package, from 1 to 8
    int connessioni_forzate = 0;   // 0: as the player's data and the command line say
    std::string cartella_parziali = PackageRecords::FOLDER;

    // ---- What runs ----
    Json base;                         // of this build: `versione_app.json` in the shipped content
    Json installati;                   // records of the data packs that are in use
    std::vector<std::string> montati;  // their names
    Json codice_montato;               // the record of the code pack in use, if there is one
    std::string codice_motivo;         // why the installed one isn't
    int versione_apk() const { return base.get("apk", 0); }
    int versione_codice() const;
    static std::string motore();
    std::string codice_compatibile(const Json& offer_or_record) const;  // empty, or why it isn't
    void segna_avvio_riuscito();                                        // the first picture is drawn

    // ---- What the server offers ----
    static Json manifest_locale();  // as it was last received
    static void salva_manifest_locale(const Json& manifest);
    std::vector<PackageEntry> da_scaricare(const Json& manifest) const;
    std::optional<PackageEntry> codice_da_scaricare(const Json& manifest) const;
    std::optional<PackageEntry> apk_da_aggiornare(const Json& manifest) const;
    void pulisci_parziali(const Json& manifest) const;  // downloads that nobody will go on with
    i64 byte_parziali(const PackageEntry& entry) const;
    static i64 spazio_libero();  // -1: not known

    // ---- Downloading ----
    void avvia(std::vector<PackageEntry> entries);
    DownloadProgress stato() const { return _run.progress(); }
    void concludi();

    // ---- A new application, which the player installs himself ----
    static std::string file_apk(const PackageEntry& entry);  // empty until it is here and sound
    static bool apri_apk(const std::string& path);
    static std::string pagina_apk(const PackageEntry& entry);  // where one gets it by hand; empty: nowhere
    static void riavvia(std::string_view reason = "il codice nuovo");

private:
    void entered() override;
    void leaving() override;
    void clean_up() const;
    bool monta(const std::string& nome);
    void mount_code();
    std::string reason_against(const Json& record) const;

    std::optional<FileLock> _in_use;
    LogWatch _shader_watch;
    std::atomic<bool> _shader_failed = false;  // since the code pack was mounted
    PackageRun _run;
};
