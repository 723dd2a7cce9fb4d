/*
 * Runs the asset self test on whole, damaged and absent content, and compares the failures it logs
 * and its exit code. failures() drives a run to its end and picks the FAIL lines from the log; the
 * tests differ in what they mount before calling it.
 */
#include "src/LiveTest/asset_self_test.h"

#include <chrono>
#include <thread>

#include "engine/data/image_files.h"
#include "engine/files/resources.h"
#include "engine/platform/platform.h"
#include "src/Services/locale.h"
#include "tests/kit/practice_content.h"

namespace {

class AssetSelfTestTest : public UserDataTest {
protected:
    // Runs it to its end, and gives what failed.
    std::vector<std::string> failures() {
        // The exit code ends the loop below, so one left over would stop the run before its first
        // frame.
        platform.exit_code = {};
        root.add<Locale>();
        root.add<AssetSelfTest>();
        constexpr int MOST_FRAMES = 2000;
        // The bound keeps a self test that doesn't end from hanging the whole suite: 2000 frames
        // of 0.05 seconds are 100 seconds of game time.
        for (int i = 0; i < MOST_FRAMES && !platform.exit_code; ++i) {
            frame(0.05);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // for the thread that loads the ground
        }
        std::vector<std::string> failed;
        const std::string fail = "[ASSET-SELFTEST] FAIL ";
        for (const std::string& line : log)
            if (line.starts_with(fail)) failed.push_back(line.substr(fail.size()));
        return failed;
    }
};

TEST_F(AssetSelfTestTest, PassesOnThePracticeContent) {
    const PracticeContent content;
    EXPECT_EQ(failures(), std::vector<std::string>());
    // The number is exact, so whoever adds or removes a check has to change it here.
    EXPECT_EQ(log.back(), "[ASSET-SELFTEST] ESITO ok=49 fail=0");
    EXPECT_EQ(platform.exit_code, 0);
}

TEST_F(AssetSelfTestTest, NamesWhatIsWrong) {
    const PracticeContent content;
    user_data.write("Assets/Textures/UI/cursor.png", as_text(encode_png(Image(32, 32))));
    user_data.write("Assets/Models/Buildings/c1-034-stonedoor.glb", "damaged");
    user_data.write("Assets/Models/Monsters/mob_vnum_to_glb.json", "[]");
    // Mounted on top of the practice content, the damaged files take the place of the good ones.
    // The folder has to be unmounted at the end, or later tests would find them too.
    resources.mount(user_data.folder);
    // One broken model fails twice: its own loading, and then the cache of buildings, which stays
    // empty.
    const std::vector<std::string> expected = {
        "edificio: load_scene c1-034-stonedoor.glb",
        "edifici: 0 modelli GLB in cache",
        "ui: cursor.png come Image (32, 32)",
        "dati: mob_vnum_to_glb.json",
    };
    EXPECT_EQ(failures(), expected);
    EXPECT_EQ(platform.exit_code, 1);
    resources.unmount(user_data.folder);
}

TEST_F(AssetSelfTestTest, EndsWithoutAnyContent) {
    EXPECT_GT(failures().size(), 20u);
    EXPECT_EQ(platform.exit_code, 1);
}

}  // namespace
