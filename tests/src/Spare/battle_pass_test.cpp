// Missions, rewards and what the player claims.
#include "src/Spare/Windows/battle_pass_ui.h"
#include "tests/kit/window_test.h"

namespace {

// Progress grows by three a mission, so M1 stands at 3/10 and those from M4 on exceed their total.
std::vector<BattlePassMission> missions(int count) {
    std::vector<BattlePassMission> made;
    for (int i = 0; i < count; ++i)
        made.push_back({
            .name = fill_text("M%d", i),
            .description = "Sconfiggi i lupi del bosco",
            .current = 3 * i,
            .total = 10,
            .reward_name = "Pozione",
        });
    return made;
}

using BattlePassTest = WindowTest<BattlePassUI>;

TEST_F(BattlePassTest, MissionsScrollByRows) {
    window.set_missions(missions(8));
    frame();
    EXPECT_TRUE(shows("M0") && shows("M5") && !shows("M6") && shows("Pozi") && shows("3/10"));
    // Six of eight rows fit, so the list can move by two. The third press must not be counted, or
    // the single step back would show M2 first instead of M1.
    for (int i = 0; i < 3; ++i) press("▼");
    EXPECT_TRUE(!shows("M1") && shows("M2") && shows("M7"));
    press("▲");
    EXPECT_TRUE(shows("M1") && shows("M6"));
    // Indices -1 and 8 lie just outside the list and must change nothing. A total of 0 must be
    // borne as well, in the text and in any share worked out from it.
    for (const int none : {-1, 8}) window.update_mission_progress(none, 1, 2);
    window.update_mission_progress(1, 1, 0);
    EXPECT_TRUE(shows("1/0"));
    // The list was scrolled by one; a shorter one has to start at M0 again.
    window.set_missions(missions(3));
    EXPECT_TRUE(shows("M0") && shows("M2") && !shows("M3"));
}

TEST_F(BattlePassTest, ReachedRewardsAreClaimed) {
    hear(window.battle_pass_claim, "claim %d");
    press("Ricompense");
    window.set_rewards({{"Arco"}, {"Elmo"}, {"Anello", "Brilla"}});
    window.set_current_tier(3);
    // No reward is chosen yet, so this press claims nothing. The later claim carries the index
    // from zero, 2 for tier 3, and once the current tier falls to 2 that reward can't be claimed.
    press("Riscuoti");
    press("Anello");
    EXPECT_TRUE(shows("Tier 3: Brilla"));
    press("Riscuoti");
    window.set_current_tier(2);
    press("Anello");  // not any more
    press("Riscuoti");
    EXPECT_EQ(heard(), Texts({"claim 2"}));

    // Clearing also leaves the rewards page, drops the choice and empties the list, which the
    // lines below check one after the other.
    window.clear();
    EXPECT_FALSE(window.visible);
    window.show_window();
    frame();
    EXPECT_FALSE(shows("Riscuoti"));
    press("Ricompense");
    EXPECT_TRUE(shows("Seleziona un tier per i dettagli") && !shows("Arco"));
}

}  // namespace
