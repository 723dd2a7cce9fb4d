// Windows that only show what they are told. No player can open them so far.
#include "src/Player/player_items.h"
#include "src/Spare/Windows/channel_select_ui.h"
#include "src/Spare/Windows/dungeon_info_ui.h"
#include "src/Spare/Windows/event_ui.h"
#include "src/Spare/Windows/multi_tab_shop_ui.h"
#include "src/Spare/Windows/pet_info_ui.h"
#include "src/Spare/Windows/server_select_ui.h"
#include "src/Spare/Windows/skill_bar_ui.h"
#include "tests/kit/window_test.h"

namespace {

using PickerTest = GameTest;
using PetInfoTest = WindowTest<PetInfoUI>;
using EventTest = WindowTest<EventUI>;
using DungeonInfoTest = WindowTest<DungeonInfoUI>;
using MultiTabShopTest = WindowTest<MultiTabShopUI>;

// Seven windows are fed through their setters, and their buttons are then pressed to see which
// texts they show and which signals they send. A fixture with its own window turns signals into
// text: hear() gives a signal a pattern, and heard() returns the filled patterns since the last
// call and empties the list. The skill bar and the two pickers are added to the tree by hand and
// record their signals in local variables. Time passes only through frame(), so cooldowns and
// countdowns can be followed step by step.
TEST_F(GameTest, SkillBarWaitsForItsSkills) {
    SkillBarUI& bar = root.add<Layer>(1).add<SkillBarUI>();
    std::vector<int> used;
    bar.skill_activated.connect(&bar, [&](int slot) { used.push_back(slot); });
    const auto press = [](Key key) { return tree().input.key({.key = key}); };
    EXPECT_TRUE(press(Key::f3));
    EXPECT_FALSE(press(Key::f9));
    // Slots count from 0, so F3 belongs to slot 2. Slot 8 would be that of F9, the key the bar has
    // just refused, and setting it must do no harm.
    bar.set_skill(2, 5, {}, "Tagliente");
    bar.set_skill(8, 5);
    // Of 1.5 seconds, 0.5 are left after the first frame, so F3 reports nothing. After the second
    // frame 2 seconds have passed and the same key reports slot 2.
    bar.start_cooldown(2, 1.5);
    frame(1);
    press(Key::f3);
    EXPECT_EQ(used, std::vector<int>());
    frame(1);
    press(Key::f3);
    EXPECT_EQ(used, std::vector({2}));
    EXPECT_EQ(bar.descendants<Button>()[2]->tooltip, "Tagliente (F3)");
    bar.clear_skill(2);
    press(Key::f3);
    EXPECT_EQ(used, std::vector({2}));
    EXPECT_EQ(bar.get_skill_id(2), -1);
}

TEST_F(PetInfoTest, PetIsCalledAndSentHome) {
    hear(window.pet_summon_requested, "call");
    hear(window.pet_unsummon_requested, "home");
    EXPECT_TRUE(shows("Nessun animale"));
    press("Evoca");
    window.set_pet_summoned(true);
    press("Richiama");
    EXPECT_EQ(heard(), Texts({"call", "home"}));

    // Health is shown as given, even above its maximum. The fraction is cut, not rounded: 0.999
    // gives 99%, so 100% does not show too early.
    window.set_pet_info("Brunello", 24, 150, 100, 0.999);
    // An empty name shows as "-" and still takes its place, so "Canta", the fourth, finds no room.
    window.set_abilities({"", "Cura", "Scava", "Canta"});
    for (const char* text : {"Brunello", "Lv. 24", "150 / 100", "99%", "-", "Cura", "Scava"})
        EXPECT_TRUE(shows(text)) << text;
    EXPECT_FALSE(shows("Canta"));
}

TEST_F(EventTest, DaysAreMarkedBuffsVotedForAndGemsSpent) {
    hear(window.event_action, "%s %s %d");
    // More days than a month has: the calendar has 35 cells, 31 of them for days, and the surplus
    // is dropped. With 30 days marked, 5 cells stay plain; with a single day marked later, 34 do.
    std::vector<bool> days(40, true);
    days[4] = false;
    window.set_events(days);
    const auto plain = [](const Button* button) { return button->style == theme.slot; };
    EXPECT_EQ(std::ranges::count_if(window.descendants<Button>(), plain), 5);  // the fifth, and four empty cells
    window.set_events({true});                                                 // the next month
    EXPECT_EQ(std::ranges::count_if(window.descendants<Button>(), plain), 34);

    press("Vote4Buff");
    press("DROP +20%");
    // 3725 seconds are 62 minutes and 5 seconds. The minutes run past 59 because no hours are
    // shown.
    window.set_vote_timer(3725);
    window.set_vote_result("EXP");
    EXPECT_TRUE(shows("Prossimo voto tra: 62:05") && shows("Buff attivo: EXP"));
    press("Gem Shop");
    window.add_gem_item("Pozione", 30, 27001);
    window.set_gem_balance(12);
    EXPECT_TRUE(shows("Gemme: 12") && shows("30 Gem"));
    press("Compra");
    EXPECT_EQ(heard(), Texts({"vote cast 1", "gem buy 27001"}));
}

TEST_F(DungeonInfoTest, CountsDownEvenWhileItIsHidden) {
    hear(window.dungeon_timer_expired, "over");
    window.set_dungeon_info("Torre", 62, 3);
    EXPECT_TRUE(shows("01:02") && shows("Piano: 3"));
    // After 2.5 seconds 59.5 are left, and 01:00 shows that seconds are rounded up. Half a second
    // later exactly 59 are left.
    frame(2.5);
    EXPECT_TRUE(shows("01:00"));
    frame(0.5);
    EXPECT_TRUE(shows("00:59"));
    window.set_boss_hp(2, 3);
    EXPECT_TRUE(shows("2 / 3 (67%)"));
    window.hide_window();
    // These 120 seconds outlast the 59 that are left. The end is told once, though frames go on
    // after it and the window is hidden.
    for (int i = 0; i < 4; ++i) frame(30);
    EXPECT_EQ(heard(), Texts({"over"}));
    // A time of 0 means that no countdown runs, so no end is told. Floor 0 is not shown, and the
    // boss of the dungeon before has to go too.
    window.set_dungeon_info("Grotta", 0, 0);
    frame(5);
    EXPECT_EQ(heard(), Texts());
    EXPECT_TRUE(shows("00:00") && !shows("Piano: 0") && !shows("Boss:"));
}

TEST_F(MultiTabShopTest, SellsByTabAndCoin) {
    hear(window.shop_buy, "buy %d %d %s");
    hear(window.shop_sell, "sell %d");
    window.set_tabs({"Armi", "Pozioni", "3", "4", "5", "6"});
    // Fills the second tab while the first is open, so its goods must not show yet.
    window.set_tab_items(1, {"Rossa", "Blu"});
    window.set_coin_types({"Gemme", "Vazo"});
    frame();
    EXPECT_FALSE(shows("6") || shows("Ross"));
    press("Pozioni");
    press("Ross");
    // From here on the shop sells: pressing "Blu" buys nothing. A bag item used or dropped here is
    // sold by its cell, while one dropped from the worn items is refused.
    press("Vendi");
    press("Blu");
    static_cast<UsesBagItems&>(window).use_from_bag(17);
    static_cast<DropTarget&>(window).drop(CarriedItem{{ItemPlace::bag, 4}}, {});
    static_cast<DropTarget&>(window).drop(CarriedItem{{ItemPlace::worn, 4}}, {});
    EXPECT_EQ(heard(), Texts({"buy 1 0 Gemme", "sell 17", "sell 4"}));
    // Opening a shop anew drops the goods of the one before.
    window.open_shop("Emporio");
    EXPECT_TRUE(shows("Emporio") && !shows("Ross"));
}

TEST_F(PickerTest, AServerIsChosenFromAList) {
    auto& servers = root.add<ServerSelectUI>();
    std::string told;
    servers.server_selected.connect(&servers, [&](int id, const std::string& address, int port) {
        told = fill_text("%d %s:%d", id, address, port);
    });
    const auto row = [&](size_t place) { return servers.descendant<Scroll>()->descendants<Button>()[place]; };
    // The first entry has only default values, which give the name "Server 1" and the count 0 of
    // 1000. The second leaves out its port and is told with 13000. The third is full and cannot be
    // chosen.
    servers.set_servers({{}, {.id = 7, .name = "Ovrin", .address = "game.example"}, {.id = 8, .status = "full"}});
    EXPECT_EQ(*row(0)->text, "Server 1  [0/1000]  ONLINE");
    row(2)->press();
    // The last button confirms the choice. With only a full server pressed, it must tell nothing.
    servers.descendants<Button>().back()->press();
    EXPECT_EQ(told, "");
    row(1)->press();
    servers.descendants<Button>().back()->press();
    EXPECT_EQ(told, "7 game.example:13000");
}

TEST_F(PickerTest, AnotherChannelCanBeAskedFor) {
    auto& channels = root.add<ChannelSelectUI>();
    std::vector<int> told;
    channels.channel_selected.connect(&channels, [&](int channel) { told.push_back(channel); });
    channels.set_all_channel_players({5, 6, 7, 8, 9, 10});
    channels.set_channel_players(5, 1);
    // These pointers are used again after the current channel changes, so that change has to keep
    // the same buttons.
    const std::vector<Button*> buttons = channels.descendants<Button>();
    buttons[0]->press();  // the current one
    buttons[2]->press();
    channels.set_current_channel(3);
    // Pressed a moment ago, this button told channel 3, counting from 1. Now channel 3 is the
    // current one, and the same press tells nothing.
    buttons[2]->press();
    EXPECT_EQ(told, std::vector<int>({3}));
    EXPECT_EQ(*channels.descendants<Label>()[4]->text, "8 giocatori");
}

}  // namespace
