// The bag, as the player uses it.
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Character/worn_items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/uses_bag_items.h"
#include "tests/kit/window_test.h"

namespace {

// Works the bag through real pointer events and notes what it asks for as short texts. The one
// item lies on the second page, five pieces in cell 47, so most tests turn the page first. A click
// on an item goes to an open window that has a use for it, and otherwise takes the item into the
// hand.
class InventoryTest : public GameTest {
protected:
    InventoryTest() {
        log_to_console(false);
        items.use_wanted.connect(&bag, [this](ItemCell cell) { told.push_back(fill_text("use %d", cell.number)); });
        bag.item_dropped.connect(&bag, [this](int slot) { told.push_back(fill_text("drop %d", slot)); });
        // A page holds 45 cells, so this is the third cell of the second page.
        items.put({ItemPlace::bag, 45 + 2}, {.vnum = 401, .count = 5});
        bag.show_window();
        frame();
    }
    // Clicks a cell by its place on the page, five to a row and 42 pixels apart; 20 more lead into
    // the cell. Place 7 is column 2, row 1, at 104, 62. Returns whether the press was used.
    bool point(int shown_as, int button = 1) {
        const Vec2 there = bag.cells->on_screen(Vec2(shown_as % 5, shown_as / 5) * 42.0f + 20.0f);
        const bool used = the_tree.input.pointer({.position = there, .button = button});
        the_tree.input.pointer({.kind = PointerEvent::release, .position = there, .button = button});
        frame();
        return used;
    }

    // Has to be declared before the bag, which is built with it.
    PlayerItems items;
    Layer& layer = root.add<Layer>(1);
    InventoryUI& bag = layer.add<InventoryUI>(items);
    Texts told;
};

TEST_F(InventoryTest, TellsWhatThePlayerWantsOfAnItem) {
    point(2, 3);
    EXPECT_EQ(told, Texts()) << "the item is on the second page";
    bag.set_page(1);
    point(2, 3);
    point(2, 2);
    click(*find_button(*bag.child<PopupMenu>(), "MOB_INV_USE"));
    EXPECT_EQ(told, Texts({"drop 47", "use 47"}));
}

// Stands for a window that takes items from the bag. It ignores the pointer, so clicks pass
// through to the cells; true means that the item has been dealt with.
struct Shop : Control, UsesBagItems {
    Shop() : Control({.pointer = Pointer::ignore}) {}
    std::function<bool(int cell)> sell;
    bool use_from_bag(int cell) override { return sell(cell); }
};

TEST_F(InventoryTest, OthersMayHaveAUseForAClickedItem) {
    auto& shop = layer.add<Shop>();
    // Accepts the first item and refuses the second, so the second click takes the item into the
    // hand.
    shop.sell = [this](int slot) {
        told.push_back(fill_text("sell %d", slot));
        return told.size() < 2;
    };
    bag.set_page(1);
    // An empty cell: the shop must not be asked.
    point(3);
    point(2);
    EXPECT_FALSE(items.in_hand);
    point(2);
    EXPECT_EQ(told, Texts({"sell 47", "sell 47"}));
    EXPECT_TRUE(items.in_hand);
    // With something in the hand, the next click would put it down instead.
    items.in_hand.reset();
    shop.visible = false;
    point(2);
    EXPECT_EQ(told.size(), 2u) << "the shop is closed";
    // Pages end at 7, so 9 is brought back to that.
    bag.set_page(9);
    EXPECT_EQ(bag.current_page, 7);
    EXPECT_TRUE(items.in_hand) << "it can be put on any page";
    bag.hide_window();
    frame();
    EXPECT_FALSE(items.in_hand) << "the next click anywhere would put it there";
}

TEST_F(InventoryTest, KeepsClicksFromTheWorldButNotFromOthers) {
    auto& storage = layer.add<DraggableWindow>(control{.place = top_left({100, 100}), .min_size = {200, 200}});
    int clicks = 0;
    storage.add(button{.pressed = {&storage, [&] { ++clicks; }}});
    auto& display = layer.add<Control>(space{});
    display.add(button{.place = top_left({400, 400}), .min_size = {50, 50}, .pressed = {&display, [&] { ++clicks; }}});
    bag.show_window();
    frame();
    // Nothing stands here, but an open bag still uses the click, so it does not reach the world.
    EXPECT_TRUE(press({50, 50}));
    release({50, 50});
    press({150, 150});
    release({150, 150});
    press({420, 420});  // a quickslot, say
    release({420, 420});
    EXPECT_EQ(clicks, 2);
}

TEST_F(InventoryTest, StandsBetweenMapAndExperienceAndAlwaysFits) {
    // From 1080 to 720 the top falls by 180, half of the lost height, so the distance from the
    // middle stays the same. At 540 that would give 108, but 20 is expected, and at 480 the window
    // starts at the very edge.
    const struct {
        Vec2 screen_size;
        float top;
    } cases[] = {{{1920, 1080}, 378}, {{1280, 720}, 198}, {{960, 540}, 20}, {{800, 480}, 0}};
    for (const auto& [size, top] : cases) {
        screen.size = size;
        frame();
        EXPECT_EQ(bag.child<Panel>()->on_screen(), Vec2(size.x - bag.width(), top));
    }
}

TEST_F(InventoryTest, FingersSeeWhatIsWornAndSplitByTheMenu) {
    // Set before the second bag is built, so that it is made for fingers. With the clock stopped,
    // only frame() moves time on.
    platform.mobile = true;
    stop_clock();
    auto& touched = layer.add<InventoryUI>(items);
    items.put({ItemPlace::worn, 4}, {.vnum = 19});
    items.put({ItemPlace::bag, 0}, {.vnum = 401, .count = 5});
    bag.hide_window();
    touched.show_window();
    frame();
    auto& worn = *touched.descendant<WornItems>();
    const auto tap_twice = [&](double pause) {
        worn.click(4);
        frame(pause);
        worn.click(4);
        // A whole second passes, so the next pair of taps does not join this one.
        frame(1);
    };
    told.clear();
    tap_twice(0.5);
    EXPECT_EQ(told, Texts()) << "too late";
    tap_twice(0.25);
    EXPECT_EQ(told, Texts({"use 4"}));

    touched.cells->pressed_otherwise.emit(0, 2);
    frame();
    click(*find_button(*touched.child<PopupMenu>(), "MOB_INV_SPLIT"));
    frame();
    // Enter accepts the amount suggested, which is half of the five, rounded down to 2.
    the_tree.input.key({.key = Key::enter});
    frame();
    // Stops the test here if the hand is empty, as the next line reads from it.
    ASSERT_TRUE(items.in_hand);
    EXPECT_EQ(items.in_hand->count, 2);
}

}  // namespace
