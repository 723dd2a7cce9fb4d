// Whatever happens, what the player has set is still there.
#include "tests/kit/user_data_test.h"

#include <signal.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/files/file_lock.h"
#include "engine/files/settings.h"

namespace {

using Names = std::vector<std::string>;
using SettingsTest = UserDataTest;

// Each step outranks the one before: HOME gives .local/share, XDG_DATA_HOME replaces that, and the
// argument wins although XDG_DATA_HOME is still set.
TEST_F(UserDataTest, IsWhereTheDesktopOrThePlayerWantsIt) {
    const std::string home = user_data.folder;
    platform.environment = [&](const std::string& name) { return name == "HOME" ? home : ""; };
    user_data.open("game");
    EXPECT_EQ(user_data.folder, home + "/.local/share/game");
    platform.environment = [&](const std::string& name) { return name == "XDG_DATA_HOME" ? home + "/data" : ""; };
    user_data.open("game");
    EXPECT_EQ(user_data.folder, home + "/data/game");
    // The argument names the folder itself, so "game" isn't appended to it.
    platform.arguments = {"--user-data=" + home};
    user_data.open("game");
    EXPECT_EQ(user_data.folder, home);
    EXPECT_EQ(user_data.folders_in("data"), Names{"game"});
}

TEST_F(UserDataTest, PathsStayInside) {
    EXPECT_TRUE(user_data.write("crash/queue/../a.json", "{}"));
    EXPECT_EQ(user_data.files_in("crash"), Names{"a.json"});
    // The second path steps back out of crash first and only then leaves the folder, so looking at
    // its beginning isn't enough.
    for (const char* path : {"../a", "crash/../../a", "/tmp/a", ".."}) {
        EXPECT_FALSE(user_data.write(path, "x")) << path;
        EXPECT_FALSE(user_data.exists(path)) << path;
        EXPECT_TRUE(user_data.files_in(path).empty()) << path;
    }
}

TEST_F(UserDataTest, DamagedJsonIsKeptButNotInTheWay) {
    user_data.write("run.json", "{\"level\": 3");
    EXPECT_TRUE(user_data.read_json("run.json").is_null());
    EXPECT_FALSE(user_data.exists("run.json"));
    const Names kept = user_data.files_in("");
    // The damaged file has moved to another name, which is why the text is looked up under
    // whatever name is left.
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_EQ(user_data.read_text(kept[0]), "{\"level\": 3");
    EXPECT_TRUE(logged("run.json is damaged (line 1: "));
}

TEST_F(UserDataTest, ThreadsSeeOnlyWholeFiles) {
    std::atomic<int> broken = 0;
    const auto write_often = [&](char letter) {
        for (int i = 1; i < 300; ++i) {
            // Each text is one letter repeated, then a line end, and its length changes with i. A
            // cut file lacks the line end, and a mixed one changes its letter too early.
            user_data.write_unsynced("shared", std::string(i * 100, letter) + "\n");
            const std::string seen = user_data.read_text("shared");
            // In "aaa\n" the first character unlike seen[0] is at 3, the last place, while "aab\n"
            // gives 2. For an empty text both sides of the comparison are npos, so it is ends_with
            // that counts it as broken.
            if (seen.find_first_not_of(seen[0]) != seen.size() - 1 || !seen.ends_with("\n")) ++broken;
        }
    };
    std::thread other(write_often, 'a');
    write_often('b');
    other.join();
    EXPECT_EQ(broken, 0);
    // No helper file of the 598 writes may be left behind.
    EXPECT_EQ(user_data.files_in(""), Names{"shared"});
}

TEST_F(SettingsTest, KeepsWhatItDoesntKnow) {
    const std::string before =
        "; by hand\n"
        "[other]\n"
        "form=Something(1, 2)\n"
        "\n"
        "[audio]\n"
        "music_volume = 80.0\r\n"
        "names=[\"a\",\n"
        "  \"b\"]\n"
        "\n"
        "[last]\n"
        "on=true\n";
    user_data.write("settings.cfg", before);
    Settings settings("settings.cfg");
    EXPECT_EQ(settings.get("audio", "music_volume", 100.0), 80.0);
    EXPECT_EQ(settings.get("last", "on", false), true);
    // A value in a form that isn't understood gives the default, yet it has to survive the save.
    EXPECT_EQ(settings.get("other", "form", Vec2(3, 4)), Vec2(3, 4));
    // The key "on" exists in [last] only, so sections must not be mixed up.
    EXPECT_EQ(settings.get("audio", "on", false), false);
    // Nothing was set, so the file must stay the same to the byte, with its comment, odd spaces
    // and the one \r\n.
    settings.save();
    EXPECT_EQ(user_data.read_text("settings.cfg"), before);

    settings.set("audio", "sound_volume", 5);
    // Quotes, an equals sign and a line that looks like a section would break the file if they
    // were written as they are.
    settings.set("login", "account", Names{"a=\"b\"", "c\n[d]"});
    settings.set("layout", "chat", Vec2(12.5, -3));
    settings.remove_section("last");
    settings.save();
    const Settings again("settings.cfg");
    EXPECT_EQ(again.value("audio", "sound_volume"), Json(5));
    EXPECT_EQ(again.get("login", "account", Names()), (Names{"a=\"b\"", "c\n[d]"}));
    EXPECT_EQ(again.get("layout", "chat", Vec2()), Vec2(12.5, -3));
    EXPECT_TRUE(again.value("last", "on").is_null());
    // The cut falls before the blank line above [last], so sound_volume has to come right after
    // the last value of [audio] and not after the blank line.
    const std::string untouched = before.substr(0, before.find("\n[last]"));
    EXPECT_TRUE(user_data.read_text("settings.cfg").starts_with(untouched + "sound_volume=5\n"));
}

TEST_F(SettingsTest, DamagedFileIsSetAside) {
    // The length is given because a plain literal would end at its first zero byte: 8 + 9
    // characters and 4 zeros are 21.
    user_data.write("settings.cfg", std::string("[audio]\nmusic_vol\0\0\0\0", 21));
    Settings settings("settings.cfg");
    settings.set("audio", "music_volume", 1);
    settings.save();
    EXPECT_EQ(user_data.files_in("").size(), 3u);  // the new one, the old one, and the lock
    EXPECT_TRUE(logged("settings.cfg is damaged"));
}

TEST_F(SettingsTest, TwoClientsKeepWhatTheOtherHasSaved) {
    user_data.write("settings.cfg", "[audio]\nmusic=1\nsound=1\n[layout]\nchat=1\n");
    // Both read the file before either saves, so each holds values that are out of date once the
    // other has saved.
    Settings one("settings.cfg"), other("settings.cfg");
    one.set("audio", "music", 2);
    one.set("camera", "far", true);
    one.remove_section("layout");
    one.save();
    other.set("audio", "sound", 3);
    // This client still remembers music=1 and [layout], but it changed only sound, so it may
    // neither undo the 2 nor bring the section back.
    other.save();
    EXPECT_EQ(user_data.read_text("settings.cfg"), "[audio]\nmusic=2\nsound=3\n[camera]\nfar=true\n");

    user_data.write("settings.cfg", std::string("\0\0", 2));  // what one of them still knows mends it
    one.set("audio", "music", 4);
    one.save();
    EXPECT_EQ(Settings("settings.cfg").value("camera", "far"), Json(true));
}

#ifdef __SANITIZE_ADDRESS__
constexpr int KILLS = 30;  // such a process is slow to fork
#else
constexpr int KILLS = 1000;
#endif

TEST_F(SettingsTest, TwoClientsMaySaveAtTheSameMoment) {
    std::thread other;
    {
        // The test takes the lock that save() waits for and so plays a second client in the middle
        // of saving. The thread is declared outside the block because joining it while the lock is
        // held would wait for ever.
        const FileLock saving("settings.lock");
        saving.wait_alone();
        other = std::thread([] {
            Settings settings("settings.cfg");
            settings.set("camera", "far", true);
            settings.save();
        });
        // Time for the thread to load its settings and reach the lock. What is written next is
        // news to it, so its save has to read the file again once it has the lock, or music=3 is
        // lost.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        user_data.write("settings.cfg", "[audio]\nmusic=3\n");
    }
    other.join();
    const Settings saved("settings.cfg");
    EXPECT_EQ(saved.get("audio", "music", 0), 3);
    EXPECT_TRUE(saved.get("camera", "far", false));
}

TEST_F(SettingsTest, SurviveAnyNumberOfKills) {
    // The child saves numbers that grow, and tells here which of them is safe.
    void* const shared = mmap(nullptr, sizeof(int), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    // The mapping is shared across fork and starts at zero. It is volatile because the other
    // process changes it while the loop below waits for that.
    volatile int& saved = *static_cast<int*>(shared);
    // The long text keeps the first and the last number far apart, so a file that is cut or mixed
    // shows up as two different numbers.
    const std::string long_text(5000, 'x');
    const auto save_for_ever = [&] {
        Settings settings("settings.cfg");
        for (int number = saved + 1;; ++number) {
            settings.set("first", "number", number);
            settings.set("middle", "text", long_text);
            settings.set("last", "number", number);
            // _exit leaves without running the test program's own cleanup in the child. The parent
            // notices, since its waitpid no longer returns 0.
            if (!settings.save()) _exit(1);
            // Told only after the save, so the file can be ahead of this number but not behind it:
            // killed between the two lines, the file holds 8 while this says 7.
            saved = number;
        }
    };
    for (int round = 0; round < KILLS; ++round) {
        // The child must save at least once per round. WNOHANG gives 0 as long as it lives, so a
        // child that ends by itself fails the test instead of hanging it.
        const int before = saved;
        const pid_t child = fork();
        if (child == 0) save_for_ever();
        while (saved == before) ASSERT_EQ(waitpid(child, nullptr, WNOHANG), 0);
        // A random pause in microseconds lets the kill land at a different step of the save each
        // time.
        usleep(platform.random_whole(0, 500));
        kill(child, SIGKILL);
        // Once the child is reaped, neither the file nor the number can change any more.
        waitpid(child, nullptr, 0);

        const Settings settings("settings.cfg");
        const int number = settings.get("first", "number", 0);
        ASSERT_GE(number, saved);
        ASSERT_EQ(settings.get("last", "number", 0), number);
        ASSERT_EQ(settings.get("middle", "text", ""), long_text);
    }
    // Besides the settings and the lock one leftover is allowed, so killed saves must not pile up
    // files.
    EXPECT_LE(user_data.files_in("").size(), 3u);  // with the lock
    munmap(shared, sizeof(int));
}

}  // namespace
