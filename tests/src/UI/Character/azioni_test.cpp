// Gestures: by a click, from a quickslot, and by their words.
#include "src/Chat/testi_gioco.h"
#include "src/Client/game_client.h"
#include "src/Client/quickslots.h"
#include "src/Services/locale.h"
#include "src/UI/Character/azioni_ui.h"
#include "src/UI/Character/emote_menu_ui.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/quickslot_bar.h"
#include "tests/kit/picture_test.h"
#include "tests/kit/practice_content.h"

namespace {

class AzioniTest : public PictureTest {
    PracticeContent _content;

protected:
    AzioniTest() {
        the_tree.add_services<Locale>();
        frame();
        for (Control* screen_before : gc.ui_container.children<Control>()) screen_before->free();
        gc.game_hud = gc.ui_container.add<GameHUD>(gc);
        gc.game_hud->quickslots->assigned.connect(&gc.quickslots, &Quickslots::_on_quickslot_assigned);
        gc.mobile_toggle_window("actions");
        frame();
    }
    Control& cell(int action) { return *gc.azioni_ui->descendant<Button>(fill_text("Azione_%d", action)); }
    std::string sent() {  // the last action's command
        for (const std::string& line : std::exchange(log, {}))
            if (const size_t at = line.find("[Azioni] invio "); at != line.npos) return line.substr(at + 15);
        return "";
    }

    GameClient& gc = root.add<GameClient>();
};

TEST_F(AzioniTest, AClickShowsAFeelingAndADragKeepsItOnAQuickslot) {
    draw();
    wait_for_pictures();
    frame();
    keep_picture("actions", draw());
    click(cell(10));
    EXPECT_EQ(sent(), "/joy");
    click(cell(53));
    EXPECT_EQ(sent(), "") << "nobody is there";

    const Button& slot = *gc.game_hud->quickslots->quickslot_buttons[4];
    const Vec2 from = cell(13).on_screen({20, 20}), to = slot.on_screen({20, 20});
    press(from);
    move(from + Vec2(20, 20));
    move(to);
    release(to);
    EXPECT_EQ(gc._quickslot_data[4].type, QuickslotEntry::emotion);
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
