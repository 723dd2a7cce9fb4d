// Bag and storage side by side, and an offer that takes things from them.
#include "src/UI/Kit/item_grid.h"

#include "src/Services/asset_registry.h"
#include "tests/kit/content_test.h"
#include "tests/kit/window_test.h"

namespace {

// Clicks and drags items between grids and checks which cell is meant and what move is asked for.
// The grids follow one PlayerItems, which also holds what is in hand, so an item picked up in one
// can be put down in another. Nothing moves by itself here: the handlers only write each wish down
// as a sentence, and told() hands these out and clears them. Tests change the items with put() and
// remove(), also in the middle of a drag, to see that a wish for something gone is dropped.
constexpr int POTION = 401, SWORD = 19, SPEAR = 20;  // one, two and three cells tall
constexpr ItemPlace BAG = ItemPlace::bag, STORAGE = ItemPlace::storage;

class ItemGridTest : public ContentTest {
protected:
    ItemGridTest() {
        // Gives the heights before the registry is added; the potion names none and takes one
        // cell.
        put("Assets/Data/item_proto.json", R"({"19": {"size": 2}, "20": {"size": 3}, "401": {}})");
        the_tree.add_services<AssetRegistry>();
        bag.follow(items, BAG);
        storage.follow(items, STORAGE);
        // The signal belongs to the items and not to a grid, so one connection hears the moves
        // from both.
        items.move_wanted.connect(&bag, [this](const CarriedItem& item, ItemCell to) {
            const auto place = [](ItemCell cell) { return cell.place == BAG ? "bag" : "storage"; };
            tell("%d of %s %d to %s %d", item.count, place(item.from), item.from.number, place(to), to.number);
        });
        items.given_to_world.connect(&bag, [this](const CarriedItem& item, Vec2 point) {
            tell("%d of %d given away at %d", item.count, item.from.number, point.x);
        });
        frame();
    }
    template <class... Values> void tell(const std::string& pattern, Values... values) {
        _told.push_back(fill_text(pattern, values...));
    }
    Texts told() { return std::exchange(_told, {}); }  // since the last call

    // Takes the place on the visible page, not the cell's number. 12 is column 2 and row 2, so its
    // point is 2 * 42 + 20 = 104 from the grid's corner on both axes.
    static Vec2 middle(const ItemGrid& grid, int shown_as) {
        return grid.on_screen(Vec2(shown_as % 5, shown_as / 5) * 42.0f + 20.0f);
    }
    void click(Vec2 point) {
        press(point);
        release(point);
    }
    void drag(Vec2 from, Vec2 to) {
        press(from);
        move(to);
        release(to);
    }
    ItemGrid& add_grid(float x, item_grid options) {
        options.place = top_left({x, 100});
        // Makes 45 cells to a page, which is why tests turn to the second one with first = 45.
        options.columns = 5, options.rows = 9;
        return layer.add(std::move(options));
    }

