// The windows of people who make something of the player's things, as the server opens and fills them.
#include "practice/service/say.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/item_requests.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/pager.h"
#include "src/UI/Workshops/chest_drop_ui.h"
#include "src/UI/Workshops/cube_ui.h"
#include "src/UI/Workshops/dragon_soul_ui.h"
#include "src/UI/Workshops/refine_ui.h"
#include "src/UI/Workshops/sash_ui.h"
#include "tests/kit/told_client_test.h"

using namespace practice;

namespace {

// Feeds the workshop windows with the packets that open, fill and close them, and checks what they
// show and what they send back. The windows for refining, chests, cubes, sashes and dragon souls
// are each driven through gc, either by hear() with a packet from say or by a direct call. Buttons
// are looked up by name or text in the whole interface, so a missing button is itself a result.
// Items are put into gc.items by hand, as no server is there to move them.
class WorkshopWindowsTest : public ToldClientTest {
protected:
    WorkshopWindowsTest() { screen.size = {800, 720}; }
    Button* button(std::string_view name_or_text) { return find_button(gc.ui_container, name_or_text); }
    bool shows(std::string_view text) { return shows_text(gc.ui_container, text); }
};

TEST_F(WorkshopWindowsTest, RefiningShowsAPageForEachOffer) {
    gc.items.put({ItemPlace::bag, 7}, {.vnum = 510, .count = 3});
    gc.items.put({ItemPlace::materials, 0}, {.vnum = 503, .count = 1});
    // The end of a list opens the window only if offers came before it.
    hear(say::refinements_end());
    EXPECT_FALSE(gc.refine_ui && gc.refine_ui->visible) << "without an offer";
    const Recipe usual = {.makes = 109, .chance = 40, .cost = 2800, .needs = {{510, 2}, {503, 3}}};
    // Begins a new list; the offers that follow are gathered until refinements_end() shows them.
    hear(say::no_refinements());
    hear(say::refinement(4, 108, usual, 0));
    hear(say::refinement(4, 108, {.makes = 109, .chance = 70, .cost = 8400, .needs = {{510, 5}}}, 1));
    hear(say::refinements_end());
    look("refining");
    EXPECT_EQ(gc.refine_ui->pagina(), std::pair(1, 2));
    EXPECT_TRUE(shows("1/2"));
    EXPECT_FALSE(button("Nav_first_prev"));

    button("Nav_next")->press();
    frame();
    EXPECT_TRUE(shows("2/2"));
    EXPECT_FALSE(button("Nav_next"));
    gc.refine_ui->_on_confirm();
    // Pages count from 1 but the offers sent back count from 0, so page 2 answers with index=1.
    EXPECT_TRUE(logged("Refine confirmed: pos=4 type=0 storage=1 index=1"));
    gc.refine_ui->esc_premuto();
    EXPECT_FALSE(gc.refine_ui->visible);
}

TEST_F(WorkshopWindowsTest, RefiningCountsMaterialsWhenItOpens) {
    const Recipe recipe = {.makes = 109, .chance = 40, .cost = 2800, .needs = {{510, 2}}};
    // The second run of the first material's text is the number owned, in brackets.
    const auto counted = [&] { return (*gc.refine_ui->descendant<RichText>()->runs)[1].text; };
    hear(say::no_refinements());
    for (const int number : {0, 1}) hear(say::refinement(4, 108, recipe, number));
    Bytes single = say::refinement(5, 108, recipe, 0);
    // The same bytes under another header are an offer by itself, which opens at once with a
    // single page and must not join the list being gathered.
    single[0] = 95;
    hear(single);
    EXPECT_EQ(gc.refine_ui->pagina().second, 1);
    EXPECT_EQ(counted(), "(0)");
    gc.items.put({ItemPlace::bag, 7}, {.vnum = 510, .count = 3});
    // Both offers came before the three items did, yet they show (3), because owned materials are
    // counted when the window opens and not when an offer arrives.
    hear(say::refinements_end());
    EXPECT_EQ(gc.refine_ui->pagina().second, 2) << "the single offer is none of them";
    EXPECT_EQ(counted(), "(3)");
}

TEST_F(WorkshopWindowsTest, RefiningReturnsToItsPlaceWhenThereIsRoomAgain) {
    RefineUI& ui = window(gc, gc.refine_ui);
    const Vec2 usual = ui.place->offset;
    screen.size = {800, 400};
    ui.show_refine({{.result_vnum = 19}});
    // On a low screen the window moves up. The next opening must start from the usual place again,
    // not from the moved one, or the window would stay too high.
    EXPECT_LT(ui.place->offset.y, usual.y);
    screen.size = {800, 720};
    ui.show_refine({{.result_vnum = 19}});
    EXPECT_EQ(ui.place->offset, usual);
}

TEST_F(WorkshopWindowsTest, RowsAreRedWhenNeitherPlaceHoldsEnough) {
    // Five are needed. The row is fine if either place alone holds five, so 3 and 3 is red
    // although they make six. The number shown is have_kept, or have when have_kept is 0: 10 and 1
    // shows (1), 5 and 0 shows (5).
    const struct {
        int have, kept;
        std::string owned;
        bool enough;
    } cases[] =
        {{3, 3, "(3)", false}, {10, 1, "(1)", true}, {6, 7, "(7)", true}, {5, 0, "(5)", true}, {0, 0, "(0)", false}};
    RefineUI& ui = window(gc, gc.refine_ui);
    for (const auto& [have, kept, owned, enough] : cases) {
        ui.show_refine({{.result_vnum = 19, .materials = {{.vnum = 501, .count = 5, .have = have, .have_kept = kept}}}}
        );
        const TextRuns& runs = ui.descendant<RichText>()->runs;
        EXPECT_EQ(runs[1].text, owned);
        EXPECT_EQ(runs[0].color->r < 0.9f, enough) << have << " and " << kept;
    }
}

TEST_F(WorkshopWindowsTest, ChestShowsWhatItCanHoldAndOpensSeveral) {
    const ItemCell cell = {ItemPlace::bag, 12};
    gc.items.put(cell, {.vnum = 630, .count = 5});
    // Looking into a chest sends /chestdrop, while opening it sends /chest_drop. The checks below
    // depend on that small difference.
    gc.item_requests._on_item_inspected(12);
    EXPECT_TRUE(logged("/chestdrop"));
    ItemKind sack = {.vnum = 630};
    // Thirty-five things with rising counts, from one of 401 to thirty-five of 435, nearly fill
    // the first page.
    for (u32 vnum = 401; vnum < 436; ++vnum) sack.holds[vnum] = vnum - 400;
    for (const u32 tall : {10u, 40u, 100u}) sack.holds[tall] = 1;
    hear(say::chest(sack));
    look("chest");
    const ItemGrid& cells = *gc.chest_ui->descendants<ItemGrid>()[1];
    EXPECT_EQ(cells.at(0)->vnum, 401);
    EXPECT_EQ(cells.at(40)->vnum, 10) << "the first page has no room for tall things";

    hear(say::chest({.vnum = 10, .holds = {{401, 1}}}));  // the answer for another one
    // The button is there only while the contents shown belong to the chest the player inspected.
    EXPECT_FALSE(button(interfaccia("CHEST_DROP_OPEN")));
    hear(say::chest(sack));
    EXPECT_TRUE(button(interfaccia("CHEST_DROP_OPEN"))) << "it is the player's again";
    gc.item_requests._on_item_inspected(12);
    gc.chest_ui->descendant<Slider>()->value = 3;
    int opened = 0;
    gc.chest_ui->apri_scrigni.connect(gc.chest_ui.operator->(), [&](ItemCell, int, int count) { opened = count; });
    // The cell is looked at again when the button is pressed, so a chest that has left the bag
    // since is not asked for.
    gc.items.remove(cell);
    button(interfaccia("CHEST_DROP_OPEN"))->press();
    EXPECT_FALSE(logged("/chest_drop")) << "they are gone";
    gc.items.put(cell, {.vnum = 630, .count = 5});
    gc.item_requests._on_item_inspected(12);
    gc.chest_ui->descendant<Slider>()->value = 3;
    button(interfaccia("CHEST_DROP_OPEN"))->press();
    EXPECT_TRUE(logged("/chest_drop"));
    EXPECT_EQ(opened, 3);
    EXPECT_FALSE(gc.chest_ui->visible);
}

TEST_F(WorkshopWindowsTest, ChestsOfAnyLengthLeaveTheGameRunning) {
    ItemKind bottomless = {.vnum = 630};
    // Far more kinds than the window will lay out, so the number of pages has to be capped.
    for (u32 vnum = 1; vnum <= 20'000; ++vnum) bottomless.holds[vnum] = 1;
    Bytes packet = say::chest(bottomless);
    hear(packet);
    EXPECT_LE(*gc.chest_ui->descendant<Pager>()->pages, 200);
    // The count takes two bytes, the low one first, so 3 and 0 mean three. Only that many entries
    // are read, although the bytes of all the others still follow, and they replace the earlier
    // contents.
    packet[9] = 3, packet[10] = 0;  // it says that there are three
    hear(packet);
    EXPECT_EQ(gc.drop_scrigni[630].size(), 3u);
}

TEST_F(WorkshopWindowsTest, CubeListsRecipesAndCraftsTheChosenOne) {
    hear(say::cube(true));
    EXPECT_TRUE(button(interfaccia("OK"))->disabled);
    hear(say::cube_recipe(0, {.makes = 404, .needs = {{402, 3}}}));
    // A recipe that makes nothing is left out and one told twice is listed once. The list thus has
    // two entries, at 0 and 1, and position 2 is empty.
    hear(say::cube_recipe(1, {.makes = 0}));
    for (int again = 0; again < 2; ++again)
        hear(say::cube_recipe(2, {.makes = 405, .count = 2, .chance = 65, .needs = {{505, 2}, {401, 1}}}));
    gc.cube_ui->show_recipe(2);
    EXPECT_TRUE(button(interfaccia("OK"))->disabled) << "there is no such recipe";
    gc.cube_ui->show_recipe(1);
    look("cube");
    button(interfaccia("OK"))->press();
    // Position 1 in the list is the server's recipe 2. The message must carry the server's number,
    // as the two differ once a recipe is left out.
    EXPECT_TRUE(logged("CG_CUBE_RENEWAL sub=3 index=2 count=1"));
    hear(say::cube(false));
    EXPECT_FALSE(gc.cube_ui->visible);
}

TEST_F(WorkshopWindowsTest, SashPagesKeepWhatLiesOnThem) {
    hear(say::sashes(true));
    hear(say::sash_slot(0, 85001));
    EXPECT_TRUE(button(interfaccia("OK"))->disabled);
    hear(say::sash_slot(1, 85002));
    hear(say::sash_slot(2, 85011));
    look("sashes");
    EXPECT_FALSE(button(interfaccia("OK"))->disabled);
    Tabs& tabs = *gc.sash_ui->descendant<Tabs>();
    // Each page has its own sashes, so OK is off on the empty page and on again after the way
    // back.
    tabs.title(SashUI::ABSORB).press();
    frame();
    EXPECT_TRUE(button(interfaccia("OK"))->disabled);
    tabs.title(SashUI::COMBINE).press();
    frame();
    EXPECT_FALSE(button(interfaccia("OK"))->disabled);
    button(interfaccia("OK"))->press();
    EXPECT_TRUE(logged("CG_SASH sub=4 pos=0"));
    Bytes nothing = say::sash_slot(1, 85002);
    // Zeros in place of the item number empty slot 1, and combining needs both sashes.
    std::fill_n(nothing.begin() + 3, 4, u8(0));
    hear(nothing);
    EXPECT_TRUE(button(interfaccia("OK"))->disabled);
}

TEST_F(WorkshopWindowsTest, SashesOfTheLastVisitAreGone) {
    hear(say::sashes(true));
    for (const int slot : {0, 1, 2}) hear(say::sash_slot(slot, 85001));
    // Closed on the other page on purpose: a new visit must begin on COMBINE with empty slots,
    // whatever the last one left.
    gc.sash_ui->descendant<Tabs>()->title(SashUI::ABSORB).press();
    hear(say::sashes(false));
    hear(say::sashes(true));
    EXPECT_EQ(gc.sash_ui->descendant<Tabs>()->chosen, SashUI::COMBINE);
    EXPECT_TRUE(is_shown(gc.sash_ui));
    for (const int slot : {0, 1, 2}) EXPECT_FALSE(gc.sash_ui->descendant<ItemGrid>()->at(slot)) << slot;
    EXPECT_TRUE(button(interfaccia("OK"))->disabled);
}

TEST_F(WorkshopWindowsTest, SashPagesForgetWhatHasLeftTheBag) {
    hear(say::sashes(true));
    for (const int slot : {0, 1}) {
        gc.items.put({ItemPlace::bag, slot}, {.vnum = 85001 + slot});
        // Taking the sash from the bag tells the window which cell it came from; the server's
        // answer then fills the slot.
        static_cast<UsesBagItems&>(*gc.sash_ui).use_from_bag(slot);
        hear(say::sash_slot(slot, u32(85001 + slot)));
    }
    Tabs& tabs = *gc.sash_ui->descendant<Tabs>();
    const auto look_away_and_back = [&] {
        for (const int page : {SashUI::ABSORB, SashUI::COMBINE}) tabs.title(page).press();
        frame();
    };
    look_away_and_back();
    EXPECT_FALSE(button(interfaccia("OK"))->disabled);
    // The window checks its sashes against the bag when their page is shown again, so one that is
    // gone no longer counts.
    gc.items.remove({ItemPlace::bag, 1});
    look_away_and_back();
    EXPECT_TRUE(button(interfaccia("OK"))->disabled);
}

TEST_F(WorkshopWindowsTest, DragonSoulsAreRefinedByTheirKey) {
    // A page has 36 cells, so this is cell 79, and that number is the key used for refining.
    gc.items.put({ItemPlace::dragon_souls, 2 * 36 + 7}, {.vnum = 522});
    gc.items.put({ItemPlace::dragon_souls, 3}, {.vnum = 520, .count = 7});
    DragonSoulUI& ui = window(gc, gc.dragon_soul_ui);
    ui.show_window();
    look("dragon_souls");
    Tabs& pages = *ui.descendant<Tabs>();
    pages.title(1).press();
    frame();
    // Cell 80 is empty, so no button to refine appears. The lookup still finds the tab, which
    // bears the same text.
    ui.choose_material(80);
    EXPECT_TRUE(button(interfaccia("DO_REFINE"))) << "only as the page's title";
    ui.choose_material(79);
    look("dragon_soul_refining");
    std::vector<int> asked;
    ui.ds_refine_requested.connect(&ui, [&](int key) { asked.push_back(key); });
    // Searching only the column around the second grid keeps the tab with the same text out of the
    // way.
    const Node& page = *ui.descendants<ItemGrid>()[1]->ancestor<Column>();
    find_button(page, interfaccia("DO_REFINE"))->press();
    EXPECT_EQ(asked, std::vector{79});
    gc.items.remove({ItemPlace::dragon_souls, 79});
    // After a request, the next dragon soul to arrive is taken for its result and shown in the
    // third grid.
    gc.items.put({ItemPlace::dragon_souls, 3 * 36}, {.vnum = 523});
    look("dragon_soul_refined");
    const ItemGrid& result = *ui.descendants<ItemGrid>()[2];
    EXPECT_EQ(result.at(0)->vnum, 523);

    ui.choose_material(3);
    find_button(page, interfaccia("DO_REFINE"))->press();
    // This answer ends the waiting, so the soul that arrives next is an ordinary one and the
    // result stays empty.
    hear({209, 0, 0, 0, 0});
    gc.items.put({ItemPlace::dragon_souls, 4}, {.vnum = 520});
    EXPECT_FALSE(result.at(0)) << "it came of nothing";
}

}  // namespace
