// What the player meets when the client brings itself up to date. Without the game's content, every text is its key.
#include "src/UI/Intro/pacchetti_ui.h"

#include "engine/core/tree.h"
#include "src/Client/game_client.h"
#include "src/Services/locale.h"
#include "tests/kit/find_button.h"
#include "tests/kit/updates_test.h"

namespace {

// Plays through the client's update against a test server and checks what is shown, which buttons
// are needed and how it ends: completed, with a restart, or stopped. A test sets up the server and
// the arguments, then open() runs the client's start and puts a new screen over its packages. From
// there until() turns frames until a text or a flag appears, and press() waits in the same way for
// its button. Tests open the screen several times, since what an earlier round installed decides
// how the next one goes.
class PacchettiUITest : public UpdatesTest {
protected:
    // The client's start, up to this screen.
    void open() {
        // The flag outlives the screen, so one set by an earlier round would end the next wait at
        // once.
        completed = false;
        start();
        updates = layer.add<PacchettiUI>(*packages, false);
        updates->completato.connect(updates, [this] { completed = true; });
    }
    void until(const std::function<bool()>& reached) {
        // Gives up after 20,000 rounds of 0.01 s, which is 200 s of the game's time. The check
        // below then fails and prints what was on the screen, instead of hanging.
        for (int i = 0; i < 20'000 && !reached(); ++i) frame(0.01), platform.sleep(0.001);
        EXPECT_TRUE(reached()) << testing::PrintToString(texts());
    }
    // Hidden labels and buttons are left out, so a text counts only if the player could read it.
    std::vector<std::string> texts() const {
        std::vector<std::string> shown;
        for (const Label* label : updates->descendants<Label>())
            if (is_shown(label)) shown.push_back(label->text);
        for (const Button* button : updates->descendants<Button>())
            if (is_shown(button)) shown.push_back(button->text);
        return shown;
    }
    bool says(std::string_view part) const {
        return std::ranges::any_of(texts(), [&](const std::string& text) { return text.find(part) != text.npos; });
    }
    void press(std::string_view text) {
        until([&] { return find_button(*updates, text); });
        find_button(*updates, text)->press();
    }
    // Replaces all arguments, not only the address, so a test that wants its server back has to
    // keep the old ones.
    static void lose_connection() { platform.arguments = {"--pacchetti-url=https://game.test:1/"}; }

    Layer& layer = root.add<Layer>(1);
    Ref<PacchettiUI> updates;
    bool completed = false;
};

TEST_F(PacchettiUITest, OnlyTheFirstStartNeedsTheServer) {
    const std::vector<std::string> online = platform.arguments;
    server.offer("a", pack_of("A.TXT", "a"));
    lose_connection();
    open();
    until([&] { return says("PCK_ERR_NET"); });
    // The server is back before the retry, and the same screen has to get on from there without
    // being opened again.
    platform.arguments = online;
    press("PCK_RETRY");
    press("PCK_START");
    until([&] { return completed; });
    EXPECT_TRUE(updates->contenuto_nuovo);

    // With the pack installed, a missing server is only mentioned and the screen completes by
    // itself.
    lose_connection();
    open();
    until([&] { return says("PCK_OFFLINE"); });
    until([&] { return completed; });
    EXPECT_FALSE(updates->contenuto_nuovo);

    // All is here, and nobody needs to be asked whether it may be checked.
    const std::string file = user_data.absolute("pacchetti/" + packages->installati["a"].get("file", ""));
    // Only the file's time changes, not its bytes. That is enough to have it checked again, which
    // works without the server and without a press on the start button.
    std::filesystem::last_write_time(file, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    open();
    until([&] { return completed; });
    EXPECT_TRUE(updates->contenuto_nuovo);
    EXPECT_EQ(content(), "a");
}

TEST_F(PacchettiUITest, AListWithoutEndIsRefused) {
    std::vector<Json> packs(1001, server.offer("a", "a"));
    // Every copy gets a name of its own, a0 to a1000, so the list can't be refused for duplicates
    // but only for its length.
    for (size_t i = 0; i < packs.size(); ++i) packs[i].set("nome", fill_text("a%d", i));
    server.publish({{"pacchetti", packs}});
    open();
    until([&] { return says("PCK_ERR_LIST"); });
    EXPECT_TRUE(says("PCK_RETRY"));
}

TEST_F(PacchettiUITest, TooLittleSpaceIsToldBeforeTheDownload) {
    constexpr i64 TERABYTE = i64(1) << 40;
    std::vector<Json> packs;
    for (const char* name : {"a", "b", "c", "d", "e", "f", "g", "h"}) {
        packs.push_back(server.offer(name, ""));
        // The packs are empty and only claim their size: eight times 2^40 bytes, more than the
        // disk is expected to have free.
        packs.back().set("dimensione", TERABYTE);
    }
    server.publish({{"pacchetti", packs}});
    open();
    press("PCK_START");
    until([&] { return says("PCK_NO_SPACE"); });
    EXPECT_TRUE(says("PCK_RETRY"));
    // Only the list was fetched, so the space was counted before the first pack was asked for.
    EXPECT_EQ(server.asked(), std::vector<std::string>{"pacchetti.json"});
}

TEST_F(PacchettiUITest, NewCodeStartsTheGameAgainUnlessItIsBroken) {
    const Json offer = code(pack_of("A.TXT", "code"), 11);
    server.publish({{"codice", offer}});
    // The offer describes the good pack, but other bytes lie under its name. The download doesn't
    // match, and the player goes on with the code he has.
    server.put("code.pck", "damaged");
    open();
    until([&] { return completed; });
    EXPECT_FALSE(platform.restart_wanted);

    server.put("code.pck", pack_of("A.TXT", "code"));
    open();
    until([&] { return says("PCK_CODE_RESTART"); });
    until([&] { return platform.restart_wanted; });
    EXPECT_FALSE(completed);

    // It has proved itself once there is a picture of the game's start.
    const auto starts = [] { return user_data.read_json("pacchetti/codice_avvii.json").get("avvii", -1); };
    start();
    root.add<GameClient>();
    frame();
    EXPECT_EQ(starts(), 1);
    // The frame before this left the count at 1; only the signal that a picture was drawn sets it
    // back to 0.
    the_tree.frame_drawn.emit();
    EXPECT_EQ(starts(), 0);
}

TEST_F(PacchettiUITest, OldApplicationGoesNoFurther) {
    std::vector<std::string> opened;
    // Takes the place of the system's opening, so the test can see each address; true reports that
    // it worked.
    platform.open_address = [&](const std::string& address) {
        opened.push_back(address);
        return true;
    };
    platform.arguments.emplace_back("--prova-apk");
    Json offer = server.offer("app", "new application");
    offer.set("minimo", 7);
    offer.set("versione", 8);
    offer.set("pagina", "https://game.test/download");
    server.publish({{"apk", offer}});
    open();
    press("PCK_APK_UPDATE");
    press("PCK_APK_INSTALL");
    const std::string file = user_data.absolute("pacchetti/QuenmarWorld_8.apk");
    // The same file twice: once for the update and once more for the install button.
    EXPECT_EQ(opened, (std::vector{file, file}));
    EXPECT_TRUE(says("PCK_APK_READY"));

    // Without a checksum the application isn't offered for download here, and only the way to its
    // page is left.
    offer.remove("sha256");
    server.publish({{"apk", offer}});
    opened.clear();
    open();
    press("PCK_APK_SITE");
    EXPECT_EQ(opened, std::vector<std::string>{"https://game.test/download"});
    EXPECT_FALSE(says("PCK_APK_UPDATE"));
    pass(5);
    EXPECT_FALSE(completed);

    // A page that is a file address gets no button at all.
    offer.set("pagina", "file:///etc/passwd");
    server.publish({{"apk", offer}});
    open();
    until([&] { return says("PCK_APK_TITLE"); });
    EXPECT_FALSE(says("PCK_APK_SITE")) << "no button that does nothing";
}

// A server that sends all of it once more takes the download back to its beginning.
TEST_F(PacchettiUITest, SpeedIsNeverNegative) {
    the_tree.add_services<Locale>();
    // Gives the speed a text of its own, so that "/s" finds it among the others.
    service<Locale>()->translations["it"]["PCK_SPEED"] = "%s/s";
    std::atomic<i64> clock = 1'000'000;
    // Each reading moves the clock on by 0.1 s, so there is always some time between two of them.
    // It is atomic because the download may read it from another thread.
    platform.microseconds = [&] { return clock += 100'000; };
    const std::string pack = pack_of("A.TXT", std::string(2 << 20, 'a'));
    const PackageEntry entry = *package_entry(PackageEntry::data, server.offer("a", pack));
    // Half of the 2 MiB of content seems to be there from an earlier try, so progress begins at 1
    // MiB.
    user_data.write("pacchetti/" + entry.file_name(".part"), pack.substr(0, 1 << 20));
    server.whole_files_only = true;
    open();
    until([&] { return says("PCK_START"); });
    server.hold_at = 0;
    press("PCK_START");
    until([&] { return says("/s"); });
    server.hold_at = 1 << 18;
    // The server sends everything from the beginning and is held at 256 KiB, so progress falls
    // below the 1 MiB it began with. A plain difference would now give a negative speed.
    until([&] { return packages->stato().fatti < (1 << 20); });
    for (int i = 0; i < 20; ++i) {
        frame(0.01);
        for (const std::string& text : texts())
            if (text.find("/s") != text.npos) EXPECT_EQ(text.find('-'), text.npos) << text;
    }
    server.hold_at = -1;
    until([&] { return completed; });
}

}  // namespace
