// The windows that change the bonuses of items, told what the server would say.
#include "practice/service/say.h"
#include "src/Chat/testi_gioco.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Workshops/attr67_ui.h"
#include "src/UI/Workshops/switchbot_ui.h"
#include "tests/kit/told_client_test.h"

namespace {

// Two windows are fed messages as the server would send them: one where the player names the
// bonuses he wants and starts or stops a cell, and one that takes items with five or six bonuses.
// The fixtures share helpers that fill item cells, find buttons and answer questions. A test puts
// items or tells messages, works the controls, then reads the window, the state kept in gc and the
// log of what was sent. The helpers draw a frame after each change, so that the window has caught
// up before it is read.
constexpr int SWORD = 40, ARMOUR = 200, CAP = 300;

class ItemBonusesTest : public ToldClientTest {
protected:
    ItemBonusesTest() { screen.size = {800, 720}; }
    Button* button(std::string_view name_or_text) { return find_button(gc.ui_container, name_or_text); }
    // A question must be open, as the pointer is used unchecked. Answers count from 0.
    void answer(size_t number) {
        gc.ui_container.descendant<Question>()->answer(number);
        frame();
    }
    // Bonuses get the types 1 to the given number, each worth 10, so 3 gives {1,10}, {2,10} and
    // {3,10}, and 0 gives none. The tests mostly care how many there are.
    void put(ItemPlace place, int cell, int vnum, int bonuses) {
        ItemRecord item = {.vnum = vnum};
        for (int type = 1; type <= bonuses; ++type) item.attrs.push_back({type, 10});
        gc.items.put({place, cell}, item);
        frame();
    }
};

class SwitchbotTest : public ItemBonusesTest {
protected:
    SwitchbotTest() {
        // Weapons get bonus 5 up to 12 and bonus 3 up to 20; body armour gets bonus 1 up to 2000. Two bytes too many.
        tell(GC_SWITCHBOT, u32(0), u8(2), u8(0), set(0, 5, 12), set(0, 3, 20), set(1, 1, 2000), u16(0));
        window(gc, gc.switchbot_ui).show_window();
    }
    // One record is nine bytes: 1 for the set, 4 for the type and 4 for the highest value. The two
    // bytes left over in the constructor are thus too few for another record.
    static Bytes set(int number, int type, int highest) { return packet_of(u8(number), u32(type), u32(highest)); }
    // Of all cells only one runs, and wants a bonus in its first way.
    void tell_cells(int running, ItemBonus wanted, size_t missing = 0) {
        Bytes flags(12), wishes(180);
        flags[size_t(running)] = 1;
        // Each cell owns 30 bytes of wishes, as type and value by turns, so cell 1 writes bytes 30
        // and 31. The 180 bytes are enough for six cells, which makes 5 the highest number to
        // pass.
        wishes[size_t(running) * 30] = u8(wanted.type);
        wishes[size_t(running) * 30 + 1] = u8(wanted.value);
        // Shortens the message at its end. After the two single bytes come 4 + 12 + 24 + 180 = 220
        // bytes, so one missing leaves 219.
        wishes.resize(wishes.size() - missing);
        tell(GC_SWITCHBOT, u32(0), u8(0), u8(0), u32(0), flags, zeros<24>, wishes);
    }
    std::vector<std::string> rows() {
        std::vector<std::string> shown;
        // Hidden rows stay in the tree, so they have to be left out here.
        for (const LineEdit* field : gc.switchbot_ui->descendants<LineEdit>())
            if (is_shown(field->around())) shown.push_back(*field->around()->descendant<Label>()->text);
        return shown;
    }
    // Counts hidden fields too, unlike rows(), and needs a row that exists.
    LineEdit& value(size_t row) { return *gc.switchbot_ui->descendants<LineEdit>()[row]; }
};

TEST_F(SwitchbotTest, WantsOnlyWhatTheItemCanGet) {
    EXPECT_TRUE(button(testo("SWITCHBOT_START"))->disabled);
    EXPECT_TRUE(rows().empty());
    put(ItemPlace::switchbot, 0, SWORD, 3);
    // There is a row for each bonus the sword has, not for each bonus it could get.
    EXPECT_EQ(rows(), std::vector<std::string>(3, testo("SWITCHBOT_EMPTY_ATTR")));
    EXPECT_TRUE(button(testo("SWITCHBOT_START"))->disabled);

    button("?")->press();
    frame();
    look("switchbot_choice");
    // The server named type 5 before type 3, yet answer 0 is type 3, with its highest value of 20
    // filled in.
    answer(0);  // the lower type comes first
    EXPECT_EQ(rows()[0], TestiGioco::bonus(3, 20));
    // Each entry goes on from what the one before left. 99 is cut to the highest value, 20, and
    // the unreadable texts after it still give 20. Only the upper end is limited, so -4 stays.
    for (const auto& [typed, kept] : {std::pair("7", 7), {"99", 20}, {"x", 20}, {"", 20}, {"-4", -4}}) {
        value(0).changed.emit(typed);
        EXPECT_EQ(gc.switchbot.cells[0].wanted[0][0], (ItemBonus{3, kept})) << typed;
    }
    // The first row now bears the name of its bonus, so this finds the next row that is still
    // open.
    button("?")->press();
    frame();
    // Type 3 is no longer offered, which leaves type 5 and the button for no.
    EXPECT_EQ(gc.ui_container.descendant<Question>()->descendants<Button>().size(), 2u) << "one is taken";
    answer(0);
    look("switchbot");
    button(testo("SWITCHBOT_START"))->press();
    EXPECT_TRUE(logged("CG_SWITCHBOT sub=0 slot=0 attrs=30"));
}

TEST_F(SwitchbotTest, WritesOnWhileAnotherItemIsDrawn) {
    put(ItemPlace::switchbot, 0, SWORD, 3);
    // Writing to the state draws nothing by itself; the row shows the 9 once the slot is selected.
    gc.switchbot.cells[0].wanted[0][0] = {3, 9};
    gc.switchbot_ui->select_slot(0);
    value(0).text = "";  // he is about to write another number
    // A change in cell 1 must not refill the fields of the selected cell 0, or half-typed numbers
    // would be lost. A change in cell 0 itself does refill them, from the wish that is kept.
    put(ItemPlace::switchbot, 1, SWORD, 5);
    EXPECT_EQ(*value(0).text, "");
    put(ItemPlace::switchbot, 0, SWORD, 3);
    EXPECT_EQ(*value(0).text, "9");
}

TEST_F(SwitchbotTest, ShowsWhatTheServerSaysLast) {
    for (const int cell : {0, 1, 5}) put(ItemPlace::switchbot, cell, SWORD, 5);
    gc.switchbot.cells[1].wanted[0][0] = {3, 9};
    // A message of the wrong length is dropped as a whole, so cell 1 does not start to run.
    tell_cells(1, {5, 11}, 1);
    EXPECT_TRUE(logged("GC_SWITCHBOT UPDATE: 219 byte invece di 220, ignorato"));
    EXPECT_FALSE(gc.switchbot.cells[1].runs);
    tell_cells(1, {5, 11});
    // The wishes live in gc.switchbot and not in the window, so a window made afresh shows them
    // again.
    gc.switchbot_ui->free();  // the player comes to another map
    frame();
    window(gc, gc.switchbot_ui).show_window();
    gc.switchbot_ui->select_slot(1);
    frame();
    look("switchbot_runs");
    EXPECT_EQ(rows()[0], TestiGioco::bonus(5, 11));
    EXPECT_TRUE(button("?")->disabled);
    gc.switchbot_ui->set_active(true);
    EXPECT_FALSE(logged("CG_SWITCHBOT")) << "it runs already";
    gc.switchbot_ui->descendant<ItemGrid>()->click(1);
    EXPECT_FALSE(logged("CG_ITEM_USE")) << "nothing is taken out meanwhile";
    gc.switchbot_ui->set_active(false);
    EXPECT_TRUE(logged("CG_SWITCHBOT sub=1 slot=1"));
}

TEST_F(SwitchbotTest, ItemKeepsItsKindWhileItsBonusesChange) {
    // Tells new bonuses for a cell, always naming CAP as the item, and returns a copy of what the
    // cell then holds. The value is a signed number of two bytes, hence -7.
    const auto draw = [&](int cell) {
        tell(GC_SWITCHBOT, u32(0), u8(1), u8(0), u8(cell), u32(CAP), u32(1), zeros<32>, u8(4), i16(-7), zeros<42>);
        return *gc.items.at({ItemPlace::switchbot, cell});
    };
    put(ItemPlace::switchbot, 2, SWORD, 5);
    // A filled cell takes over the bonuses and keeps its own kind; only the empty cell 3 becomes
    // the CAP that the message names.
    EXPECT_EQ(draw(2).vnum, SWORD);
    EXPECT_EQ(draw(2).attrs[0], (ItemBonus{4, -7}));
    EXPECT_EQ(draw(3).vnum, CAP);

    gc.switchbot.cells[2].wanted[1][4] = {3, 9};
    // Emptying the cell drops its wishes, so the next item put there does not inherit them.
    hear(practice::say::cell(2, nullptr, practice::Window(11)));
    EXPECT_FALSE(gc.switchbot.cells[2].wants_anything()) << "that was meant for the sword";
}

TEST_F(SwitchbotTest, SetsFollowTheKindOfItem) {
    auto& kinds = service<AssetRegistry>()->item_proto;
    // A set of -1 means that the switchbot has no bonuses for this kind. A subtype may also come
    // as a number in text, as "2" does.
    const struct {
        const char *type, *subtype;
        int set;
    } cases[] = {
        {"ITEM_WEAPON", "WEAPON_SWORD", 0},
        {"ITEM_WEAPON", "WEAPON_ARROW", -1},
        {"ITEM_NEW_RINGS", "", 11},
        {"ITEM_ARMOR", "ARMOR_PENDANT", 13},
        {"ITEM_ARMOR", "ARMOR_GLOVE", -1},
        {"ITEM_ARMOR", "2", 6},
        {"ITEM_COSTUME", "COSTUME_HAIR", 5},
        {"ITEM_COSTUME", "COSTUME_MOUNT_SKIN", -1},
        {"ITEM_USE", "USE_POTION", -1},
    };
    for (const auto& [type, subtype, set] : cases) {
        kinds[1] = {.type = type, .subtype = subtype};
        EXPECT_EQ(bonus_set_of(1), set) << type << " " << subtype;
    }
}

// ---- A sixth and a seventh ----

class Attr67Test : public ItemBonusesTest {
protected:
    // The first message makes the window, so that its source of the player's place can be
    // replaced. It is then hidden and opened again, so that it opens with the place held in at.
    // Bag cells 4 to 7 each hold armour with as many bonuses as the cell's number.
    Attr67Test() {
        tell(GC_OPEN_67_ATTR);
        gc.attr67_ui->place_of_player = [this] { return std::optional(at); };
        gc.attr67_ui->hide_window();
        tell(GC_OPEN_67_ATTR);
        for (int bonuses = 4; bonuses <= 7; ++bonuses) put(ItemPlace::bag, bonuses, ARMOUR, bonuses);
        put(ItemPlace::bag, 20, 72068, 0);
    }
    // Gives the first visible label with a percent sign, or an empty text if there is none.
    std::string total() {
        for (const Label* label : gc.attr67_ui->descendants<Label>())
            if (label->text->find('%') != std::string::npos && is_shown(label)) return *label->text;
        return "";
    }
    std::string chance(double percent) { return formatta("ATTR_6TH_7TH_TOTAL_SUCCESS_PERCENT", percent); }
    Vec2 at = {10, 10};
};

TEST_F(Attr67Test, TakesWhatHasFiveOrSixBonuses) {
    Attr67UI& ui = *gc.attr67_ui;
    ItemGrid& cell = *ui.descendant<ItemGrid>();
    cell.click(0);
    frame();
    look("sixth_bonus_choice");
    EXPECT_EQ(gc.ui_container.descendant<Question>()->descendants<Button>().size(), 3u) << "two, and no";
    // Only the armour in cells 5 and 6 is offered, so answer 1 is the one with six bonuses.
    answer(1);
    EXPECT_EQ(cell.at(0)->attrs.size(), 6u);

    // One material is there from the start and ten are the most, so twelve more clicks stop at 10.
    // At 2 percent each that makes 20.
    for (int more = 0; more < 12; ++more) ui.click_material(true);
    EXPECT_EQ(total(), chance(20));
    ui.descendants<ItemGrid>()[2]->click(0);
    frame();
    answer(0);
    for (int more = 0; more < 7; ++more) ui.click_support(true);
    // Supports stop at 5 and add 500 to the 20 of the materials.
    EXPECT_EQ(total(), chance(520));
    look("sixth_bonus");
    tell(GC_OPEN_67_ATTR);
    EXPECT_EQ(total(), chance(520)) << "it was open already";
    ui.click_attr_add();
    EXPECT_TRUE(logged("CG_67_ATTR materiali=10 supporti=5 cella_supporto=20 cella=6"));
}

TEST_F(Attr67Test, NeverNamesAnotherItemThanItShows) {
    Attr67UI& ui = *gc.attr67_ui;
    ui.click_attr_add();
    ui._metti_oggetto(5);
    // The cell now holds a sword instead of the armour that was chosen. Sending its number would
    // name the wrong item, so nothing goes out until it is chosen again.
    put(ItemPlace::bag, 5, SWORD, 5);
    ui.click_attr_add();
    EXPECT_FALSE(logged("CG_67_ATTR"));
    ui._metti_oggetto(5);
    ui.click_attr_add();
    EXPECT_TRUE(logged("CG_67_ATTR materiali=1 supporti=0 cella_supporto=-1 cella=5"));

    static_cast<DropTarget&>(*ui.descendants<ItemGrid>()[2]).drop(CarriedItem{{ItemPlace::bag, 20}}, {5, 5});
    ui.click_attr_add();
    EXPECT_TRUE(logged("supporti=1 cella_supporto=20 cella=5"));
    // Messages from the earlier clicks would otherwise match the check below.
    GameTest::log.clear();
    put(ItemPlace::bag, 20, 72064, 0);
    ui.click_attr_add();
    EXPECT_FALSE(logged("CG_67_ATTR"));
    // The changed support is taken out of the sum, which falls back to the 2 percent of one
    // material.
    EXPECT_EQ(total(), chance(2)) << "he sees it first";
}

TEST_F(Attr67Test, ClosesWhenThePlayerWalksAway) {
    // Each axis is measured by itself and 5 is still near enough: from {10, 10} this is 5 away on
    // both, though about 7.07 in a straight line. A step to 15.01 on one axis closes the window.
    at = {15, 5};
    frame();
    EXPECT_TRUE(gc.attr67_ui->visible);
    at = {10, 15.01f};
    frame();
    EXPECT_FALSE(gc.attr67_ui->visible);
    EXPECT_TRUE(logged("CG_CLOSE_67_ATTR"));
}

}  // namespace
