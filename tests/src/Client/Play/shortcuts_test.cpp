/*
 * Checks when keys and ids may open a window. Key presses go through the tree's input, as a
 * player's would, and the tests then look at what is visible. Two windows made up for the purpose
 * share one key and differ by the key held with it, which shows how a window is chosen and when it
 * is first made. The last test goes through all known ids and keys and looks for doubles.
 */
#include "src/Client/Play/shortcuts.h"

#include "src/Client/game_client.h"
#include "src/Client/window_ids.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/hud_chat.h"
#include "tests/kit/test_window.h"
#include "tests/kit/world_test.h"

namespace {

TEST_F(WorldTest, TheBagsKeyIsForWhoeverPlays) {
    open_test_window();  // the display has pictures
    auto& gc = root.add<GameClient>();
    gc.game_hud = gc.ui_container.add<GameHUD>(gc);
    gc.inventory_ui = gc.ui_container.add<InventoryUI>(gc.items);
    // Pressing and letting go makes every call a new press. The answer is whether the bag is open
    // afterwards, so two calls in a row open and close it.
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
    // While he writes, the key belongs to the text.
    gc.game_hud->chat->begin_to_write();
    EXPECT_FALSE(press_i());
    gc.game_hud->chat->stop_writing();
    gc.mobile_toggle_window("menu");
    EXPECT_FALSE(press_i());  // it would lie above the menu
}

// ---- Windows by their ids ----

struct ToolsUI : DraggableWindow {
    ToolsUI() : DraggableWindow({.visible = false}) {}
    void wire(GameClient& gc) { wired_to = &gc; }
    // The window must be wired before it enters the tree, since by then it may need the client.
    void entered() override { EXPECT_TRUE(wired_to); }
    GameClient* wired_to = nullptr;
};
Ref<ToolsUI> tools;
// Empty until the first use, the reference is filled by window(), which makes the window. Alt has
// to be held for this one; F12 alone belongs to the other.
const WindowId TOOLS = {"tools", Key::f12, [](GameClient& gc) { window(gc, tools).toggle_window(); }, Key::alt};
int others_opened = 0;
const WindowId OTHER = {"other", Key::f12, [](GameClient&) { ++others_opened; }};

TEST_F(WorldTest, AWindowIsMadeByItsFirstUseAndOpenedByItsKey) {
    auto& gc = root.add<GameClient>();
    gc.is_in_game = true;
    screen.focus = nullptr;
    const auto press = [&] { the_tree.input.key({.key = Key::f12}); };
    press();
    EXPECT_FALSE(tools);
    EXPECT_EQ(others_opened, 1);
    // Alt is not let go, so it counts for the later presses too.
    the_tree.input.key({.key = Key::alt});
    press();
    ASSERT_TRUE(is_shown(tools));
    // Kept to show that opening by id brings back the same window and doesn't make a second one.
    const ToolsUI* first = tools;
    press();
    EXPECT_FALSE(is_shown(tools));
    gc.mobile_toggle_window("tools");
    EXPECT_TRUE(is_shown(first));
    EXPECT_EQ(others_opened, 1);
    // Asked for twice, but the log may complain once.
    for (int i = 0; i < 2; ++i) gc.mobile_toggle_window("nothing");
    EXPECT_EQ(std::ranges::count(log, "[UI] There is no window \"nothing\" yet"), 1);
}

TEST(WindowIds, AreKnownOnce) {
    std::set<std::string> ids;
    std::set<std::pair<Key, Key>> keys;
    for (const Key taken : {Key::w, Key::a, Key::s, Key::d, Key::z}) keys.insert({taken, Key::none});  // by his hands
    for (const WindowId* window : WindowId::all()) {
        EXPECT_TRUE(ids.insert(window->id).second) << window->id;
        // A window without a key is passed over. Pairs are compared, so F12 alone and F12 with Alt
        // don't collide.
        EXPECT_TRUE(window->key == Key::none || keys.insert({window->key, window->with}).second) << window->id;
    }
    EXPECT_TRUE(ids.contains("inventory") && ids.contains("menu"));
}

}  // namespace
