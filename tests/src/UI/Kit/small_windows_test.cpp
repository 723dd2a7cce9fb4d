// Windows that only show what they are told, and tell what the player presses.
#include "src/Player/player_items.h"
#include "src/UI/Character/character_status_ui.h"
#include "src/UI/Character/emote_menu_ui.h"
#include "src/UI/Social/wedding_ui.h"
#include "tests/kit/window_test.h"

namespace {

using CharacterStatusTest = WindowTest<CharacterStatusUI>;
using EmoteMenuTest = WindowTest<EmoteMenuUI>;
using WeddingTest = WindowTest<WeddingUI>;

// The window is given a record, and its labels and its requests are then read back. It sends a
// request for each point and leaves the record alone, so what the buttons may do depends on the
// last update_data.
TEST_F(CharacterStatusTest, SpendsPointsWhileThereAreAny) {
    hear(window.stat_point_allocated, "raise %d");
    CharacterStatusRecord data = {
        .name = "Arvid",
        .exp = 250,
        .next_exp = 1000,
        .hp = 90,
        .max_hp = 120,
        .dexterity = 14,
        .attack = "47-51",
        .stat_points = 2,
        .gold = 1000000,
    };
    window.update_data(data);
    // 250 of 1000 makes 25.0%. The magic points were left out of the record, so they are zero and
    // read 0 / 0.
    for (const char* text : {"Arvid", "EXP: 25.0%", "HP: 90 / 120", "MP: 0 / 0", "14", "47-51", "1.000.000"})
        EXPECT_TRUE(shows(text)) << text;
    const std::vector<Button*> buttons = window.descendants<Button>();
    const auto plus = [&] {
        for (Button* button : buttons)
            if (button->text == "+") button->press();
    };
    plus();
    // The numbers come in the order of the buttons, which is why 14 stands before 13. Two points
    // still give four requests, because the window doesn't count down by itself.
    EXPECT_EQ(heard(), Texts({"raise 12", "raise 14", "raise 13", "raise 15"}));
    data.stat_points = 0;
    data.next_exp = 0;  // at the highest level
    window.update_data(data);
    plus();
    EXPECT_EQ(heard(), Texts());
    // With next_exp at 0 there is nothing to divide by, so the label keeps its last percentage.
    EXPECT_TRUE(shows("EXP: 25.0%"));
    press("CLOSE");
    EXPECT_FALSE(window.visible);
}

TEST_F(EmoteMenuTest, TellsTheKeyOfAnEmote) {
    hear(window.emote_selected, "%s");
    // The caption is what the player reads, the signal carries the key: "Ballo 16" becomes
    // "dance16".
    press("Ballo 16");
    press("Gioia");
    EXPECT_EQ(heard(), Texts({"dance16", "joy"}));
}

TEST_F(WeddingTest, OffersWhatIsPossible) {
    hear(window.wedding_action, "%s");
    const auto press_all = [&] {
        for (const char* caption : {"Vai dal Partner", "Cerimonia", "Divorzio"}) press(caption);
        return heard();
    };
    // All three buttons are pressed, but without a marriage only the ceremony is heard.
    EXPECT_EQ(press_all(), Texts({"ceremony"}));
    window.set_marriage_info("Runa", 40, true);
    window.update_love_points(150);
    EXPECT_TRUE(shows("Partner: Runa"));
    EXPECT_TRUE(shows("Punti Amore: 150"));
    EXPECT_EQ(press_all(), Texts({"warp_to_partner", "divorce"}));
    // The name is still given here; the last argument alone decides that nobody is married.
    window.set_marriage_info("Runa", 0, false);
    EXPECT_TRUE(shows("Non sposato/a"));
}

}  // namespace
