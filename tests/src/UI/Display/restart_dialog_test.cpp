/*
 * Checks when the buttons of the restart dialog can be pressed. Each has its own wait in seconds;
 * pressing one locks both for a while, and the dialog closes once the session says the player
 * lives.
 */
#include "src/Network/network_manager.h"
#include "src/UI/Display/restart_dialog_ui.h"
#include "tests/kit/user_data_test.h"

namespace {

// Servers refuse without a word.
TEST_F(UserDataTest, WhoIsRefusedCanAskToRiseAgain) {
    NetworkManager& session = root.add<NetworkManager>();
    session.player_dead = true;
    RestartDialogUI& dialog = root.add<Layer>(1).add<RestartDialogUI>(session);
    // The first button is free at once, the second after 3 seconds.
    dialog.apri({0, 3, 180});
    const std::vector<Button*> buttons = dialog.descendants<Button>();
    const auto offered = [&] { return std::pair(!buttons[0]->disabled, !buttons[1]->disabled); };
    EXPECT_EQ(offered(), std::pair(true, false));
    buttons[0]->press();
    EXPECT_EQ(offered(), std::pair(false, false));
    pass(3.25);
    EXPECT_EQ(offered(), std::pair(false, true)) << "its own time has come";
    // A refusal is never announced, so the pressed button comes back by itself, here within 5.25
    // seconds.
    pass(2);
    EXPECT_EQ(offered(), std::pair(true, true));

    int risen = 0;
    dialog.risen.connect(&root, [&] { ++risen; });
    session.player_dead = false;
    pass(1);
    EXPECT_FALSE(dialog.visible);
    EXPECT_EQ(risen, 1);
}

}  // namespace
