// What a player finds again when he comes to another map, with the practice service at the other end.
#include "src/Client/standing_windows.h"

#include "engine/net/packet_writer.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/made_windows.h"
#include "src/Network/network_manager.h"
#include "src/Packets/packet_handler.h"
#include "src/Player/regole_pvp.h"
#include "src/Services/locale.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/quickslot_bar.h"
#include "src/UI/Display/restart_dialog_ui.h"
#include "src/UI/Display/system_menu.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Settings/settings_ui.h"
#include "src/UI/Social/guild_war_board.h"
#include "src/UI/Social/messenger_ui.h"
#include "src/UI/Social/party_ui.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"
#include "tests/kit/client_test.h"
#include "tests/kit/find_button.h"

namespace {

class StandingWindowsTest : public ClientTest {
protected:
    StandingWindowsTest() { enter_game(); }
    void tell(const Bytes& packet) { gc.packet_handler->_handle_game_packet(packet[0], packet); }
    // Goes through the cells in order and skips the empty ones, so it shows which stacks there are
    // and their order, but not their cell numbers.
    std::string bag() const {  // "10 200 401x5"
        std::string all;
        for (int cell = 0; cell < ItemCell::BAG_CELLS; ++cell)
            if (const ItemRecord* item = gc.items.at({ItemPlace::bag, cell}))
                all += fill_text("%s%dx%d", all.empty() ? "" : " ", item->vnum, item->count);
        return all;
    }
    std::string quickslot(int slot) const {  // what is written there
        return gc.game_hud->quickslots->quickslot_buttons[size_t(slot)]->descendant<Label>("SkillLvl")->text;
    }
    int worn_weapon() const { return gc.items.vnum_at({ItemPlace::worn, 4}); }
};

TEST_F(StandingWindowsTest, AnotherMapTakesNothingAway) {
    EXPECT_EQ(bag(), "401x10 402x10 85001x1 85002x1");
    EXPECT_EQ(worn_weapon(), 10);
    // Slot 3 points to bag cell 0, the stack of ten 401, and therefore shows that stack's count.
    gc.network_manager.send_quickslot_add(3, QuickslotEntry::item, 0);
    until([&] { return quickslot(3) == "10"; });
    constexpr u32 BLESSING = 66;
    // Only the client is told of this, not the service. If the blessing is still there after the
    // warp, the client itself has kept it.
    tell(packet_of(GC_AFFECT_ADD, BLESSING, u8(0), u32(0), u32(0), u32(600), u32(0)));

    gc.party.add_member(1, "Arvid");
    window(gc, gc.party_ui);
    window(gc, gc.messenger_ui).show_window();
    // A Ref turns false once its object is gone, which is how the checks after the warp tell what
    // was taken away and what stayed.
    const Ref<Control> scores = gc.ui_container.add<GuildWarBoard>();
    const Ref<Control> shop = gc.ui_container.add<DraggableWindow>();
    window(gc, gc.npc_dialog_ui).show_script("To the other shore?", 1);
    EXPECT_FALSE(is_shown(gc.party_ui) || is_shown(gc.messenger_ui)) << "the story has hidden them";
    const Ref<GameHUD> first_display = gc.game_hud;
    warp("map_b2");
    EXPECT_FALSE(first_display);
    EXPECT_FALSE(shop);
    EXPECT_TRUE(is_shown(scores));
    // The party window is open again although the dialogue had hidden it, whereas the messenger
    // still exists but stays closed.
    EXPECT_TRUE(is_shown(gc.party_ui));
    ASSERT_TRUE(gc.messenger_ui);
    EXPECT_FALSE(gc.messenger_ui->visible);
    // The display is a new one, yet it has to get its old place in the order: after the score
    // board, before the party window and the messenger.
    EXPECT_TRUE(scores->before(*gc.game_hud));
    EXPECT_TRUE(gc.game_hud->before(*gc.party_ui) && gc.game_hud->before(*gc.messenger_ui));

    EXPECT_EQ(bag(), "401x10 402x10 85001x1 85002x1");
    EXPECT_EQ(worn_weapon(), 10);
    EXPECT_EQ(quickslot(3), "10");
    EXPECT_TRUE(gc.affects.has(BLESSING));

    // A potion less, in the bag as in the quickslot.
    arvid().hurt(10);
    // The slot stands for the stack in cell 0, so one use has to lower both numbers, from 10 to 9.
    gc.game_hud->quickslots->use(3);
    until([&] { return bag() == "401x9 402x10 85001x1 85002x1"; });
    EXPECT_EQ(quickslot(3), "9");
    EXPECT_EQ(mistakes(), std::vector<std::string>());

    // Leaving the game, unlike changing the map, does empty the bag and end the effects.
    gc.screens._on_logout();
    EXPECT_EQ(bag(), "");
    EXPECT_FALSE(gc.affects.has(BLESSING));
}

TEST_F(StandingWindowsTest, EscapeOpensTheMenuThatLeadsOut) {
    the_tree.input.key({.key = Key::escape});
    ASSERT_TRUE(is_shown(gc.system_menu));
    the_tree.input.key({.key = Key::escape});
    EXPECT_FALSE(is_shown(gc.system_menu));

    gc.mobile_toggle_window("menu");
    gc.mobile_toggle_window("autohunt");  // by a button for fingers, which lies above the menu
    // The menu gives way to the other window in the course of a frame, not within the call that
    // opens it.
    frame();
    EXPECT_FALSE(is_shown(gc.system_menu));

    press_button("MenuButton");
    press_button(interfaccia("SYSTEM_CHANGE"));
    EXPECT_FALSE(is_shown(gc.system_menu));
    until([&] { return gc.char_select_ui; });
}

TEST_F(StandingWindowsTest, TheSettingsShowHowHeTreatsOthers) {
    // Changed on the service's side only. The client learns of it through the warp, and the
    // settings then have to show that button as pressed without anyone having chosen it.
    arvid().character.pk_mode = RegolePvp::PK_FREE;
    warp("map_b2");
    gc.mobile_toggle_window("settings");
    press_button(interfaccia("GAMEOPTION_TAB_GAME"));
    frame();
    EXPECT_TRUE(find_button(*gc.settings_ui, interfaccia("OPTION_PVPMODE_FREE"))->down);
}

TEST_F(StandingWindowsTest, WhoDiesGetsUpWhenItIsTime) {
    arvid().kill();
    until([&] { return is_shown(gc._riavvio_ui); });
    const Button* here = gc._riavvio_ui->descendant<Button>();
    // The button is still locked at 2.5. The further 0.5 and the frames between bring the time
    // past 3, when it is expected to be free.
    pass(2.5);
    EXPECT_TRUE(here->disabled);
    // Escape closes other windows, but the dead must not lose the dialog that lets them get up.
    the_tree.input.key({.key = Key::escape});
    EXPECT_TRUE(is_shown(gc._riavvio_ui));
    gc.mobile_toggle_window("menu");
    frame();
    frame();
    EXPECT_FALSE(is_shown(here)) << "it would cover the menu";
    // Closes the menu, and the dialog comes back. Its waiting time has gone on while it was
    // hidden.
    the_tree.input.key({.key = Key::escape});
    pass(0.5);
    EXPECT_TRUE(is_shown(here));
    EXPECT_FALSE(here->disabled);
    frame();
    click(*here);
    until([&] { return !is_shown(gc._riavvio_ui); });
    EXPECT_FALSE(gc.world_manager->player_node->morto);

    // A second death is announced by hand. The dialog must be used again, since another one each
    // time would pile up in the tree.
    gc.character_died.emit({});
    EXPECT_EQ(gc.descendants<RestartDialogUI>().size(), 1u) << "the same dialog serves again";
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(StandingWindowsTest, TheDeadGetBackToTheVillageFromAnywhere) {
    warp("map_b2");
    arvid().kill();
    until([&] { return is_shown(gc._riavvio_ui); });
    const Button* to_village = find_button(*gc._riavvio_ui, translated("RESTART_TOWN"));
    ASSERT_TRUE(to_village);
    // The way to the village is locked at first too, so the click has to wait until the button is
    // free.
    until([&] { return !to_village->disabled; });
    frame();
    click(*to_village);
    until([&] { return playing("map_a2"); });
    EXPECT_FALSE(gc.world_manager->player_node->morto);
    EXPECT_FALSE(is_shown(gc._riavvio_ui));
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

// ---- What the packets say ----

class ItemPacketsTest : public GameTest {
protected:
    GameClient gc;
    PacketHandler handler{gc};
    // Fills the packet up to its full length, so that a test writes just the fields it cares
    // about. It works on a copy, and the caller's bytes stay as they are.
    void tell(Bytes packet, size_t length) {
        packet.resize(length);
        handler._handle_game_packet(packet[0], packet);
    }
    const ItemRecord* at(ItemPlace place, int cell) const { return gc.items.at({place, cell}); }
};

TEST_F(ItemPacketsTest, SayWhatLiesWhere) {
    constexpr u8 BAG = 1, COMPANION = 13;
    const auto set = [](u8 window, u16 cell, u32 vnum) {
        return packet_of(GC_ITEM_SET, window, cell, vnum, u32(2), u32(8));
    };
    // The value is read as a signed number, so 0xffff has to come out as -1.
    const auto bonus = packet_of(u8(5), u16(0xffff));

    Bytes sword = set(BAG, 12, 19);
    // Each resize moves the end to where the next field begins, and append writes there: sockets
    // from byte 21, bonuses from 53, the name from 119.
    sword.resize(21);
    append(sword, packet_of(u32(1), u32(28430)));
    sword.resize(53);
    append(sword, bonus);
    sword.resize(119);
    append(sword, as_bytes("Lama"));
    tell(sword, 170);
    ASSERT_TRUE(at(ItemPlace::bag, 12));
    EXPECT_EQ(at(ItemPlace::bag, 12)->name, "Lama");
    EXPECT_EQ(at(ItemPlace::bag, 12)->sockets[1], 28430u);
    EXPECT_EQ(at(ItemPlace::bag, 12)->attrs[0], (ItemBonus{5, -1}));

    Bytes update = packet_of(GC_ITEM_UPDATE, BAG, u16(12), u32(7), u32(3));
    tell(update, 157);
    EXPECT_EQ(at(ItemPlace::bag, 12)->count, 7);
    EXPECT_EQ(at(ItemPlace::bag, 12)->name, "Lama");  // it says nothing of that
    EXPECT_EQ(at(ItemPlace::bag, 12)->sockets[0], 3u);

    // At 21 bytes the packet ends just where the sockets would begin, so the item must have none.
    // Cell 364 of the bag's window is worn cell 4, as 360 + 4.
    tell(set(BAG, 364, 19), 21);
    EXPECT_TRUE(at(ItemPlace::worn, 4)->sockets.empty());
    tell(set(COMPANION, 2, 19), 170);
    tell(packet_of(GC_ITEM_UPDATE, COMPANION, u16(2), u32(4)), 157);  // of the companion, and of the belt
    // Companion and belt share window 13 and its cell numbers: the item that was set is found at
    // the companion, the updated count at the belt.
    EXPECT_EQ(at(ItemPlace::companion, 2)->vnum, 19);
    EXPECT_EQ(at(ItemPlace::belt, 2)->count, 4);

    // An item set with number 0 empties its cell, just as a deletion does.
    tell(set(BAG, 12, 0), 170);
    tell(packet_of(GC_ITEM_DEL, BAG, u16(364)), 161);
    EXPECT_FALSE(at(ItemPlace::bag, 12));
    EXPECT_FALSE(at(ItemPlace::worn, 4));
}

}  // namespace
