// What Escape closes, and in which order.
#include "engine/ui/popups.h"
#include "src/UI/Kit/catena_esc.h"
#include "src/UI/Kit/draggable_window.h"
#include "tests/kit/game_test.h"

namespace {

using Names = std::vector<std::string>;

// Presses Escape in a small game made of flags and windows and checks the one thing that each
// press closes or leaves. The chain answers with a name for it, such as "finestra:GuildUI" or
// "menu", or with an empty text if nobody wanted the key. Open windows come before whatever else
// the player is doing, and the menu comes last. The chain sees at each frame which windows have
// opened and lists the latest first, so tests let a frame pass between two openings whose order
// matters.
struct Game : Node, EscapeGame {
    bool esc_in_gioco() const override { return playing; }
    // Reports the flag and clears it in one step, so the next press finds nothing here and goes on
    // down the chain.
    bool esc_lascia_bersaglio() override { return std::exchange(target, false); }
    bool esc_lascia_chat() override { return std::exchange(chatting, false); }
    bool esc_apre_menu() override { return has_menu; }
    bool esc_annulla_creazione() override { return std::exchange(creating, false); }
    bool esc_lascia_selezione() override { return selecting; }

    bool playing = true, target = false, chatting = false, has_menu = true, creating = false, selecting = false;
};

struct ShopUI : DraggableWindow {
    ShopUI() : DraggableWindow({.visible = false}) {}
};
struct GuildUI : ShopUI {};
struct TradeUI : ShopUI {
    // False means that it declines, and the chain asks the next window.
    bool esc_premuto() override { return false; }  // Escape never ends a trade
};
struct DialogUI : ShopUI {
    bool esc_bloccante() const override { return true; }
};
// The chain knows it only by the interface and asks it whether it is open, as there is no
// visibility to look at.
struct Market : Node, EscapeChainWindow {  // isn't a control at all
    bool esc_aperta() const override { return open; }
    bool esc_premuto() override { return std::exchange(open, false); }
    bool open = false;
};

class EscapeTest : public GameTest {
protected:
    std::string press_escape() {
        // Lets the chain notice what the test has opened or closed since the last press.
        frame();
        return chain.premi_esc();
    }
    bool key(KeyEvent event) { return the_tree.input.key(event); }

    Game& game = root.add<Game>();
    Layer& windows = game.add<Layer>(1);
    ShopUI& shop = windows.add<ShopUI>();
    CatenaEsc& chain = game.add<CatenaEsc>();
    GuildUI& guild = windows.add<GuildUI>();  // comes later than the chain
};

TEST_F(EscapeTest, ClosesTheWindowOpenedLast) {
    guild.show_window();
    frame();
    shop.visible = true;  // nobody told the chain
    frame();
    EXPECT_EQ(chain.finestre_aperte(), Names({"ShopUI", "GuildUI"}));
    // Showing it again makes it the latest, so it now closes before the shop, which had been ahead
    // of it.
    guild.show_window();  // once more, though it was open
    EXPECT_EQ(press_escape(), "finestra:GuildUI");
    EXPECT_EQ(press_escape(), "finestra:ShopUI");
    EXPECT_EQ(press_escape(), "menu");
    EXPECT_EQ(chain.finestre_aperte(), Names());
}

TEST_F(EscapeTest, OfThoseOpenedTogetherTheUpperOneCloses) {
    auto& above = game.add<Layer>(5).add<TradeUI>();
    // All three open within one frame, so time gives no order and the drawing order decides: the
    // higher layer first, then the later child.
    shop.visible = guild.visible = above.visible = true;
    frame();
    EXPECT_EQ(chain.finestre_aperte(), Names({"TradeUI", "GuildUI", "ShopUI"}));
    // No frame is needed here, because the order among them follows the tree at the moment of
    // asking.
    shop.move_to_end();
    EXPECT_EQ(chain.finestre_aperte(), Names({"TradeUI", "ShopUI", "GuildUI"}));
    EXPECT_EQ(press_escape(), "finestra:ShopUI");  // the trade doesn't want it
}

TEST_F(EscapeTest, WindowsMayBlockDeclineAndGo) {
    auto& dialog = windows.add<DialogUI>();
    auto& market = game.add<Market>();
    dialog.visible = true;
    frame();
    market.open = true;
    windows.add(esc_chiudi{}(label{.text = "Which one?"}));
    frame();
    EXPECT_EQ(chain.finestre_aperte(), Names({"EscChiudi", "Market", "DialogUI"}));
    // The blocking dialog was opened first and is last in the list, yet it gets the key before the
    // others.
    EXPECT_EQ(press_escape(), "bloccata:DialogUI");
    EXPECT_EQ(press_escape(), "finestra:EscChiudi");
    EXPECT_FALSE(windows.child<EscChiudi>());
    EXPECT_EQ(press_escape(), "finestra:Market");
    dialog.visible = true;
    // Freed while open and before the next frame: the chain must pass over it and reach the menu.
    dialog.free();
    EXPECT_EQ(press_escape(), "menu");
}

TEST_F(EscapeTest, WithoutWindowsItLeavesWhatThePlayerIsDoing) {
    game.target = game.chatting = true;
    start_drag(std::string("sword"), picture_box{});
    // Each press leaves just one thing, in this order, and the drag ends before the menu is
    // opened.
    for (const char* left : {"bersaglio", "chat", "trascinamento", "menu"}) EXPECT_EQ(press_escape(), left);
    EXPECT_FALSE(screen.dragged);
    game.has_menu = false;
    EXPECT_EQ(press_escape(), "");

    game.playing = false;
    game.creating = game.selecting = shop.visible = true;
    screen.focus = shop;
    frame();
    platform.mobile = true;
    // A height above 0 stands for an open keyboard, which is put away before the window behind it.
    platform.keyboard_height = 300;
    EXPECT_EQ(chain.premi_esc(), "tastiera");
    // Outside the game a window is reported as "fuori:", and only then come the creation and the
    // selection of a character.
    for (const char* left : {"fuori:ShopUI", "annulla_creazione", "esci_selezione"}) EXPECT_EQ(press_escape(), left);
    EXPECT_FALSE(screen.focus);
}

TEST_F(EscapeTest, HearsTheKeyOnceAndBeforeAllWindows) {
    shop.visible = guild.visible = true;
    frame();
    EXPECT_TRUE(key({.key = Key::escape}));
    // Repeats and the release are taken too but close nothing, or holding the key would close one
    // window after the other.
    EXPECT_TRUE(key({.key = Key::escape, .repeated = true}));
    EXPECT_TRUE(key({.key = Key::escape, .pressed = false}));
    EXPECT_TRUE(shop.visible && !guild.visible);
    EXPECT_FALSE(key({.key = Key::enter}));
    EXPECT_TRUE(key({.key = Key::back}));  // of a phone
    EXPECT_FALSE(shop.visible);

    shop.show_window();
    // A popup has the key before the window it belongs to, which stays open.
    auto& menu = shop.add<PopupMenu>();
    menu.open({10, 10});
    EXPECT_TRUE(key({.key = Key::escape}));
    EXPECT_TRUE(shop.visible && !menu.visible);
}

}  // namespace
