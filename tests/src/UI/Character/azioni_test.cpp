// Gestures: by a click, from a quickslot, and by their words.
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/quickslots.h"
#include "src/UI/Character/azioni_ui.h"
#include "src/UI/Character/emote_menu_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/quickslot_bar.h"
#include "tests/kit/told_client_test.h"

namespace {

// Plays gestures from their window, from a quickslot and from the menu of words, and reads from
// the log which command went out. The constructor builds the display itself and connects its
// quickslot signal to the client, so that a dragged gesture is stored.
class AzioniTest : public ToldClientTest {
protected:
    AzioniTest() {
        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
        gc.game_hud->quickslots->assigned.connect(&gc.quickslots, &Quickslots::_on_quickslot_assigned);
        gc.mobile_toggle_window("actions");
        frame();
    }
    Control& cell(int action) { return *gc.azioni_ui->descendant<Button>(fill_text("Azione_%d", action)); }
    std::string sent() {  // the last action's command
        // Takes the log and leaves it empty, so a command is found only once. The prefix is 15
        // characters long, and what follows it is the command.
        for (const std::string& line : std::exchange(log, {}))
            if (const size_t at = line.find("[Azioni] invio "); at != line.npos) return line.substr(at + 15);
        return "";
    }
};

TEST_F(AzioniTest, AClickShowsAFeelingAndADragKeepsItOnAQuickslot) {
    look("actions");
    click(cell(10));
    EXPECT_EQ(sent(), "/joy");
    click(cell(53));
    EXPECT_EQ(sent(), "") << "nobody is there";

    const Button& slot = *gc.game_hud->quickslots->quickslot_buttons[4];
    const Vec2 from = cell(13).on_screen({20, 20}), to = slot.on_screen({20, 20});
    press(from);
    // A first short move turns the press into a drag before the pointer reaches the slot.
    move(from + Vec2(20, 20));
    move(to);
    release(to);
    EXPECT_EQ(gc._quickslot_data[4].type, QuickslotEntry::emotion);
    // Putting the gesture on the slot must not perform it; using slot 4 does.
    EXPECT_EQ(sent(), "");
    gc.quickslots._on_quickslot_used(4);
    EXPECT_EQ(sent(), "/dance1");
}

TEST_F(AzioniTest, MenuOfWordsLeadsToTheSameActions) {
    gc.mobile_toggle_window("emotes");
    frame();
    keep_picture("emotes", draw());
    gc.emote_menu_ui->descendant<Button>("Btn_sad")->press();
    EXPECT_EQ(sent(), "/sad");
    EXPECT_TRUE(gc.emote_menu_ui->esc_premuto());
    EXPECT_FALSE(gc.emote_menu_ui->visible);
}

}  // namespace
