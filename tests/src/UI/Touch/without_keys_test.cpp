// What has a key on a desktop, and no button of its own among the controls for fingers.
#include "src/UI/Kit/draggable_window.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/UI/Touch/mobile_hud.h"
#include "src/UI/Trade/item_shop_ui.h"
#include "src/World/Player/player.h"
#include "tests/kit/client_test.h"

namespace {

class WithoutKeysTest : public ClientTest {
protected:
    WithoutKeysTest() {
        platform.arguments = {"--touch-ui"};
        enter_game();
    }
    int open_windows() const {
        return int(std::ranges::count_if(gc.ui_container.children<DraggableWindow>(), is_shown));
    }
};

TEST_F(WithoutKeysTest, TheMenuLeadsToWindowsAndACrossOutOfThem) {
    for (const char* id : {"quests", "shamano", "dragon_souls", "belt", "wedding"}) {
        SCOPED_TRACE(id);
        gc.mobile_toggle_window("menu");
        frame();
        press_button(id);
        frame();
        EXPECT_FALSE(is_shown(gc.mobile_hud->_finestra_attiva));
        EXPECT_EQ(open_windows(), 1);
        press_button("Chiudi");
        EXPECT_EQ(open_windows(), 0);
    }
}

// It has no room beside the buttons for windows, so it hides them.
TEST_F(WithoutKeysTest, TheItemMallIsAsLargeAsTheScreenAllows) {
    gc.mobile_toggle_window("itemshop");
    until([&] { return is_shown(gc.item_shop_ui); });
    frame();
    frame();
    EXPECT_GT(*gc.item_shop_ui->scale, 1.05f);
    EXPECT_GE(gc.item_shop_ui->on_screen().x, 0);
    EXPECT_LE(gc.item_shop_ui->on_screen(gc.item_shop_ui->size()).x, screen.size.x);
}

TEST_F(WithoutKeysTest, OneButtonCallsTheHorseAndLeavesIt) {
    gc.mobile_controls->_trigger("ride");
    until([&] { return bool(gc.player()->_mount_node); });
    gc.mobile_controls->_trigger("ride");
    until([&] { return !gc.player()->_mount_node; });
}

}  // namespace
