// Content that updates itself, behind servers and disks as bad as they come: whatever happens, the next start has
// either the old content or the new one, whole.
#include "src/Updates/pacchetti.h"

#include "tests/kit/updates_test.h"

namespace {

using Words = std::vector<std::string>;

// Plays the server, the disk and several starts of the program against the updater. A test offers
// packs, lets update() or download() fetch them, then calls start() again to see which content a
// fresh run mounts; an empty string means success, other texts name the failure. The server's
// record of requests shows whether bytes were fetched again or taken from disk. Later fixtures add
// a pack large enough to come in several stretches, and the code pack, which takes effect at the
// next start and has to prove itself there.
class PacchettiTest : public UpdatesTest {};

TEST_F(PacchettiTest, NothingHappensWithoutAnAddress) {
    // Without arguments no server is known, so the updater stays off and doesn't even create its
    // folder.
    platform.arguments.clear();
    EXPECT_FALSE(start().attivo());
    EXPECT_FALSE(user_data.exists("pacchetti"));
}

TEST_F(PacchettiTest, NewPacksCoverTheContentNowAndAtEveryStart) {
    start();
    // Both packs hold the same file, and b is offered first on purpose: packs are mounted by name,
    // a before b, and the later one covers the earlier.
    server.offer("b", pack_of("A.TXT", "b1"));
    server.offer("a", pack_of("A.TXT", "a1"));
    EXPECT_EQ(update(), "");
    EXPECT_EQ(content(), "b1");
    server.offer("a", pack_of("A.TXT", "a2"));
    EXPECT_EQ(start().montati, (Words{"a", "b"}));
    EXPECT_EQ(content(), "b1");
    // The new a is mounted while b is in place already. It must still end up below b, or the
    // content would change to a2 until the next start.
    EXPECT_EQ(update(), "");
    EXPECT_EQ(server.asked(), Words{"a.pck"});
    EXPECT_EQ(content(), "b1");
    start();
    // Three packs have come by now, a twice. The replaced one is gone after another start.
    EXPECT_EQ(packs(), 2);
}

TEST_F(PacchettiTest, LiesOfAServerLeaveTheOldContent) {
    struct Lie {
        std::string what;
        std::function<void()> tell;
        std::string error;
    };
    const std::string fresh = pack_of("A.TXT", "new");
    // Publishes an entry that is right but for one fact, so that a refusal can be due to that fact
    // alone.
    const auto offer = [&](const std::string& fact, const Json& value) {
        Json entry = server.offer("a", fresh);
        entry.set(fact, value);
        server.publish({{"pacchetti", std::vector<Json>{entry}}});
    };
    // "nww" is as long as "new", so the damaged pack passes the check of its size and only the
    // sha256 gives it away. The two wrong sizes miss the truth by a single byte, one to each side,
    // and the error tells what came against what was promised.
    const Lie lies[] = {
        {"damaged", [&] { server.put("a.pck", pack_of("A.TXT", "nww")); }, "sha256"},
        {"too short",
         [&] { offer("dimensione", fresh.size() + 1); },
         fill_text("incompleto %d/%d", fresh.size(), fresh.size() + 1)},
        {"too long",
         [&] { offer("dimensione", fresh.size() - 1); },
         fill_text("incompleto %d/%d", fresh.size(), fresh.size() - 1)},
        {"missing", [&] { offer("url", "x"); }, "HTTP 404"},
        {"no address", [&] { offer("url", "https://game.test:1/"); }, "connessione"},
        {"endless", [&] { server.never_ends = true; }, ""},
    };
    server.offer("a", pack_of("A.TXT", "old"));
    start();
    update();
    for (const Lie& lie : lies) {
        server.offer("a", fresh);
        lie.tell();
        // How much of an endless answer has come when it is cut off can't be told beforehand, so
        // only the start of the error is compared.
        if (lie.error.empty()) {
            EXPECT_TRUE(download({*package_entry(PackageEntry::data, server.offer("a", fresh))}).starts_with("incompl")
            );
        } else {
            EXPECT_EQ(update(), lie.error) << lie.what;
        }
        server.never_ends = false;
        // A refused pack must neither replace the old one nor be recorded, which shows only when a
        // new run mounts what it finds.
        start();
        EXPECT_EQ(content(), "old") << lie.what;
    }
    // Nothing the lies left on disk may stand in the way of the honest pack.
    server.offer("a", fresh);
    EXPECT_EQ(update(), "");
    EXPECT_EQ(content(), "new");
}

TEST_F(PacchettiTest, PausesGrowUntilItGivesUp) {
    start();
    const Json entry = server.offer("a", pack_of("A.TXT", "a"));
    // More refusals than it has patience for, so that the giving up is seen and not a late
    // success.
    server.refusals = 100;
    EXPECT_EQ(download({*package_entry(PackageEntry::data, entry)}), "HTTP 503");
    // Each pause doubles the last, but the fifth is held at 30 instead of 32.
    EXPECT_EQ(pauses, (std::vector<int>{2, 4, 8, 16, 30}));
}

// Wherever the program was killed, what has come needn't come again.
TEST_F(PacchettiTest, KilledAnywhereItGoesOnWhereItWas) {
    const std::string pack = pack_of("A.TXT", std::string(100'000, 'a'));
    const Json offer = server.offer("a", pack);
    // Files are named after the pack and the first 16 characters of its hash, so two versions of
    // one pack never share a file. The ending tells .part, still coming, from .pck, complete.
    const std::string name = "pacchetti/a_" + offer.get("sha256", "").substr(0, 16);
    struct Case {
        const char* when;
        std::function<void()> left;
        Words asked;
    };
    // "a.pck 500-" is a request for the rest from byte 500 on. Where all bytes are on disk,
    // nothing may be asked, even if the record of what is installed can't be parsed.
    const Case cases[] = {
        {"while it came", [&] { user_data.write(name + ".part", pack.substr(0, 500)); }, {"a.pck 500-"}},
        {"before it was checked", [&] { user_data.write(name + ".part", pack); }, {}},
        {"before it was written down", [&] { user_data.write(name + ".pck", pack); }, {}},
        {"records are lost",
         [&] { user_data.write(name + ".pck", pack), user_data.write("pacchetti/installati.json", "{"); },
         {}},
        {"it has changed since",
         [&] {
             // This one has to be installed and recorded first. The file is then overwritten at
             // the same length, so its size can't give it away, and what is on disk is of no use:
             // the whole pack is asked for again.
             start();
             update();
             user_data.write(name + ".pck", std::string(pack.size(), 'x'));
         },
         {"a.pck"}},
    };
    for (const Case& each : cases) {
        start();
        update();
        forget_packs();
        // The manifest still names the pack, so what lies in the folder belongs to a current
        // offer.
        Pacchetti::salva_manifest_locale({{"pacchetti", std::vector<Json>{offer}}});
        each.left();
        start();
        // A start alone doesn't mount what isn't recorded or no longer matches; the update that
        // follows checks it and mounts it.
        EXPECT_EQ(content(), "shipped") << each.when;
        EXPECT_EQ(update(), "") << each.when;
        EXPECT_EQ(server.asked(), each.asked) << each.when;
        EXPECT_EQ(content().size(), 100'000u) << each.when;
    }
}

TEST_F(PacchettiTest, FullDiskLeavesTheOldContent) {
    server.offer("a", pack_of("A.TXT", "old"));
    start();
    update();
    server.offer("a", pack_of("A.TXT", "new"));
    user_data.make_folder("pacchetti/installati.json.tmp");  // so that the record can't be written
    EXPECT_EQ(update(), "scrittura");
    // The new pack lies in the folder, but without a record it doesn't count, so the run mounts
    // the old one.
    EXPECT_EQ(start().montati, Words{"a"});
    EXPECT_EQ(content(), "old");
    user_data.remove("pacchetti/installati.json.tmp");
    // With the record writable again, all that is left to do is to write it.
    EXPECT_EQ(update(), "");
    EXPECT_EQ(server.asked(), Words{}) << "it had come already";
    EXPECT_EQ(content(), "new");
}

// Each has its own packs mounted, and they share the folder.
TEST_F(PacchettiTest, AnotherClientLeavesWhatThisOneReads) {
    server.offer("a", pack_of("A.TXT", "old"));
    start();
    update();
    const std::string read = "pacchetti/" + packages->installati["a"].get("file", "");
    // Keeps the first client alive beside the next ones; it still has the old pack mounted, so its
    // file must outlive the clean-up of the others.
    const Ref<Pacchetti> first = packages;
    server.offer("a", pack_of("A.TXT", "new"));
    packages = root.add<Pacchetti>();
    update();
    packages->free();
    packages = root.add<Pacchetti>();
    EXPECT_TRUE(user_data.exists(read)) << "two others have started since";
    first->free();
    // Nobody reads the old file any more, so this start may delete it.
    start();
    EXPECT_FALSE(user_data.exists(read));
    EXPECT_EQ(content(), "new");
}

TEST_F(PacchettiTest, TwoClientsDownloadOnce) {
    const std::string pack = pack_of("A.TXT", std::string(1 << 20, 'a'));
    const PackageEntry entry = *package_entry(PackageEntry::data, server.offer("a", pack));
    // The server stops at half of the 1 MiB, which keeps the download open while the second client
    // joins.
    server.hold_at = 1 << 19;
    const Ref<Pacchetti> first = start(), second = root.add<Pacchetti>();
    first->avvia({entry});
    while (first->stato().fatti == 0) platform.sleep(0.001);
    // The second client reports progress without a request of its own: it follows the file that
    // the first one is writing.
    second->avvia({entry});
    while (second->stato().fatti == 0) platform.sleep(0.001);
    // A partial file that isn't in the manifest would normally be cleared away, but this one is
    // being written.
    second->pulisci_parziali(Json::object());  // of a manifest that no longer has it
    server.hold_at = -1;
    for (const Ref<Pacchetti>& client : {first, second}) {
        while (client->stato().running()) platform.sleep(0.001);
        EXPECT_EQ(client->stato().errore, "");
    }
    EXPECT_EQ(server.asked(), Words{"a.pck"});
    second->free();
}

// Copied with the rest of the player's data, say. A large one takes too long to be checked before there is a picture.
TEST_F(PacchettiTest, ChangedPacksAreCheckedByTheNextRun) {
    server.offer("a", pack_of("A.TXT", "a"));
    start();
    update();
    const std::string file = user_data.absolute("pacchetti/" + packages->installati["a"].get("file", ""));
    // Only the time of the file changes, not a byte of it. That is enough for the next start to
    // leave it unmounted.
    std::filesystem::last_write_time(file, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    start();
    EXPECT_EQ(content(), "shipped");
    ASSERT_EQ(due().size(), 1u);
    // All its bytes count as here already, so the update only has to check them, asks the server
    // for nothing and mounts the pack. After that the next start trusts it again.
    EXPECT_EQ(packages->byte_parziali(due()[0]), due()[0].dimensione);
    EXPECT_EQ(update(), "");
    EXPECT_EQ(server.asked(), Words{});
    EXPECT_EQ(content(), "a");
    EXPECT_EQ(start().montati, Words{"a"});
}

TEST_F(PacchettiTest, FreeSpaceIsThatOfTheFolder) {
    // Linux's /proc reports no free blocks. Getting 0 shows that the file system behind the folder
    // is asked, through the link, and not the one around it.
    std::filesystem::create_directory_symlink("/proc", user_data.absolute("pacchetti"));  // where there is none
    EXPECT_EQ(Pacchetti::spazio_libero(), 0);
}

TEST_F(PacchettiTest, OldApplicationNeedsTheNewOneEvenIfItCantBeDownloaded) {
    platform.arguments.emplace_back("--prova-apk");
    start();
    // This application meets a minimum of 6 but not of 7. The answer rests on that number alone: a
    // missing hash, or one that is a path, makes the download impossible but doesn't make the
    // application any newer.
    const auto due = [&](const Json& offer) { return packages->apk_da_aggiornare({{"apk", offer}}); };
    EXPECT_TRUE(due({{"minimo", 7}, {"sha256", std::string(64, 'a')}, {"dimensione", 5}}));
    EXPECT_TRUE(due({{"minimo", 7}}));
    EXPECT_TRUE(due({{"minimo", 7}, {"sha256", "../../../x"}, {"dimensione", 5}}));
    EXPECT_FALSE(due({{"minimo", 6}}));
}

TEST_F(PacchettiTest, NamesDontLeadOutOfTheFolder) {
    const std::string digest(64, 'a');
    // Name and hash both become part of a file name, so an entry with a bad one isn't accepted at
    // all. Letters, digits, underscore and dash pass; a dot doesn't, even inside a name.
    const auto entry = [&](const std::string& name, const std::string& sha256) {
        return package_entry(PackageEntry::data, {{"nome", name}, {"sha256", sha256}, {"dimensione", 5}});
    };
    EXPECT_TRUE(entry("Mappe_2-a", digest));
    for (const char* name : {"", "..", "../a", "a/b", "a.b", "a b"}) EXPECT_FALSE(entry(name, digest)) << name;
    // The path has 13 characters and replaces as many of the digest, so the length of 64 is right
    // and only the characters are wrong. The next one has good characters but too few.
    EXPECT_FALSE(entry("a", "../../../../x" + digest.substr(13)));
    EXPECT_FALSE(entry("a", "aa"));
}

// ---- Large packages ----

class StretchesTest : public PacchettiTest {
protected:
    StretchesTest() {
        start();
        std::string content(40 << 20, ' ');
        // The first byte of each 4096 is 7 more than that of the block before, so the pattern
        // repeats only after 256 blocks, or 1 MiB. A piece written a few blocks off would spoil
        // the sha256.
        for (size_t i = 0; i < content.size(); i += 4096) content[i] = char(i / 4096 * 7);
        offer = server.offer("a", pack_of("A.TXT", content));
        entry = *package_entry(PackageEntry::data, offer);
    }
    Json offer;
    PackageEntry entry;
};

TEST_F(StretchesTest, ComeSideBySideAndGoOnAfterBreaks) {
    // Three calls of 9 MiB bring at most 27 of the 40, so it can't succeed without calling again.
    server.breaks_after = 9 << 20;  // each of the three needs two calls
    EXPECT_EQ(download({entry}), "");
    EXPECT_EQ(packages->stato().tratti, 3);
    // Bytes must not be counted twice when a stretch is taken up again.
    EXPECT_EQ(packages->stato().ricevuti, entry.dimensione);
    EXPECT_EQ(resources.read_text("A.TXT").size(), 40u << 20);
}

TEST_F(StretchesTest, StoppedOnesGoOnFromWhatHasCome) {
    server.hold_at = 9 << 20;  // two of the three are longer
    packages->avvia({entry});
    while (packages->stato().fatti < (26 << 20)) platform.sleep(0.001);
    // Replaces the client in the middle of its download; the new one has only the disk to tell it
    // what has come.
    start();
    server.hold_at = -1;
    EXPECT_GE(packages->byte_parziali(entry), 26 << 20);
    packages->connessioni_forzate = 1;  // takes only what came without a gap
    // Called to empty the record of requests, so that the next look sees only those made from here
    // on.
    server.asked();
    EXPECT_EQ(download({entry}), "");
    // The blank matters: a whole file is recorded as "a.pck" alone, a part of it with its range
    // behind.
    EXPECT_TRUE(server.asked().at(0).starts_with("a.pck ")) << "only the rest";
}

TEST_F(StretchesTest, PartialFileMayBeAnotherOne) {
    // One byte longer than the pack can be, and of other content: there is nothing to continue, so
    // it has to be thrown away instead of spoiling the result.
    user_data.write("pacchetti/" + entry.file_name(".part"), std::string(entry.dimensione + 1, 'x'));
    EXPECT_EQ(download({entry}), "");
}

TEST_F(StretchesTest, ServerMaySendOtherRanges) {
    // The answer covers other bytes than were asked for. They have to be stored by what the server
    // says it sends, or the hash wouldn't match.
    server.other_ranges = true;
    EXPECT_EQ(download({entry}), "");
    EXPECT_EQ(resources.read_text("A.TXT").size(), 40u << 20);
}

TEST_F(StretchesTest, ServerMaySendOnlyWholeFilesOrWantFewerCalls) {
    // Two calls are turned away with a 503. That costs connections, not the download, which goes
    // on with those that are left.
    server.refusals = 2;
    EXPECT_EQ(download({entry}), "");
    EXPECT_TRUE(logged("HTTP 503 su una connessione"));
    forget_packs();
    server.whole_files_only = true;
    EXPECT_EQ(download({entry}), "");
    server.asked();
    // The pack has to come once more, now that the client has met this server. It asks for the
    // whole file straight away, without trying ranges first.
    forget_packs();
    EXPECT_EQ(download({entry}), "");
    EXPECT_EQ(server.asked(), Words{"a.pck"}) << "it is known by now";
}

// ---- The code pack ----

class CodePackTest : public PacchettiTest {
protected:
    // Asks first whether the offer is wanted at all, so "not due" means that it was refused before
    // any download.
    std::string install(const Json& offer) {
        const auto entry = packages->codice_da_scaricare({{"codice", offer}});
        return entry ? download({*entry}) : "not due";
    }
};

TEST_F(CodePackTest, IsGivenUpAfterTwoStartsThatFail) {
    const Json offer = code(pack_of("A.TXT", "code"), 11);
    start();
    EXPECT_EQ(install(offer), "");
    EXPECT_EQ(content(), "shipped") << "until the next start";
    // Each start counts as a failure until segna_avvio_riuscito is called. Four good ones, more
    // than the limit of two, show that success clears the count.
    for (int good = 0; good < 4; ++good) {
        EXPECT_EQ(start().versione_codice(), 11);
        packages->segna_avvio_riuscito();
    }
    // Nobody reports success here. Both starts still run the code pack; only the third one gives
    // it up.
    for (int bad = 0; bad < 2; ++bad) {
        start();
        EXPECT_EQ(content(), "code");
    }
    EXPECT_EQ(start().codice_motivo, "2 avvii di fila senza arrivare al login");
    EXPECT_EQ(content(), "shipped");
    // The version given up isn't taken again although the server still offers it; a higher one is.
    EXPECT_EQ(install(offer), "not due");
    EXPECT_EQ(install(code(pack_of("A.TXT", "mended"), 12)), "");
}

TEST_F(CodePackTest, IsGivenUpIfItsPictureStaysBlack) {
    start();
    EXPECT_EQ(install(code(pack_of("A.TXT", "code"), 11)), "");
    for (int bad = 0; bad < 2; ++bad) {
        start();
        EXPECT_EQ(content(), "code");
        platform.restart_wanted = false;
        // The program does get as far as reporting success, but a broken canvas shader means that
        // nothing can be seen. The start then counts as failed, and a restart is asked for.
        log_shader_error("canvas: it is broken");
        packages->segna_avvio_riuscito();
        EXPECT_TRUE(platform.restart_wanted);
    }
    start();
    EXPECT_EQ(content(), "shipped");
}

TEST_F(CodePackTest, OldOnesGoAlsoWithoutDataPacks) {
    start();
    for (const int version : {11, 12}) {
        const Json offer = code(pack_of("A.TXT", std::to_string(version)), version);
        // The manifest lists no data packs, only code. The file of version 11 must be cleared away
        // all the same once 12 is there.
        Pacchetti::salva_manifest_locale({{"codice", offer}});
        EXPECT_EQ(install(offer), "");
    }
    start();
    EXPECT_EQ(content(), "12");
    EXPECT_EQ(packs(), 1);
}

TEST_F(CodePackTest, OnlyOneThatFitsAndIsWholeRuns) {
    start();
    const Json offer = code(pack_of("A.TXT", "code"), 11);
    // One wrong fact at a time. The untouched offer is accepted afterwards, which shows that each
    // refusal was due to its fact.
    for (const auto& [fact, value] : std::initializer_list<JsonEntry>{
             {"versione", 10},
             {"motore", "0.9.0.stable"},
             {"progetto", "other"},
             {"apk_minimo", 7}}) {
        Json other = offer;
        other.set(fact, value);
        EXPECT_EQ(install(other), "not due") << fact;
    }
    EXPECT_EQ(install(offer), "");
    const std::string file = "pacchetti/" + code_file_name(sha_codice(offer));
    // "evil" is as long as "code", so the size fits and it takes the hash to notice. The start
    // hashes the code pack before running it and falls back to the shipped content.
    user_data.write(file, pack_of("A.TXT", "evil"));
    EXPECT_EQ(start().codice_motivo, "sha256 sbagliato");
    EXPECT_EQ(content(), "shipped");
}

}  // namespace
