// Presets, the resolution that follows the frame rate, and profiles.
#include "src/World/render_config.h"

#include "engine/files/settings.h"
#include "engine/platform/window.h"
#include "engine/scene/view3d.h"
#include "tests/kit/user_data_test.h"

namespace {

using enum QualityPreset;

// Starts RenderConfig with a given or an earlier graphics.cfg and checks which settings it picks,
// keeps and writes back. Its effects land in globals such as main_view and in the platform, so
// forget() wipes the former between starts, and whatever returns must come from the file. The
// resolution test feeds in made-up frame rates and lets time pass to see the scale move. Profiles
// use the same settings through a separate JSON file.
class RenderConfigTest : public UserDataTest {
protected:
    RenderConfigTest() { forget(); }
    ~RenderConfigTest() override { forget(); }
    static void forget() {
        main_view = {};
        window_wishes = {};
        screen_rate = 0;
    }
    // Without an argument the file of the previous start stays, which is how a later run is
    // imitated. It has to be written before RenderConfig is made.
    RenderConfig& start(const std::string& file = "") {
        if (!file.empty()) user_data.write("graphics.cfg", file);
        forget();
        return root.add<RenderConfig>();
    }
    static Json kept(std::string_view section, std::string_view key) {
        // Reads the file anew, so it shows what was really saved and not what the object holds.
        return Settings("graphics.cfg").value(section, key);
    }
    // Rounded, since 0.95 as a float times 100 may fall just short of 95.
    static int percent() { return int(std::lround(main_view.resolution * 100)); }
};

TEST_F(RenderConfigTest, TheFirstPresetSuitsTheAdapter) {
    constexpr std::pair<const char*, QualityPreset> ADAPTERS[] = {
        {"NVIDIA GeForce RTX 4060", ULTRA},
        {"NVIDIA GeForce RTX 3050", HIGH},
        {"NVIDIA GeForce GTX 1660 Ti", HIGH},
        {"AMD Radeon RX 6800", MEDIUM},
        {"NVIDIA GeForce GTX 1060", LOW},
        {"NVIDIA GeForce GTX 1050 Ti", MEDIUM},
        {"NVIDIA GeForce GTX 980 Ti", LOW},
        {"Intel(R) UHD Graphics 630", LOW},
        {"Intel(R) Arc(TM) A770 Graphics", MEDIUM},
        {"llvmpipe (LLVM 15.0.6, 256 bits)", LOW},
        {"Mali-G78", MEDIUM},
    };
    for (const auto& [adapter, preset] : ADAPTERS) EXPECT_EQ(RenderConfig::preset_for(adapter), preset) << adapter;
    platform.graphics_adapter = ADAPTERS[0].first;
    // This start also saves its choice, which is why the next one ignores the other adapter.
    EXPECT_EQ(start().get_current_preset(), ULTRA);
    platform.graphics_adapter = "Mali-G78";  // a later run keeps what it had
    EXPECT_EQ(start().get_current_preset(), ULTRA);
}

TEST_F(RenderConfigTest, WhatThePlayerHasSetComesBack) {
    RenderConfig& first = start();
    first.apply_preset(HIGH);
    first.set_vsync_mode(0);
    // 4 is no valid mode and must leave the 0 from before.
    first.set_vsync_mode(4);
    first.set_gamma(1.4f);
    // Too large: it is limited to 2, as the next run shows.
    first.set_ui_scale(3);
    first.set_fps_cap(90);
    first.set_motion_sickness_mode(true);
    first.apply_until_the_end(LOW);  // for lack of speed, not by his choice
    EXPECT_EQ(first.get_current_preset(), LOW);
    first.free();

    const RenderConfig& next = start();
    EXPECT_EQ(next.get_current_preset(), HIGH);
    EXPECT_EQ(next.get_vsync_mode(), 0);
    EXPECT_EQ(next.get_gamma(), 1.4f);
    EXPECT_EQ(next.get_ui_scale(), 2);
    EXPECT_EQ(platform.most_frames_per_second, 90);
    EXPECT_TRUE(RenderConfig::is_motion_sickness_mode());
}

TEST_F(RenderConfigTest, ABadFileIsAsGoodAsNone) {
    EXPECT_EQ(start("[graphics]\npreset=7\nfps_cap=-5\n").get_current_preset(), MEDIUM);
    // The corrected preset is written back, so the bad 7 is gone from the file.
    EXPECT_EQ(kept("graphics", "preset"), Json(1));
    EXPECT_EQ(platform.most_frames_per_second, 0);
    platform.graphics_adapter = "llvmpipe";
    // The length is given because the zero bytes would otherwise end the string after its 10
    // visible characters.
    EXPECT_EQ(start(std::string("[graphics]\0\0\0", 13)).get_current_preset(), LOW);
    EXPECT_EQ(kept("graphics", "preset"), Json(0));
}

TEST_F(RenderConfigTest, TheResolutionFollowsTheFrameRate) {
    RenderConfig& render = start("[graphics]\npreset=1\n");
    bool playing = true;
    render.world_is_shown = [&playing] { return playing; };
    render.set_dynamic_resolution(true);
    // Two seconds allow for one decision, so each call moves the scale by one step of 5 percent at
    // most.
    const auto after_two_seconds_at = [&](double rate) {
        platform.frames_per_second = rate;
        pass(2);
        return percent();
    };
    EXPECT_EQ(after_two_seconds_at(50), 100);
    EXPECT_EQ(after_two_seconds_at(49), 95);
    EXPECT_TRUE(logged("[DynRes] FPS 49 < target, scale=0.95"));
    // Between 50 and 70 nothing changes. The gap keeps the scale from swinging up and down around
    // a single limit.
    EXPECT_EQ(after_two_seconds_at(70), 95);
    EXPECT_EQ(after_two_seconds_at(71), 100);
    for (int i = 0; i < 8; ++i) after_two_seconds_at(20);
    // Eight steps down from 100 would make 60, but this preset stops at 65.
    EXPECT_EQ(percent(), 65);
    playing = false;  // a loading screen tells nothing about the world
    EXPECT_EQ(after_two_seconds_at(200), 65);
    playing = true;

    screen_rate = 60;  // it never gets faster, but that is enough
    EXPECT_EQ(after_two_seconds_at(60), 65);
    // A screen of 60 can't show the 71 needed above, so holding its full rate for long enough has
    // to count as fast.
    pass(30);
    EXPECT_GT(percent(), 65);
    render.apply_preset(LOW);
    // A new preset brings its own scale and drops the one reached so far.
    EXPECT_EQ(percent(), 75);
    render.set_fps_cap(30);  // which he wants, so it isn't slow
    // 30 is below the limit of 50, yet it is all that the cap allows, so the scale must not fall.
    EXPECT_GE(after_two_seconds_at(30), 75);

    render.set_fps_cap(0);
    main_view.plain = true;  // hardly ever fast, and still each preset looks better than the one before
    render.apply_preset(HIGH);
    for (int i = 0; i < 8; ++i) after_two_seconds_at(20);
    EXPECT_EQ(percent(), 68);
}

TEST_F(RenderConfigTest, AProfileTakesTheSettingsElsewhere) {
    RenderConfig& render = start();
    render.apply_preset(ULTRA);
    render.set_gamma(1.5f);
    render.set_fps_cap(75);
    EXPECT_TRUE(render.export_profile());
    render.apply_preset(LOW);
    render.set_gamma(1);
    render.set_fps_cap(0);
    EXPECT_TRUE(render.import_profile());
    EXPECT_EQ(render.get_current_preset(), ULTRA);
    EXPECT_EQ(render.get_gamma(), 1.5f);
    // Importing also saves, so the values last beyond this run.
    EXPECT_EQ(kept("graphics", "fps_cap"), Json(75));

    user_data.write("odd.json", R"({"preset": 9, "gamma": 0.8, "fps_cap": "?"})");
    // Each entry is judged by itself: the preset and the cap are skipped, the gamma is taken, and
    // the import still succeeds.
    EXPECT_TRUE(render.import_profile("odd.json"));
    EXPECT_EQ(render.get_current_preset(), ULTRA);
    EXPECT_EQ(render.get_gamma(), 0.8f);
    user_data.write("broken.json", "[1, 2");
    // Both must fail, and the gamma stays as it was.
    EXPECT_FALSE(render.import_profile("broken.json") || render.import_profile("none.json"));
    EXPECT_EQ(render.get_gamma(), 0.8f);
}

TEST_F(RenderConfigTest, SomeAdaptersDrawOnlyWithoutSamples) {
    platform.graphics_adapter = "Adreno (TM) 610";
    RenderConfig& render = start("[graphics]\npreset=0\n");
    render.set_dynamic_resolution(true);
    EXPECT_FALSE(render.has_dynamic_resolution());
    render.apply_preset(ULTRA);
    // Even the highest preset ends without samples and at full scale here. Compared as text, so
    // the order of the keys counts too.
    EXPECT_EQ(
        RenderConfig::stato_render(&main_view).to_text(),
        R"({"ripiego_adreno":true,"msaa_3d":0,"scala_3d":1.0})"
    );
}

}  // namespace