    PlayerItems items;
    Layer& layer = root.add<Layer>(1);
    ItemGrid& bag = add_grid(0, {});
    ItemGrid& storage = add_grid(300, {});
    Texts _told;
};

TEST_F(ItemGridTest, TallItemsCoverTheCellsBelow) {
    int pressed = -1;
    bag.pressed.connect(&bag, [&](int cell) { pressed = cell; });
    const auto owner_of = [&](int shown_as) {
        click(middle(bag, shown_as));
        return pressed;
    };
    // Three cells from 2 downwards are 2, 7 and 12, as each row adds 5; 17 is free again.
    items.put({BAG, 2}, {.vnum = SPEAR});
    EXPECT_EQ(owner_of(12), 2);
    EXPECT_EQ(owner_of(17), 17);
    items.put({BAG, 7}, {.vnum = SWORD});
    EXPECT_EQ(owner_of(12), 7) << "the nearer one lies above";

    // Place 35 is in the last row but one, so only two of the three cells fit and 40 is the lower
    // one. Place 41 is in the last row and covers only itself.
    items.put({BAG, 45 + 35}, {.vnum = SPEAR});
    items.put({BAG, 45 + 41}, {.vnum = SPEAR});
    bag.first = 45;
    EXPECT_EQ(owner_of(40), 45 + 35) << "it ends where the page does";
    EXPECT_EQ(owner_of(41), 45 + 41);
    EXPECT_EQ(owner_of(2), 45 + 2) << "what lies on another page covers nothing";
}

TEST_F(ItemGridTest, AClickPicksUpAndTheNextPutsDown) {
    items.put({BAG, 7}, {.vnum = SWORD});
    items.put({STORAGE, 50}, {.vnum = POTION, .count = 8});
    // 12 is the sword's lower half and picks it up; the click on its own cell puts it back.
    click(middle(bag, 12));
    click(middle(bag, 7));
    click(middle(bag, 7));
    bag.first = 45;
    // The last row has no room below for a sword of two cells. Nothing is asked for and the hand
    // is empty again, so the next click on cell 7 picks it up anew.
    click(middle(bag, 40));
    EXPECT_EQ(told(), Texts()) << "it was put back, and doesn't fit into the last row";

    bag.first = 0;
    click(middle(bag, 7));
    bag.first = 45;
    click(middle(bag, 35));
    storage.first = 45;
    // Place 5 on the second page is cell 50, and place 0 of the bag is cell 45.
    click(middle(storage, 5));
    click(middle(bag, 0));
    EXPECT_EQ(told(), Texts({"1 of bag 7 to bag 80", "8 of storage 50 to bag 45"}));

    click(middle(storage, 5));
    items.remove({STORAGE, 50});
    click(middle(bag, 0));
    EXPECT_EQ(told(), Texts()) << "it is gone";
}

TEST_F(ItemGridTest, ShiftTakesAPartOfAStack) {
    items.put({BAG, 0}, {.vnum = POTION, .count = 8});
    // Shift only has to be held during the click, which then asks for an amount instead of picking
    // up the whole stack.
    the_tree.input.key({.key = Key::shift});
    click(middle(bag, 0));
    the_tree.input.key({.key = Key::shift, .pressed = false});
    frame();
    LineEdit* amount = bag.descendant<LineEdit>();
    ASSERT_TRUE(amount);
    // Half of the 8 is proposed.
    EXPECT_EQ(amount->text, "4");
    amount->text = "3";
    the_tree.input.key({.key = Key::enter});
    frame();
    click(middle(storage, 1));
    EXPECT_EQ(told(), Texts({"3 of bag 0 to storage 1"}));
}

TEST_F(ItemGridTest, ThingsAreDraggedToOtherWindowsAndIntoTheWorld) {
    items.put({BAG, 0}, {.vnum = POTION, .count = 8});
    drag(middle(bag, 0), middle(storage, 3));
    // No window lies under this point, so the potions are offered to the world. They stay in the
    // bag, as the handler only writes it down.
    drag(middle(bag, 0), {900, 50});
    drag(middle(bag, 0), middle(bag, 0) + Vec2(3, 0));
    EXPECT_EQ(told(), Texts({"8 of bag 0 to storage 3", "8 of 0 given away at 900"}));
    EXPECT_TRUE(items.in_hand) << "such a short way is a click";
    items.in_hand.reset();

    // A grid with this callback is told what was dropped on it and where, and no move is asked
    // for.
    auto& offer = add_grid(600, {.received = {&bag, [this](int cell, const CarriedItem& item) {
                                                  tell("offered %d at %d", item.from.number, cell);
                                              }}});
    layer.add(button{.place = top_left({900, 300}), .min_size = {50, 50}});
    frame();
    drag(middle(bag, 0), middle(offer, 6));
    // The button lies under this point, so the drop isn't one into the world and nothing is told.
    drag(middle(bag, 0), {920, 320});
    EXPECT_EQ(told(), Texts({"offered 0 at 6"}));

    press(middle(bag, 0));
    move(middle(storage, 3));
    items.remove({BAG, 0});
    release(middle(storage, 3));
    EXPECT_EQ(told(), Texts()) << "it was taken from him on the way";

    items.put({STORAGE, 0}, {.vnum = POTION});
    press(middle(storage, 0));
    move(middle(bag, 3));
    storage.put_back();
    release(middle(bag, 3));
    EXPECT_EQ(told(), Texts()) << "the storage has closed";
}

TEST_F(ItemGridTest, AFingerTremblesAndRests) {
    platform.mobile = true;
    items.put({BAG, 0}, {.vnum = POTION});
    bag.pressed_otherwise.connect(&bag, [this](int cell, int button) { tell("button %d on %d", button, cell); });
    const Vec2 there = middle(bag, 0);
    // On a phone 14 still counts as a click, and 14.5 is the beginning of a drag.
    drag(there, there + Vec2(14, 0));
    EXPECT_TRUE(std::exchange(items.in_hand, std::nullopt)) << "that was a click";
    press(there);
    move(there + Vec2(14.5f, 0));
    EXPECT_TRUE(screen.dragged);
    release(there);

    press(there);
    // Resting for half a second acts as another button, here told as 0, and the release that
    // follows must not pick the item up.
    pass(0.5);
    release(there);
    EXPECT_EQ(told(), Texts({"button 0 on 0"}));
    EXPECT_FALSE(items.in_hand) << "his finger only leaves";
}

// Only a mouse can stay on it.
TEST_F(ItemGridTest, ATapTellsForAWhileWhatSomebodyOffers) {
    platform.mobile = true;
    the_tree.add_services<TooltipManager>();
    auto& offer = add_grid(600, {});
    const ItemRecord sword = {.vnum = SWORD};
    offer.show(0, &sword);
    frame();
    const auto tells = [] { return is_shown(service<TooltipManager>()->child<Control>("TooltipPanel")); };
    const Vec2 there = middle(offer, 0);
    for (const auto kind : {TouchEvent::press, TouchEvent::release}) {
        the_tree.input.touch({.kind = kind, .position = there});
        frame();
    }
    // The tooltip still stands after 2 s and has gone after 3.5 s, although no pointer has left
    // the cell.
    pass(2);
    EXPECT_TRUE(tells());
    pass(1.5);
    EXPECT_FALSE(tells());
}

}  // namespace
