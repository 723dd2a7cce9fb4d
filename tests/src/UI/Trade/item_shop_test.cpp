// The item mall's window, as the server fills it.
#include "src/Client/server_commands.h"
#include "src/LiveTest/text_faults.h"
#include "src/Services/languages.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/fortune_wheel.h"
#include "src/UI/Trade/item_shop_card.h"
#include "src/UI/Trade/item_shop_preview.h"
#include "src/UI/Trade/item_shop_ui.h"
#include "src/UI/Trade/purchase_log.h"
#include "tests/kit/told_client_test.h"

namespace {

using Texts = std::vector<std::string>;

constexpr u32 POTION = 401, SWORD = 40, SADDLE = 80051, WINGS = 85004, WREATH = 45001;
constexpr u32 GARB[] = {41001, 41002, 41003, 41004};  // of each class
constexpr u32 KEY = ItemShopArticle::GETTONE_COSTUME;

// An article with the category and subcategory under which sell() files it.
struct Offer {
    u8 category, subcategory;
    ItemShopArticle article;
};

// One article as the server writes it. Fields are packed without gaps, so their order and widths
// must match what the client reads. The whole catalogue and the change of a single article both
// use this record.
Bytes written(const ItemShopArticle& a) {
    const Bytes terms = packet_of(a.id, a.vnum, a.price, u32(a.top), a.discount, u32(a.time), u32(a.added));
    return packet_of(terms, zeros<16>, u32(a.max), a.currency);
}

class ItemShopTest : public ToldClientTest {
protected:
    // The clock stands still, so that nothing depends on the day the tests run. A confirmed
    // purchase is kept as count and article id: "2 of 7" means two pieces of article 7.
    ItemShopTest() {
        platform.unix_time = [] { return 1'800'000'000.0; };
        screen.size = {1366, 768};
        mall.acquisto_confermato.connect(&mall, [this](u32 id, int count) {
            bought.push_back(fill_text("%d of %d", count, id));
        });
    }
    // The length counts six bytes ahead of the content, so a message without any content would say
    // 6.
    void tell_mall(u8 what, const Bytes& content) { tell(GC_ITEMSHOP, u32(6 + content.size()), what, content); }
    // Sends a whole catalogue, which replaces the one before. Each offer travels as a category of
    // its own with one subcategory and one article, so the number of categories is simply that of
    // the offers. The stamp grows with each call, so no two catalogues carry the same one.
    void sell(const std::vector<Offer>& offers, i64 balance = 6000) {
        Bytes goods = packet_of(balance, u32(++_time), u32(offers.size()));
        for (const auto& [category, subcategory, article] : offers)
            append(goods, packet_of(category, u8(1), subcategory, u16(1), written(article)));
        tell_mall(0, goods);
    }
    // Ids run from 1, and an article's price equals its id.
    void sell_some(int count) {
        std::vector<Offer> offers;
        for (int i = 1; i <= count; ++i) offers.push_back({0, 0, {.id = u32(i), .vnum = POTION, .price = i, .max = 9}});
        sell(offers);
    }
    bool shows(const std::string& text) {
        for (const Label* label : mall.descendants<Label>())
            if (label->text->find(text) != std::string::npos && is_shown(label)) return true;
        return find_button(mall, text);
    }
    // Empty when nothing is being asked, so a test can also check that a question has gone.
    std::string question() const {
        const auto* asked = mall.child<Question>();
        return asked ? asked->text() : "";
    }
    // 0 is yes and 1 is no. A question must be open, for the pointer is used unchecked. The frame
    // afterwards lets the window act on the answer.
    void answer(size_t number) {
        mall.child<Question>()->answer(number);
        frame();
    }
    Texts happened() { return std::exchange(bought, {}); }

    ItemShopUI& mall = window(gc, gc.item_shop_ui);
    Texts bought;

private:
    int _time = 0;
};

TEST_F(ItemShopTest, ShowsItsGoodsPageByPage) {
    sell_some(25);
    EXPECT_TRUE(shows("In vetrina  -  25 articoli  1/2"));
    // A page holds 24 cards, so the 25th article stands alone on the second.
    EXPECT_EQ(mall.cards().size(), 24u);
    find_button(mall, ">")->press();
    frame();
    EXPECT_TRUE(shows("2/2"));
    EXPECT_EQ(mall.cards().size(), 1u);
    mall.apri_registro();
    EXPECT_FALSE(find_button(mall, ">"));
    mall.mostra_vista(ItemShopUI::OFFERTE);
    EXPECT_TRUE(shows("Offerte  -  0 articoli"));
}

TEST_F(ItemShopTest, FindsThingsByCategoryAndByName) {
    sell({
        {3, 2, {.id = 1, .vnum = SWORD}},
        {3, 1, {.id = 2, .vnum = WINGS}},
        {9, 0, {.id = 3, .vnum = POTION}},  // a category without a button
        {2, 0, {.id = 4, .vnum = GARB[0]}},
        {2, 1, {.id = 5, .vnum = GARB[1]}},
    });
    find_button(mall, "Aspetto")->press();
    frame();
    EXPECT_TRUE(shows("Aspetto  -  2 articoli"));
    for (const char* expected : {"Aspetto - Armi  -  1 articoli", "Aspetto  -  2 articoli"}) {
        find_button(mall, "Armi")->press();  // and once more, for all of them
        frame();
        EXPECT_TRUE(shows(expected)) << expected;
    }
    mall.cerca("ALI");
    EXPECT_TRUE(shows("\"ALI\"  -  1 articoli"));
    mall.cerca("");
    // With the search emptied all five are back, among them the one from category 9, which no
    // button leads to.
    EXPECT_TRUE(shows("In vetrina  -  5"));

    // Of the two costumes only the first suits race 4, so the filter leaves one.
    gc._player_race = 4;
    mall.scegli_categoria(2);
    mall.filtra_solo_mio(true);
    EXPECT_TRUE(shows("Costumi  -  1 articoli"));
}

TEST_F(ItemShopTest, AsksBeforeItBuysAndShowsTheWholeSum) {
    // The keys lie in two cells, and the question must add them up: 30 + 12 = 42.
    gc.items.put({ItemPlace::bag, 0}, {.vnum = int(KEY), .count = 30});
    gc.items.put({ItemPlace::bag, 7}, {.vnum = int(KEY), .count = 12});
    const struct {
        ItemShopArticle article;
        int count;
        std::string asked, bought;
    } cases[] = {
        {{.vnum = POTION, .price = 1500, .discount = 15}, 2, "Comprare Pozione rossa x2?\n2550 monete", "2 of 7"},
        {{.vnum = SWORD, .price = MOST_AMOUNT}, 1, "Comprare Spada lunga?\n10000000000000000 monete", "1 of 7"},
        {{.vnum = WINGS, .price = 50, .discount = 50, .currency = 1},
         1,
         "Comprare Ali della festa?\n25 x Chiave del guardaroba\nNe hai 42",
         "1 of 7"},
    };
    for (const auto& [terms, count, asked, confirmed] : cases) {
        ItemShopArticle article = terms;
        article.id = 7, article.max = 5;
        sell({{0, 0, article}}, MOST_AMOUNT);
        EXPECT_TRUE(shows("10.000.000.000.000.000"));
        ItemShopCard& card = *mall.cards()[0];
        // A card starts at one piece, so "+" is pressed once less than the count.
        for (int more = 1; more < count; ++more) find_button(card, "+")->press();
        find_button(card, "Compra")->press();
        EXPECT_EQ(question(), asked);
        // After a no, nothing may be bought. The second "Compra" is pressed without touching "+",
        // so the confirmed count also shows that the card has kept its number.
        answer(1);
        EXPECT_EQ(happened(), Texts());
        find_button(card, "Compra")->press();
        answer(0);
        EXPECT_EQ(happened(), Texts({confirmed}));
    }
}

TEST_F(ItemShopTest, ALineGoesThroughTheOldPriceOnly) {
    sell({{0, 0, {.id = 7, .vnum = POTION, .price = 2000, .discount = 25, .max = 5}}});
    const TextRuns& price = mall.cards()[0]->descendant<RichText>()->runs;
    TextRuns struck;
    // Picks out the runs with a line through them. 2000 less 25 % is 1500, and neither the
    // percentage nor the new price may be struck.
    std::ranges::copy_if(price, std::back_inserter(struck), &TextRun::struck);
    EXPECT_EQ(plain(price), "2.000 (-25%)\n1.500 monete");
    EXPECT_EQ(plain(struck), "2.000");
}

TEST_F(ItemShopTest, BuysNothingThatThePlayerHasNotRead) {
    const ItemShopArticle article = {.id = 7, .vnum = POTION, .price = 10, .max = 5};
    // Tells of a new price and stock for the same article through message 6, which changes one
    // article and leaves the rest of the catalogue alone.
    const auto tell_change = [&](i64 price, int left) {
        ItemShopArticle changed = article;
        changed.price = price, changed.max = left;
        tell_mall(6, written(changed));
    };
    sell({{0, 0, article}});
    find_button(mall, "Compra")->press();
    tell_change(900, 5);  // while he reads
    // This yes belongs to the price of 10, which holds no longer. It buys nothing, and a moment
    // later the question comes back with 900, which needs a yes of its own.
    answer(0);
    EXPECT_EQ(question(), "");  // a second click hits nothing
    EXPECT_EQ(happened(), Texts());
    pass(1);
    EXPECT_EQ(question(), "Comprare Pozione rossa?\n900 monete");
    answer(0);
    EXPECT_EQ(happened(), Texts({"1 of 7"}));

    find_button(mall, "Compra")->press();
    // A change with nothing left carries no price worth keeping: the article stays at 900 and only
    // its button is disabled.
    tell_change(0, 0);  // only tells that none are left
    EXPECT_EQ(mall.dati.with_id(7)->price, 900);
    EXPECT_TRUE(find_button(mall, "Compra")->disabled);
    // The new catalogue has ids 1 to 3, so article 7 is gone while its question is still open, and
    // the yes to it must come to nothing.
    sell_some(3);  // another catalogue, without it
    answer(0);
    EXPECT_EQ(happened(), Texts());

    sell({{0, 0, article}});
    find_button(mall, "Compra")->press();
    // Closing the mall has to take the open question with it.
    mall.hide_window();
    frame();
    EXPECT_EQ(question(), "");
}

TEST_F(ItemShopTest, ListsWhatWasBought) {
    // One purchase as the server writes it, with texts padded to a fixed width: 4 + 25 + 21 + 4 +
    // 16 + 4 + 4 + 4 + 8 + 1 = 91 bytes. The size is used again in the test of many purchases.
    const auto row = [](const char* date, i64 time, u32 vnum, u32 count, i64 price, u8 currency) {
        const Bytes who = packet_of(zeros<4>, fixed_text<25>("ada"), fixed_text<21>(date), u32(time));
        return packet_of(who, fixed_text<16>("127.0.0.1"), zeros<4>, vnum, count, price, currency);
    };
    mall.apri();
    find_button(mall, "Acquisti")->press();
    // Dots stand there until the server has answered. Only an answer with no rows may say that
    // nothing was bought.
    EXPECT_TRUE(shows("..."));
    tell_mall(1, packet_of(u32(0)));
    EXPECT_TRUE(shows("Ancora niente"));
    const Bytes older = row("2027-01-30 08:00:00", 100, 1, 1, 50, 0);
    // Message 1 brings the whole list, here with the oldest first. Message 3 adds a single
    // purchase and brings the new balance along. The list shows the newest on top, and vnum 1 as a
    // turn of the wheel.
    tell_mall(1, packet_of(u32(2), older, row("2027-01-31 18:05:44", 200, WINGS, 2, 25, 1)));
    tell_mall(3, packet_of(i64(77), u8(1), row("2027-02-01 09:10:00", 300, POTION, 1, 12345, 0)));
    Texts shown;
    for (const Label* label : mall.vista_registro->descendants<Label>()) shown.push_back(label->text);
    const Texts expected = {
        "01/02/2027 09:10",
        "ada",
        "127.0.0.1",
        "Pozione rossa",
        "12.345 monete",
        "31/01/2027 18:05",
        "ada",
        "127.0.0.1",
        "Ali della festax2",
        "25 x Chiave del guardaroba",
        "30/01/2027 08:00",
        "ada",
        "127.0.0.1",
        "Giro della ruota",
        "50 monete",
    };
    // Five labels come before the rows and are skipped. A row then has five of its own: date,
    // buyer, address, article and price.
    EXPECT_EQ(Texts(shown.begin() + 5, shown.end()), expected);
    EXPECT_EQ(mall.monete, 77);
    look("mall_purchases");
}

TEST_F(ItemShopTest, PurchasesMayBeManyAndComeOneByOne) {
    constexpr int MANY = 500;
    mall.apri();
    find_button(mall, "Acquisti")->press();
    const int before = Node::count();
    for (int i = 1; i <= MANY; ++i)
        _esegui_comando_server(gc, fill_text("ItemShopAppendLog 2027-01-31 18:05:44 %d ada 127.0.0.1 401 %d 50", i, i));
    // Counted before the next frame, since the 500 lines come within one. A list rebuilt for each
    // of them would leave far more than 100 new nodes.
    EXPECT_LT(Node::count(), before + 100) << "the list is made once, not for each of them";
    frame();
    EXPECT_FALSE(shows("..."));
    // The last line has the latest time and a count of 500, so it must be in sight at the top.
    EXPECT_TRUE(shows(fill_text("Pozione rossax%d", MANY)));

    // A whole list replaces what was gathered line by line, so 500 remain and not 1000. The rows
    // are blank, 91 bytes each.
    tell_mall(1, packet_of(u32(MANY), Bytes(size_t(91 * MANY))));
    EXPECT_EQ(mall.registro.size(), size_t(MANY));
}

TEST_F(ItemShopTest, HasRoomForItsTextsInEveryLanguage) {
    for (const Language& language : LANGUAGES) {
        service<Locale>()->set_locale(std::string(language.code));
        // The window is thrown away and made anew, so that its texts are built in the language
        // just set. From here on the views must go through anew, because mall still refers to the
        // old window.
        gc.item_shop_ui->free();
        frame();
        ItemShopUI& anew = window(gc, gc.item_shop_ui);
        sell({{2, 0, {.id = 1, .vnum = GARB[0], .price = 1'000'000, .max = 1}}});
        // The order counts: the limits open on the wheel that the view before them has opened.
        const std::pair<const char*, std::function<void()>> views[] = {
            {"costumes", [&] { anew.scegli_categoria(2, 4); }},
            {"supplies", [&] { anew.scegli_categoria(8, 7); }},
            {"preview", [&] { anew.prova_articolo(anew.dati.with_id(1)); }},
            {"purchases", [&] { anew.apri_registro(); }},
            {"wheel", [&] { anew.apri_ruota(); }},
            {"limits", [&] { anew.ruota->apri_limiti(); }},
        };
        for (const auto& [name, open] : views) {
            open();
            // Gives the view half a second to settle before its texts are measured.
            pass(0.5);
            EXPECT_EQ(text_faults(), Texts()) << name << " in " << language.code;
        }
    }
}

// ---- Trying things on ----

TEST_F(ItemShopTest, CostumesAreTriedOnByWhomTheySuit) {
    gc._player_race = 7;
    sell({
        {2, 0, {.id = 1, .vnum = GARB[0], .price = 10}},
        {2, 3, {.id = 4, .vnum = GARB[3], .price = 40}},
    });
    ItemShopAnteprima& preview = *mall.anteprima;
    const auto try_on = [&](u32 vnum) {
        preview.seleziona(mall.dati.with_vnum(int(vnum)));
        frame();
    };
    try_on(GARB[0]);  // he gets the one for shamans
    // Race 7 can't wear the costume he chose, so the preview turns to the variant on sale that he
    // can.
    EXPECT_EQ(preview.art->id, 4u);
    EXPECT_EQ(preview.razza_manichino(), 7);
    // Counts the variants known for the costume, though only two of them are on sale.
    EXPECT_TRUE(shows("4 varianti"));
    find_button(preview, "Donna")->press();
    // The same class in the other sex: 7 becomes 3.
    EXPECT_EQ(preview.razza_manichino(), 3);
    find_button(preview, "Assassino")->press();  // nobody sells that one
    // The mannequin changes its race, but the article stays, as there is no offer to change to.
    EXPECT_EQ(preview.art->id, 4u);
    EXPECT_EQ(preview.razza_manichino(), 1);
    find_button(preview, "Guerriero")->press();
    frame();
    EXPECT_EQ(preview.art->id, 1u);
    look("mall_costume");
    find_button(preview, "10 monete")->press();
    answer(0);
    EXPECT_EQ(happened(), Texts({"1 of 1"}));
}

TEST_F(ItemShopTest, EverythingCanBeTriedOn) {
    // Part of the description expected for each kind of thing: a weapon in the hand, a sash, hair,
    // a mount, and an object shown by itself.
    const struct {
        u32 vnum;
        std::string shown;
    } cases[] = {
        {SWORD, "0 capelli, 1 armi agganciate, stola []"},
        {WINGS, "0 capelli, 0 armi agganciate, stola [85004"},
        {WREATH, "1 capelli, 0 armi"},
        {SADDLE, "mob true: 1 mesh"},
        {POTION, "mob false: 1 mesh, 0 capelli, 0 armi"},
    };
    std::vector<Offer> offers;
    // The vnum serves as id too, so with_id() below finds an article by its vnum.
    for (const auto& [vnum, shown] : cases) offers.push_back({0, 0, {.id = vnum, .vnum = vnum, .price = 10, .max = 1}});
    sell(offers);
    for (const auto& [vnum, shown] : cases) {
        mall.prova_articolo(mall.dati.with_id(vnum));
        frame();
        EXPECT_NE(mall.anteprima->descrizione().find(shown), std::string::npos) << mall.anteprima->descrizione();
        look(fill_text("mall_tries_%d", vnum));
    }
}

TEST(PurchaseLogTest, DatesOfPurchases) {
    EXPECT_EQ(shown_date("2024-03-09 18:05:44"), "09/03/2024 18:05");
    // The time is cut after its minutes. Without colons it comes out empty, but the date and the
    // blank behind it stay. If there is no time at all, or the day isn't made of three parts, the
    // answer is "None".
    EXPECT_EQ(shown_date("2024-03-09 evening"), "09/03/2024 ");
    for (const char* date : {"2024-03-09", "", "today 18:05:44"}) EXPECT_EQ(shown_date(date), "None");
}

}  // namespace
