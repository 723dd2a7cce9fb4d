// The panels of matches and battles.
#include "src/Spare/Windows/battle_royale_ui.h"
#include "src/Spare/Windows/combat_zone_ui.h"
#include "src/UI/Display/game_hud.h"
#include "tests/kit/told_client_test.h"

namespace {

class BattlesTest : public ToldClientTest {
protected:
    BattlesTest() { stop_clock(); }
    Layer& layer = gc.ui_container;  // beside the display
    Control& display = layer.add<GameHUD>(gc);
};

TEST_F(BattlesTest, TheLastOneWins) {
    auto& panel = layer.add<BattleRoyaleUI>();
    panel.start_br(40);
    EXPECT_TRUE(shows_text(panel, "Giocatori: 40") && shows_text(panel, "--:--"));
    panel.set_phase_timer(125);
    // A time of 0 doesn't wipe the one before: 125 seconds stay as 02:05.
    panel.set_phase_timer(0);
    EXPECT_TRUE(shows_text(panel, "02:05"));
    // The sixth entry pushes out the first, and after 5.25 seconds the last has gone too.
    for (int i = 1; i <= 6; ++i) panel.add_kill_feed("Ada", std::to_string(i));
    look("battle_royale");
    EXPECT_TRUE(!shows_text(panel, "Ada ha eliminato 1") && shows_text(panel, "Ada ha eliminato 6"));
    pass(5.25);
    EXPECT_FALSE(shows_text(panel, "Ada ha eliminato 6"));

    panel.show_placement(3, 40);
    EXPECT_TRUE(shows_text(panel, "#3 / 40"));
    pass(4);
    // A placement hides the panel within 8.25 seconds, as the end of this test shows. Starting a
    // match after 4 of them must call that off, or the 8 seconds that follow would hide the new
    // match.
    panel.start_br(20);  // the next match stays
    pass(8);
    EXPECT_TRUE(panel.visible);
    panel.show_placement(1, 20);
    EXPECT_TRUE(shows_text(panel, "VITTORIA!"));
    pass(8.25);
    EXPECT_FALSE(panel.visible);
}

TEST_F(BattlesTest, TheZoneHasItsTime) {
    auto& panel = layer.add<CombatZoneUI>();
    std::vector<std::string> asked;
    panel.combat_zone_action.connect(&panel, [&](const std::string& action) { asked.push_back(action); });
    panel.start_combat_zone(90);
    EXPECT_TRUE(shows_text(panel, "01:30") && shows_text(panel, "0 uccisioni"));
    // A frame of 2.5 seconds takes just one second off the display, and the next takes another
    // although it lasts no time. The count goes down once a frame and carries the rest over.
    frame(2.5);
    EXPECT_TRUE(shows_text(panel, "01:29"));
    frame(0);
    EXPECT_TRUE(shows_text(panel, "01:28"));
    // Two players are ranked, and the third place is still drawn, with dashes for the name.
    panel.update_rankings({{"Ada", 4, 70}, {"Olaf", 2, 30}});
    EXPECT_TRUE(shows_text(panel, "1. Ada") && shows_text(panel, "4 ucc.") && shows_text(panel, "3. ---"));

    panel.add_kill_feed("Ada", "Olaf");
    look("combat_zone");
    // The buttons merely report "exit" and "enter" through the signal; the end of the battle is
    // told to the panel by a call of its own.
    find_button(panel, "Esci dalla Zona")->press();
    panel.end_combat_zone(2, 30);
    EXPECT_TRUE(shows_text(panel, "Zona Combattimento Terminata!\nClassifica Finale: #2\nPunteggio: 30"));
    find_button(panel, "Entra in Zona")->press();
    EXPECT_EQ(asked, std::vector<std::string>({"exit", "enter"}));
}

}  // namespace
