// What the player asks for in the window of the automatic hunt.
#include "src/Client/Play/auto_caccia.h"
#include "src/Client/server_commands.h"
#include "src/UI/Events/auto_hunt_ui.h"
#include "tests/kit/told_client_test.h"

namespace {

class AutoHuntTest : public ToldClientTest {
protected:
    void press(const std::string& text) { find_button(*gc.auto_hunt_ui, text)->press(); }
};

TEST_F(AutoHuntTest, ShowsWhetherHeHunts) {
    // News from the server must not open the window by itself.
    _esegui_comando_server(gc, "AutoHuntStatus 1");
    EXPECT_FALSE(gc.auto_hunt_ui);

    gc.mobile_toggle_window("autohunt");
    AutoHuntUI& shown = *gc.auto_hunt_ui;
    std::vector<bool> told;
    shown.autohunt_toggled.connect(&shown, [&](bool active) { told.push_back(active); });
    // Ticks the second skill, which the rotation below shows as {false, true}.
    press("2");
    press("Inizia la caccia");
    look("auto_hunt");
    press("Smetti di cacciare");
    EXPECT_EQ(told, std::vector<bool>({true, false}));
    EXPECT_EQ(shown.get_skill_rotation(), AutoHuntUI::Skills({false, true}));

    // The server's own start and end change what is shown but send no signal. Otherwise the client
    // would ask again for what it was just told; the count stays at 2.
    _esegui_comando_server(gc, "auto_hunt start 0?0?0 empty 60 1 0");
    EXPECT_TRUE(shown.get_active());
    shown.free();  // as on the way to another map, where the hunt goes on
    // A new window has to learn from the client that the hunt goes on, as the old one took its
    // state with it.
    gc.mobile_toggle_window("autohunt");
    EXPECT_TRUE(gc.auto_hunt_ui->get_active());
    _esegui_comando_server(gc, "auto_hunt end");
    EXPECT_FALSE(gc.auto_hunt_ui->get_active());
    EXPECT_EQ(told.size(), 2u);
}

TEST_F(AutoHuntTest, KeepsSettingsWithinTheirBounds) {
    gc.mobile_toggle_window("autohunt");
    AutoHuntUI& shown = *gc.auto_hunt_ui;
    int changes = 0;
    shown.autohunt_settings_changed.connect(&shown, [&] { ++changes; });
    // 20 metres are cut to 15, a threshold of 5 is raised to 10, and of six skills the first four
    // are kept.
    shown.set_settings(20, false, 5, {true, false, true, true, true, true});
    EXPECT_EQ(shown.get_range_meters(), 15);
    EXPECT_EQ(shown.get_potion_threshold(), 10);
    EXPECT_EQ(shown.get_skill_rotation(), AutoHuntUI::Skills({true, false, true, true}));
    // Only changes made by the player are signalled, not settings that code puts in.
    EXPECT_EQ(changes, 0);
}

}  // namespace
