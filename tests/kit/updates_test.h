// A client with a package server of its own, and content of one file: what A.TXT says is what the game would read.
//
//     server.offer("a", pack_of("A.TXT", "new"));
//     start();
//     EXPECT_EQ(update(), "");
//     EXPECT_EQ(content(), "new");
#pragma once

#include "engine/files/resources.h"
#include "engine/net/http.h"
#include "src/Updates/pacchetti.h"
#include "tests/kit/package_server.h"
#include "tests/kit/user_data_test.h"

class UpdatesTest : public UserDataTest {
protected:
    UpdatesTest() {
        user_data.write("shipped/A.TXT", "shipped");
        user_data.write("shipped/versione_app.json", R"({"apk": 6, "codice": 10, "progetto": "q", "nome": "Beta 6"})");
        resources.mount(shipped);
        platform.arguments = {"--pacchetti-url=" + server.url()};
        platform.stopped_within = [this](const std::stop_token& stop, double seconds) {
            pauses.push_back(int(seconds));
            return stop.stop_requested();
        };
    }
    ~UpdatesTest() override {
        unmount();
        resources.unmount(shipped);
    }

    // The client starts; what an earlier one had mounted is gone.
    Pacchetti& start() {
        unmount();
        return *(packages = root.add<Pacchetti>());
    }
    void unmount() {
        if (packages) packages->free();
        unmount_files();
    }
    static void unmount_files() {
        for (const std::string& name : user_data.files_in("pacchetti"))
            if (name.ends_with(".pck")) resources.unmount(user_data.absolute("pacchetti/" + name));
    }
    static void forget_packs() {
        unmount_files();
        std::filesystem::remove_all(user_data.absolute("pacchetti"));
        user_data.make_folder("pacchetti");
    }
    std::vector<PackageEntry> due() { return packages->da_scaricare(Pacchetti::manifest_locale()); }

    // As the screen does it. Gives the error's word.
    std::string update() {
        const std::string manifest = HttpClient().fetch({.url = server.url() + "/pacchetti.json"}).body;
        server.asked();
        Pacchetti::salva_manifest_locale(parse_json(manifest).value);
        packages->pulisci_parziali(Pacchetti::manifest_locale());
        return download(due());
    }
    std::string download(const std::vector<PackageEntry>& entries) {
        packages->avvia(entries);
        while (packages->stato().running()) platform.sleep(0.002);
        const DownloadProgress end = packages->stato();
        packages->concludi();
        return end.errore;
    }
    static i64 packs() {
        const auto is_pack = [](const std::string& name) { return name.ends_with(".pck"); };
        return std::ranges::count_if(user_data.files_in("pacchetti"), is_pack);
    }
    // What the manifest says of a code pack.
    Json code(const std::string& content, int version) {
        Json offer = server.offer("code", content);
        offer.set("versione", version);
        offer.set("motore", Pacchetti::motore());
        offer.set("progetto", "q");
        return offer;
    }
    static std::string content() { return resources.read_text("A.TXT"); }

    PackageServer server;
    Ref<Pacchetti> packages;
    std::vector<int> pauses;

private:
    const std::string shipped = user_data.absolute("shipped");
};
