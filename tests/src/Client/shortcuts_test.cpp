/*
 * Checks that the i key opens and closes the bag in the game, and leaves it alone before the game
 * and while a chat line is being written.
 */
#include "src/Client/shortcuts.h"

#include "src/Client/game_client.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "tests/kit/test_window.h"
#include "tests/kit/world_test.h"

namespace {

TEST_F(WorldTest, TheBagsKeyIsALetterToWhoeverWrites) {
    open_test_window();  // the display has pictures
    auto& gc = root.add<GameClient>();
    gc.game_hud = gc.ui_container.add<GameHUD>(gc);
    gc.inventory_ui = gc.ui_container.add<InventoryUI>(gc.items);
    // Presses and releases the key, then tells whether the bag is open.
    const auto press_i = [&] {
        the_tree.input.key({.key = Key::i});
        the_tree.input.key({.key = Key::i, .pressed = false});
        return gc.inventory_ui->visible;
    };
    EXPECT_FALSE(press_i());  // he isn't in the game yet
    gc.is_in_game = true;
    screen.focus = nullptr;  // the login screen's field had it
    EXPECT_TRUE(press_i());
    EXPECT_FALSE(press_i());
    // The bag was closed by the press before, so staying closed means that the key didn't reach
    // it.
    gc.game_hud->chat->begin_to_write();
    EXPECT_FALSE(press_i());
}

}  // namespace
