// What the character wears and has in his belt, in windows of their own.
#include "src/UI/Character/belt_ui.h"
#include "src/UI/Character/equipment_ui.h"
#include "src/UI/Character/worn_items.h"
#include "tests/kit/told_client_test.h"

namespace {

// Tries the windows of worn items and of the belt, and notes each cell the client wants used. Belt
// items arrive as packets, the others are put straight into the player's items. In both windows a
// press only asks for the use; the item stays until the server says otherwise.
class WornThingsTest : public ToldClientTest {
protected:
    WornThingsTest() {
        gc.items.use_wanted.connect(&gc, [this](ItemCell cell) { used.push_back(cell); });
    }
    // Tells what a belt cell holds now. The zeros fill the fields between the count and the name.
    void update(u16 cell, u32 count) {
        constexpr u8 BELT = 13;
        tell(GC_ITEM_UPDATE, BELT, cell, count, zeros<98>, fixed_text<51>("Miele"));
    }

    EquipmentUI& equipment = window(gc, gc.equipment_ui);
    BeltUI& belt = window(gc, gc.belt_ui);
    std::vector<ItemCell> used;
};

TEST_F(WornThingsTest, TheRightButtonTakesOffAndARestingFingerDoesNot) {
    constexpr int RIGHT = 2, SHIELD = int(WearSlot::SHIELD);
    const auto& worn = *equipment.descendant<WornItems>();
    gc.items.put({ItemPlace::worn, SHIELD}, {.vnum = 320});
    gc.items.put({ItemPlace::worn, 12}, {.vnum = 401});  // has no place of its own
    // A resting finger arrives by the same signal as the right button, so the window has to tell
    // the two apart.
    worn.pressed_otherwise.emit(SHIELD, FINGER_RESTS);
    EXPECT_TRUE(used.empty());
    worn.pressed_otherwise.emit(SHIELD, RIGHT);
    EXPECT_EQ(used, (std::vector<ItemCell>{{ItemPlace::worn, SHIELD}}));
}

TEST_F(WornThingsTest, OneClickUsesWhatIsInTheBelt) {
    ItemGrid& cells = *belt.descendant<ItemGrid>();
    update(5, 3);
    // A count of 0 means an empty cell.
    update(6, 0);
    ASSERT_TRUE(cells.at(5));
    EXPECT_EQ(cells.at(5)->name, "Miele");
    gc.items.put({ItemPlace::bag, 0}, {.vnum = 401});
    gc.items.in_hand = CarriedItem{{ItemPlace::bag, 0}};
    // With an item in the hand, a click on a full cell still uses what lies there, and one on an
    // empty cell does nothing.
    cells.click(5);
    cells.click(6);
    EXPECT_TRUE(gc.items.in_hand) << "nothing can be put there";
    EXPECT_EQ(used, (std::vector<ItemCell>{{ItemPlace::belt, 5}}));
    update(5, 0);
    EXPECT_FALSE(cells.at(5)) << "used up";
}

}  // namespace
