// What looks after a slow game, and what developers can ask of it.
#include "engine/files/settings.h"
#include "engine/render/quality.h"
#include "engine/scene/view3d.h"
#include "src/UI/Developer/debug_profiler_hud.h"
#include "src/UI/Developer/graphics_settings_ui.h"
#include "src/UI/Developer/performance_watch.h"
#include "src/World/render_config.h"
#include "tests/kit/find_button.h"
#include "tests/kit/picture_test.h"

namespace {

class DeveloperToolsTest : public PictureTest {
protected:
    // The keys answer only while this argument is there; the last part of KeysShowAndKeepFigures
    // takes it away.
    DeveloperToolsTest() { platform.arguments = {"--dev-keys"}; }
    // Both outlive a test, so what one test switched would otherwise show up in the next.
    ~DeveloperToolsTest() override { main_view = {}, quality = {}; }
    void press(Key key) { the_tree.input.key({.key = key}); }

    RenderConfig& render = root.add<RenderConfig>();
};

TEST_F(DeveloperToolsTest, ASlowWorldGetsALowerPreset) {
    bool playing = false;
    // The flag is taken by reference, so setting it later is enough to bring the world into view.
    render.world_is_shown = [&playing] { return playing; };
    render.apply_preset(QualityPreset::ULTRA);
    root.add<PerformanceWatch>(render);
    platform.frames_per_second = 19;
    pass(10);  // while it loads
    EXPECT_EQ(render.get_current_preset(), QualityPreset::ULTRA);
    playing = true;
    platform.window_in_front = false;  // the desktop draws it once a second
    pass(10);
    platform.window_in_front = true;
    // With a limit of 15 set, 15 frames a second is all there can be, and that doesn't count as
    // slow.
    platform.most_frames_per_second = 15;  // as the player wishes
    platform.frames_per_second = 15;
    pass(10);
    EXPECT_EQ(render.get_current_preset(), QualityPreset::ULTRA);
    platform.most_frames_per_second = 0;
    pass(2);
    // One good second ends the run: two slow seconds before it and two after it don't add up to
    // four. Only the third slow second after the break brings HIGH.
    platform.frames_per_second = 25;
    pass(1);
    platform.frames_per_second = 19;
    pass(2);
    EXPECT_EQ(render.get_current_preset(), QualityPreset::ULTRA);
    pass(1);
    EXPECT_EQ(render.get_current_preset(), QualityPreset::HIGH);
    pass(20);
    EXPECT_EQ(render.get_current_preset(), QualityPreset::LOW);
    // The watch lowers what is drawn but not what is stored: 3 is ULTRA, as the panel's list
    // numbers it.
    EXPECT_EQ(Settings("graphics.cfg").get("graphics", "preset", 0), 3);  // what he has chosen
}

TEST_F(DeveloperToolsTest, KeysShowAndKeepFigures) {
    DebugProfilerHUD& tools = root.add<DebugProfilerHUD>();
    press(Key::f1);
    press(Key::f3);
    pass(1);
    keep_picture("developer_tools", draw());
    press(Key::f12);
    EXPECT_EQ(main_view.shown, Shown::layers);
    press(Key::f11);
    press(Key::f12);
    EXPECT_EQ(main_view.shown, Shown::brightness);  // it goes on where it was
    press(Key::f10);
    // F10 has already begun a capture, so this second start is refused with a line in the log, and
    // only one file is found below.
    tools._start_profile_capture();
    EXPECT_TRUE(logged("F10: profile gia' in corso"));
    pass(5.5);
    const std::vector<std::string> files = user_data.files_in("profiles");
    ASSERT_EQ(files.size(), 1u);
    const Json samples = user_data.read_json("profiles/" + files[0])["samples"];
    EXPECT_GE(samples[samples.size() - 1].get("t", 0.0), 5);

    // The argument is looked up at each press, so the HUD that is already there falls silent too.
    platform.arguments.clear();  // players have other uses for these keys
    press(Key::f12);
    EXPECT_EQ(main_view.shown, Shown::brightness);
}

TEST_F(DeveloperToolsTest, ThePanelChangesThePicture) {
    GraphicsSettingsUI& panel = root.add<GraphicsSettingsUI>(render);
    press(Key::f8);
    DropDown& presets = *panel.descendant<DropDown>();
    presets.choose(3);
    EXPECT_EQ(render.get_current_preset(), QualityPreset::ULTRA);
    find_button(panel, "SSAO (Ambient Occlusion)")->press();
    EXPECT_FALSE(quality.corner_shadows);
    // The import comes first on purpose: nothing has been exported yet, so it finds no file and
    // must say so.
    find_button(panel, "Import JSON")->press();
    find_button(panel, "Export JSON")->press();
    frame();
    keep_picture("graphics_panel", draw());
    const auto says = [&](std::string_view text) {
        return std::ranges::any_of(panel.descendants<Label>(), [&](Label* label) { return *label->text == text; });
    };
    EXPECT_TRUE(says("Import fallito (file mancante?)") && says("Profile esportato"));
    // Messages go away by themselves, here within three seconds.
    pass(3);
    EXPECT_FALSE(says("Profile esportato"));
}

}  // namespace
