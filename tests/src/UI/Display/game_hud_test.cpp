/*
 * Checks the display over the world: bars, minimap, quickslots, target and chat. The fixture puts
 * a GameHUD beside a GameClient without a server; tests change points, press keys or call the HUD,
 * then read labels, positions and signals. Presses and keys report whether the interface took
 * them, and what it leaves belongs to the world. Positions are right only after a frame, so the
 * fixture passes one first and tests pass another after changing the layout.
 */
#include "src/UI/Display/game_hud.h"

#include <cmath>

#include "src/Client/chat_manager.h"
#include "src/Client/game_client.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/hud_chat.h"
#include "src/UI/Display/quickslot_bar.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/window_test.h"

namespace {

class GameHudTest : public PictureTest {
protected:
    GameHudTest() { frame(); }

    bool key(Key key) { return the_tree.input.key({.key = key}); }
    std::string text_of(const std::string& label) const { return hud.descendant<Label>(label)->text; }

    GameClient gc;
    GameHUD& hud = layer.add<GameHUD>(gc);
};

// Other code looks these parts up by name or path, so a renamed or moved one would be missed only
// while the game runs. The empty names are parts that nobody asks for.
TEST_F(GameHudTest, OthersFindItsNodes) {
    Texts names;
    for (const Control* part : hud.children<Control>()) names.push_back(part->name);
    EXPECT_EQ(
        names,
        Texts({"TopBar", "", "", "BottomBar", "ChatPanel", "TargetPanel", "MinimapPanel", "BuffContainer"})
    );

    for (const std::string path : {"ChatPanel/ChatScroll", "TargetPanel/TargetHPLabel"})
        EXPECT_TRUE(hud.at(path)) << path;
    for (const std::string name : {"QuickslotsContainer", "MenuButton", "ChatLog", "ChatInput", "MinimapCoords"})
        EXPECT_TRUE(hud.descendant(name)) << name;
}

TEST_F(GameHudTest, LeavesTheWorldToThePlayer) {
    EXPECT_FALSE(press(screen.size / 2.0f));
    EXPECT_FALSE(press({100, 50})) << "on the player's health";
    EXPECT_FALSE(press({310, 700})) << "beside the quickslots";
    EXPECT_TRUE(press({650, 670})) << "between the quickslots";

    // The client has to know the window before the toggle, so that it opens this one. The frame
    // then gives it its place on the screen.
    gc.inventory_ui = hud.add<InventoryUI>(gc.items);
    gc.mobile_toggle_window("inventory");
    frame();
    EXPECT_TRUE(press(screen.size / 2.0f)) << "while the bag is open";
}

TEST_F(GameHudTest, FollowsThePlayersPoints) {
    // Experience is the fourth and fifth number: 450 of 1000 gives 45.0%.
    gc.points.set_all({0, 47, 0, 450, 1000, 2460, 3000, 448, 800});
    EXPECT_EQ(text_of("HPLabel"), "2460 / 3000");
    EXPECT_EQ(text_of("MPLabel"), "448 / 800");
    EXPECT_EQ(text_of("EXPLabel"), "45.0%");
    EXPECT_EQ(hud.hp_bar->value, 2460.0f);

    hud.update_exp(1, 3);
    EXPECT_EQ(text_of("EXPLabel"), "33.3%");
    // Where no experience is needed there is nothing to divide by, and the label has to read 0.0%.
    hud.update_exp(5, 0);
    EXPECT_EQ(text_of("EXPLabel"), "0.0%");
}

TEST_F(GameHudTest, TheMapLiesUnderThePlayersMark) {
    const Vec2 view = MinimapView::VIEW_SIZE, picture = {512, 640};
    gc._minimap_tex_rect = gc._minimap_view->add(picture_box{.min_size = picture});
    // Measured from the picture's own corner, so it tells the spot on the map wherever the picture
    // has been moved.
    const auto mark = [&] { return gc._minimap_mark->place->offset - gc._minimap_tex_rect->place->offset; };
    // Puts the player at this part of the map's width and height, counted from its base, and
    // returns where the picture's corner then lies.
    const auto corner_at = [&](float part) {
        gc._aggiorna_minimap(
            gc._minimap_base_x + int(gc._minimap_map_w * part),
            gc._minimap_base_y + int(gc._minimap_map_h * part)
        );
        return gc._minimap_tex_rect->place->offset;
    };
    EXPECT_EQ(corner_at(0.05f), Vec2());
    // 5% of 512 by 640 is 25.6 by 32, and the mark stands on whole pixels: 26 by 32.
    EXPECT_EQ(mark(), glm::round(0.05f * picture)) << "he stands near the edge";
    EXPECT_EQ(corner_at(0.5f), (view - picture) / 2.0f);
    EXPECT_EQ(mark(), 0.5f * picture);
    // Beyond the far edge the picture stops where its last row and column still fill the view.
    EXPECT_EQ(corner_at(1.5f), view - picture) << "it never leaves the view";
    gc._minimap_base_x = 100;
    // The smallest int less a base of 100 no longer fits an int, yet the picture must stay at its
    // near edge.
    gc._aggiorna_minimap(std::numeric_limits<int>::min(), 0);
    EXPECT_EQ(gc._minimap_tex_rect->place->offset.x, 0) << "wherever servers put him";
}

TEST_F(GameHudTest, KeysUseQuickslotsUnlessThePlayerWrites) {
    std::vector<int> used;
    hud.quickslot_used.connect(&hud, [&](int slot) { used.push_back(slot); });
    // A page has nine slots and there are four pages, so F1 on the last one is slot 3 * 9 = 27.
    // Back on the first page F9 is slot 8, while F5 uses none.
    key(Key::minus);  // from the first page to the last
    key(Key::f1);
    key(Key::equals);
    key(Key::f5);
    key(Key::f9);
    the_tree.input.key({.key = Key::f9, .repeated = true});  // held, his potions would be gone at once
    EXPECT_EQ(used, std::vector({27, 8}));

    std::string said;
    hud.chat_message_sent.connect(&hud, [&](const std::string& message) { said = message; });
    key(Key::enter);
    the_tree.input.text("/market");  // fast hands, or a slow frame
    // The key that opened the field is still down; its repeats must not send what has just been
    // typed.
    the_tree.input.key({.key = Key::enter, .repeated = true});
    EXPECT_EQ(said, "");
    key(Key::f1);
    EXPECT_EQ(used.size(), 2u);
    key(Key::enter);
    EXPECT_EQ(said, "/market");
    // The same the other way round: a repeat after sending must not open the field again.
    the_tree.input.key({.key = Key::enter, .repeated = true});
    EXPECT_FALSE(screen.keeps_keys()) << "held a little too long";
}

TEST_F(GameHudTest, EscapeLeavesChatAndTarget) {
    // Both calls return whether there was anything to leave, so Escape can go on to the next thing
    // when they return false.
    EscapeGame& game = gc;
    // The client reaches target and chat through this pointer.
    gc.game_hud = hud;
    int left = 0;
    hud.target_deselected.connect(&hud, [&] { ++left; });
    EXPECT_FALSE(game.esc_lascia_bersaglio() || game.esc_lascia_chat());

    // Health is cut, not rounded: 37.6 shows as 37%.
    hud.show_target("Lupo", 37.6);
    EXPECT_EQ(text_of("TargetHPLabel"), "37%");
    EXPECT_TRUE(game.esc_lascia_bersaglio());
    EXPECT_FALSE(is_shown(hud.target_panel));
    EXPECT_EQ(left, 1);

    hud.chat->begin_to_write();
    hud.chat->chat_input->text = "ciao";
    EXPECT_TRUE(game.esc_lascia_chat());
    // Leaving throws away what was begun; it isn't kept for the next time.
    EXPECT_EQ(hud.chat->chat_input->text, "");
}

TEST_F(GameHudTest, WhatOneCanDoWithATargetLiesBesideTheMap) {
    hud.show_target("Mirela", 100);
    // Nine entries make the menu long, so that it would run into the minimap if it weren't kept
    // beside it.
    hud.mostra_menu_bersaglio(std::vector<TargetMenuEntry>(9, {"TARGET_MENU_INVITE_PARTY", [] {}}));
    for (const Vec2& size : {Vec2(1280, 720), Vec2(800, 600)}) {
        screen.size = size;
        frame();
        // Compares each button's right edge with the map's left edge.
        for (const Button* action : hud.descendant("MenuBersaglio")->children<Button>())
            EXPECT_LT(action->on_screen(action->size()).x, hud.minimap->on_screen().x) << size.x;
    }
}

TEST_F(GameHudTest, SlotsShowWhatTheirPageHolds) {
    QuickslotBar& bar = *hud.quickslots;
    const auto shown = [&](int slot, const std::string& name) {
        return std::string(bar.quickslot_buttons[size_t(slot)]->descendant<Label>(name)->text);
    };
    // Slot 12 is the fourth on the second page, 9 + 3. It is set while the first page shows, so
    // the bar has to remember it and must not mark slot 3.
    bar.set_quickslot_cooldown(12, true);
    bar.set_quickslot_label(12, "5");
    // With 36 slots the last is 35, so this one must be passed over.
    bar.set_quickslot_label(40, "3");
    EXPECT_EQ(shown(3, "CooldownLabel"), "");
    bar.show_page(1);
    EXPECT_EQ(shown(3, "CooldownLabel"), "CD");
    EXPECT_EQ(shown(3, "SkillLvl"), "5");
    bar.set_quickslot_cooldown(12, false);
    EXPECT_EQ(shown(3, "CooldownLabel"), "");
}

TEST_F(GameHudTest, BarsLieAroundWhatOneOnlyWatches) {
    const auto bars = [&] {
        const Node* overlay = gc.child("ObserverOverlay");
        return overlay ? overlay->children().size() : 0;
    };
    // Asked for twice, there are still two bars, not four.
    for (int i = 0; i < 2; ++i) gc.chat.send_message("/test_observer");
    EXPECT_EQ(bars(), 2u);
    gc.chat.send_message("/test_observer off");
    EXPECT_EQ(bars(), 0u);
}

TEST_F(GameHudTest, BlackKeepsThePointerUntilItIsGone) {
    hud.fade_to_black(0.25);
    pass(0.5);
    hud.fade_from_black(0.5);
    // The pointer is held from the first moment of the fade back, when the screen is still black,
    // and is free once the half second is over.
    EXPECT_TRUE(press(screen.size / 2.0f));
    release(screen.size / 2.0f);
    pass(0.75);
    EXPECT_FALSE(press(screen.size / 2.0f));
}

TEST_F(GameHudTest, ChatShowsOneKindOrAll) {
    HudChat& chat = *hud.chat;
    // Two bars stand for one, colour marks vanish, and a bar with nothing after it stays. Square
    // brackets mean nothing here.
    hud.add_chat_message("", "[b]ciao || a |cff00ff00tutti|r|");
    hud.add_chat_message("Ada", "arrivo", 3);
    EXPECT_EQ(chat.chat_log->plain(), "[b]ciao | a tutti|\nAda: arrivo\n");
    // The third tab lets through kind 3 only, so the line of kind 0 goes.
    chat.descendant("ChatTabBar")->children<Button>()[2]->press();
    EXPECT_EQ(chat.chat_log->plain(), "Ada: arrivo\n");
}

TEST_F(GameHudTest, AChatInWhichNobodySpokeShowsWhereItIsWanted) {
    // Three seconds are enough for the chat to fade in or out, so the value read is the final one.
    const auto shown = [&] {
        pass(3);
        return hud.chat->tint->a;
    };
    EXPECT_EQ(shown(), 0);
    hud.chat->begin_to_write();
    EXPECT_EQ(shown(), 1);
    hud.chat->stop_writing();
    EXPECT_EQ(shown(), 0);
    move(hud.chat->on_screen({5, 5}));
    EXPECT_EQ(shown(), 1);
    move(screen.size / 2.0f);
    EXPECT_EQ(shown(), 0);
    hud.add_chat_message("Ada", "arrivo", 3);
    EXPECT_EQ(shown(), 1);
    hud.chat->descendant("ChatTabBar")->children<Button>()[3]->press();
    EXPECT_EQ(shown(), 1) << "of that kind there is nothing yet, but the tabs lead back";

    platform.arguments = {"--touch-ui"};
    hud.chat->clear();
    EXPECT_EQ(shown(), 1) << "fingers need the field";
}

TEST_F(GameHudTest, TheChatIsDarkWithoutItsPictureToo) {
    platform.arguments = {"--touch-ui"};
    EXPECT_GE(HudChat::dark_panel().fill.a, 0.5f);
}

TEST_F(GameHudTest, ALongEveningOfTalkStaysReadable) {
    RichText& log = *hud.chat->chat_log;
    auto& scroll = *hud.chat->descendant<Scroll>("ChatScroll");
    int said = 0;
    const auto hear = [&] { hud.add_chat_message("", "riga " + std::to_string(++said)); };
    // Counts the messages above the view. The log holds the last CHAT_MAX_CACHE, one line each, so
    // a line's height is the log's height divided by that number. With 1000 said and 200 kept, 185
    // lines scrolled away give 985.
    const auto first_in_view = [&] {
        frame();
        const float line = log.size().y / float(HudChat::CHAT_MAX_CACHE);
        return float(said) - float(HudChat::CHAT_MAX_CACHE) + scroll.scrolled() / line;
    };
    while (said < 1000) hear();
    EXPECT_TRUE(log.plain().starts_with("riga 801\n") && log.plain().ends_with("riga 1000\n"));
    EXPECT_GT(first_in_view(), 980);
    // A value near a whole number means that the top line is seen in full.
    EXPECT_NEAR(first_in_view(), std::round(first_in_view()), 0.05f) << "cut through";
    EXPECT_TRUE(scroll.at_end());

    scroll.scroll_to(scroll.scrolled() / 2);  // to read once more what was said
    const float read = first_in_view();
    // Twenty new lines push twenty old ones out at the top. The view has to move up by as much, or
    // the text would slip away under the reader's eyes.
    for (int i = 0; i < 20; ++i) hear();
    EXPECT_NEAR(first_in_view(), read, 0.1f);
    // Choosing a tab leads back to the newest lines, even from the middle.
    hud.chat->descendant("ChatTabBar")->children<Button>()[0]->press();
    EXPECT_GT(first_in_view(), 1000);

    scroll.scroll_to(0);
    // Clearing also forgets that the player had scrolled up, so the chat follows new lines again.
    hud.chat->clear();
    EXPECT_TRUE(scroll.at_end()) << "what comes next is seen";
}

TEST_F(GameHudTest, NobodySpeaksForOthers) {
    // In kind 0 a line break becomes a space, or the second half would look like a message of its
    // own. In kind 1 breaks stay.
    hud.add_chat_message("", "Ada : ciao\nBenvenuto", 0);
    hud.add_chat_message("", "Benvenuto\na tutti", 1);
    EXPECT_EQ(hud.chat->chat_log->plain(), "Ada : ciao Benvenuto\nBenvenuto\na tutti\n");
}

TEST_F(GameHudTest, TheChatsFontIsKept) {
    HudChat& chat = *hud.chat;
    chat.set_chat_font_size(40);
    EXPECT_EQ(chat.get_chat_font_size(), 24);
    // Changes only what is drawn, so that loading has something to put right: 24, the limit to
    // which 40 was cut, was stored.
    chat.chat_log->font_size = 13;
    chat._load_chat_font_size();
    EXPECT_EQ(chat.get_chat_font_size(), 24);
}

}  // namespace
