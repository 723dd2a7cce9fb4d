// The windows of the player's own shop: he lays it out, looks after it, and gets out of it what is his.
#include "practice/service/say/markets.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/chat_manager.h"
#include "src/Client/server_commands.h"
#include "src/Services/items.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/pager.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/offline_shop_ui.h"
#include "src/UI/Trade/own_shop_ui.h"
#include "src/UI/Trade/shop_builder_ui.h"
#include "tests/kit/told_client_test.h"

using namespace practice;

namespace {

using Texts = std::vector<std::string>;
constexpr int SWORD = 10, AXE = 100, POTION = 401;

class OwnShopWindowsTest : public ToldClientTest {
protected:
    OwnShopWindowsTest() {
        screen.size = {1000, 620};
        gc.chat.system_message.connect(&gc, [this](const std::string& text) { told.push_back(text); });
        put_in_bag(0, SWORD);
        put_in_bag(1, POTION, 7);
        put_in_bag(2, AXE, 1, ANTIFLAG_MYSHOP);
    }
    void put_in_bag(int cell, int vnum, int count = 1, u32 anti_flags = 0) {
        gc.items.put({ItemPlace::bag, cell}, {.vnum = vnum, .count = count, .anti_flags = anti_flags});
    }
    void command(const std::string& line) {
        _esegui_comando_server(gc, line);
        frame();
    }

    Question* question() {
        for (Question* one : root.descendants<Question>())
            if (!one->freed()) return one;
        return nullptr;
    }
    void answer(size_t number) {
        ASSERT_TRUE(question());
        question()->answer(number);
        frame();
    }
    void press(const Node& in, const char* name) {
        in.descendant<Button>(name)->press();
        frame();
    }
    void press_place(OwnGoods& goods, int place) {
        goods.press(place);
        frame();
    }
    // Puts there the item with that number among those in his bag.
    void offer(OwnGoods& goods, int place, int number, const std::string& price) {
        press_place(goods, place);
        look("shop_item_choice");
        answer(size_t(number));
        if (price.empty()) return;
        the_tree.input.text(price);
        answer(0);
    }
    std::string suggested() { return question()->descendant<LineEdit>()->text; }

    // What has left for the server since the last call.
    Texts asked() {
        Texts lines;
        for (const std::string& line : log)
            if (const size_t at = line.find("CG_OFFLINE_SHOP "); line.starts_with("[MioMercatino]"))
                if (at != line.npos) lines.push_back(line.substr(at + 16));
        log.clear();
        return lines;
    }

    Texts told;  // to the player
};

// ---- Laying one out ----

class ShopBuilderTest : public OwnShopWindowsTest {
protected:
    ShopBuilderTest() {
        command("OpenOfflineShop");
        ui().build = [this](const NewShop& shop) { return built = shop, server_there; };
    }
    ShopBuilderUI& ui() { return *gc.shop_builder_ui; }
    LineEdit& title() { return *ui().descendant<LineEdit>("NameLine"); }

    bool server_there = true;
    std::optional<NewShop> built;
};

TEST_F(ShopBuilderTest, SellsWhatHeHasLaidOutForWhatHeWrote) {
    offer(*ui().goods, 0, 0, "1500");
    offer(*ui().goods, 7, 1, "3000");
    look("shop_builder");
    EXPECT_EQ(ui().totale(), 4500);
    offer(*ui().goods, 9, 0, "0");
    EXPECT_TRUE(question()) << "nothing is for nothing";
    the_tree.input.text("1800");
    look("shop_price");
    answer(0);
    EXPECT_EQ(ui().stock.size(), 2u) << "the sword has only moved";
    EXPECT_EQ(ui().stock.at(9).prezzo, 1800);

    offer(*ui().goods, 3, 2, "");
    EXPECT_FALSE(question());
    EXPECT_EQ(told, Texts({testo("OFFLINESHOP_CANNOT_SELL_ITEM")}));

    title().text = "Lame";
    press(ui(), "FirstButton");
    look("shop_create");
    answer(0);
    ASSERT_TRUE(built);
    EXPECT_EQ(built->title, "Lame");
    EXPECT_EQ(built->stock.size(), 2u);
    EXPECT_FALSE(ui().visible);
    EXPECT_EQ(asked(), Texts()) << "it ends by itself";

    put_in_bag(1, POTION, 5);
    command("OpenOfflineShop");
    EXPECT_TRUE(ui().stock.empty());
    offer(*ui().goods, 0, 1, "");
    EXPECT_EQ(suggested(), "2140") << "428 each";
}

TEST_F(ShopBuilderTest, TakesWhatIsDraggedOntoAFreePlace) {
    const auto drag = [this](int cell, int count, int place) {
        ui().goods->descendant<ItemGrid>()->received.emit(place, {{ItemPlace::bag, cell}, count});
        frame();
    };
    drag(1, 3, 5);
    EXPECT_EQ(told, Texts({translated("MOB_INV_WHOLE_STACKS")}));
    drag(1, 7, 45);
    EXPECT_FALSE(question()) << "that place is closed";
    drag(1, 7, 5);
    the_tree.input.text("70");
    answer(0);
    EXPECT_EQ(ui().stock.at(5).cella, 1);
    for (const int place : {5, 0}) {
        drag(0, 1, place);
        EXPECT_FALSE(question()) << "something lies there, or would lie under the sword";
    }
}

TEST_F(ShopBuilderTest, WhatHeClicksInTheBagDoesntLieUnderATallWare) {
    ui().aggiungi_al_costruttore(0, 0, 1500);  // the sword covers the place below
    for (int place = 1; place < 5; ++place) {
        put_in_bag(10 + place, POTION);
        ui().aggiungi_al_costruttore(place, 10 + place, 20);
    }
    ASSERT_TRUE(ui().goods->take_from_bag(1));
    the_tree.input.text("70");
    answer(0);
    EXPECT_EQ(ui().stock.count(5), 0u);
    EXPECT_EQ(ui().stock.at(6).cella, 1);
}

TEST_F(ShopBuilderTest, NothingStaysMarkedInTheBagOnceHeGivesUp) {
    std::map<int, CellMark> marks;
    ui().marked_in_bag.connect(&gc, [&marks](int cell, const CellMark& mark) { marks[cell] = mark; });
    ui().aggiungi_al_costruttore(0, 0, 1500);
    ui().aggiungi_al_costruttore(1, 1, 3000);
    EXPECT_NE(marks[0], CellMark());
    press(ui(), "SecondButton");
    put_in_bag(1, POTION, 6);  // he has drunk one
    frame();
    EXPECT_EQ(marks[0], CellMark());
}

TEST_F(ShopBuilderTest, WhatChangesInTheBagIsNoLongerForSale) {
    offer(*ui().goods, 0, 0, "1500");
    offer(*ui().goods, 1, 1, "3000");
    press(ui(), "FirstButton");
    put_in_bag(0, AXE);
    frame();
    EXPECT_FALSE(question()) << "it was about another shop";
    EXPECT_EQ(ui().totale(), 3000);
    offer(*ui().goods, 0, 0, "");
    put_in_bag(0, SWORD);
    the_tree.input.text("20");
    answer(0);
    EXPECT_EQ(ui().stock.size(), 1u) << "he meant the axe";
}

TEST_F(ShopBuilderTest, StaysOpenUntilTheShopCanBeBuilt) {
    EXPECT_FALSE(ui().crea_negozio()) << "there is nothing in it";
    press(ui(), "FirstButton");
    EXPECT_FALSE(question()) << "he isn't asked for money that he can't spend yet";
    offer(*ui().goods, 0, 0, "1500");
    for (const char* refused : {"", "a;b", "a=b", "DROPS"}) {
        title().text = refused;
        EXPECT_FALSE(ui().crea_negozio()) << refused;
    }
    EXPECT_EQ(told, Texts(3, testo("CHAT_INSULT_STRING")));
    EXPECT_FALSE(built);
    title().text = "drops";
    server_there = false;
    EXPECT_FALSE(ui().crea_negozio());
    EXPECT_TRUE(ui().visible);
    EXPECT_EQ(ui().stock.size(), 1u);
    ui().esc_premuto();
    EXPECT_FALSE(ui().visible);
    EXPECT_EQ(asked().back(), "END (creazione chiusa)");
}

TEST_F(ShopBuilderTest, ClosedPlacesOpenWhenTheServerSaysSo) {
    ui().goods->show_page(1);
    press_place(*ui().goods, 41);
    EXPECT_EQ(question()->text(), testo("DO_YOU_WANT_OPEN_SLOT"));
    answer(0);
    EXPECT_EQ(asked(), Texts({"OPEN_SLOT 1"}));
    press_place(*ui().goods, 41);
    answer(1);
    command("OfflineShopSetFlag 2");
    offer(*ui().goods, 41, 0, "50");
    EXPECT_TRUE(ui().stock.contains(41));
    look("shop_builder_page_2");
    hear(say::own_shop_answer(say::SHOP_END));
    EXPECT_FALSE(ui().visible);
    EXPECT_EQ(asked(), Texts({})) << "the server knows";
}

// ---- Looking after it ----

class OwnShopTest : public OwnShopWindowsTest {
protected:
    OwnShopTest() {
        platform.unix_time = [] { return 1e9; };
        shop.sign = "2Good swords";
        shop.actor.race = 30004;
        shop.until = 1'000'000'000 + 90061;
        shop.money = 4500;
        put(0, SWORD, 1, 1500);
        put(3, POTION, 20, 400);
        shop.wares[3].buyer = "Selma";
        shop.sales = {
            {"Selma", "01.01.2027 11:00", POTION, 20, 400},
            {"|cffff0000Odo", "01.01.2027 10:00", SWORD, 1, 9}};
        open();
    }
    void put(int place, u32 vnum, u32 count, i64 price) {
        shop.wares[place] = {.id = ++_last, .item = {&world->items.at(vnum), count}, .price = price};
    }
    void open() { hear(say::own_shop(shop, {.own = true, .watchers = 2})); }
    void tell_place(int place, const Sale& sale = {}) { hear(say::own_shop_place(shop, place, {.own = true}, sale)); }
    OwnShopUI& ui() { return *gc.own_shop_ui; }

    const std::optional<WorldFile> world = read_world_file("practice/world.json");
    OwnShop shop;

private:
    u32 _last = 0;
};

TEST_F(OwnShopTest, ShowsWhatIsThereAndAsksForEachChange) {
    look("own_shop");
    EXPECT_TRUE(ui().visible);
    EXPECT_FALSE(is_shown(gc.offline_shop_ui)) << "that one is for others";
    for (const int place : {0, 3}) {  // the second one is sold
        press_place(*ui().goods, place);
        answer(0);
    }
    offer(*ui().goods, 1, 1, "70");
    press(ui(), "time_btn");
    answer(0);
    press(ui(), "refresh_vazo");
    press(ui(), "refresh_vazo");
    EXPECT_EQ(
        asked(),
        Texts(
            {"REMOVE_ITEM 0",
             "REMOVE_ITEM 3",
             "ADD_ITEM cella inventario 1 -> posizione 1 a 70 vazo",
             "ADD_TIME",
             "TAKE_MONEY (4500 vazo)"}
        )
    );
    EXPECT_FALSE(gc.own_shop->oggetti[0].empty()) << "until the server says so";
    pass(5.1);
    press(ui(), "refresh_vazo");
    EXPECT_EQ(asked(), Texts({"TAKE_MONEY (4500 vazo)"}));
    hear(say::own_shop_money(0));
    pass(5.1);
    press(ui(), "refresh_vazo");
    EXPECT_EQ(asked(), Texts());

    shop.wares.erase(0);
    tell_place(0, {"Odo", "01.01.2027 12:00", SWORD, 1, 1500});
    EXPECT_TRUE(gc.own_shop->oggetti[0].empty());
    EXPECT_EQ(gc.own_shop->registro.size(), 3u);
    EXPECT_EQ(gc.own_shop->registro[0].nome, "Odo");
}

TEST_F(OwnShopTest, ChangesItsTitleAndItsLook) {
    LineEdit& title = *ui().descendant<LineEdit>("NameLine");
    const auto rename = [&](const std::string& to) {
        title.text = to;
        press(ui(), "refresh_title");
        return asked();
    };
    for (const char* refused : {"", " ", "123", "-7", "Good swords", "a;b"}) EXPECT_EQ(rename(refused), Texts());
    EXPECT_EQ(rename("4 swords"), Texts({"CHANGE_TITLE '4 swords'"}));
    EXPECT_EQ(*title.text, "");
    EXPECT_EQ(rename(std::string(34, 'a') + "ßßßßßßß"), Texts({"CHANGE_TITLE '" + std::string(34, 'a') + "ßßßßß'"}));

    press(ui(), "refresh_render");
    EXPECT_EQ(asked(), Texts());
    const auto next_style = [this] {
        find_button(*ui().descendant<Pager>("Stile"), ">")->press();
        frame();
    };
    next_style();
    press(ui(), "refresh_render");
    EXPECT_EQ(asked(), Texts({"CHANGE_DECORATION '3Good swords' modello=30004 stile=3"}));
    next_style();
    hear(say::own_shop_title("Without a digit"));
    press(ui(), "refresh_render");
    EXPECT_EQ(asked(), Texts({"CHANGE_DECORATION '0Without a digit' modello=30004 stile=0"}));
}

TEST_F(OwnShopTest, ClosesTheShopOnlyWhenHeMeansIt) {
    press(ui(), "SecondButton");
    look("own_shop_sales");
    EXPECT_NE(ui().descendant<RichText>()->plain().find("Selma"), std::string::npos);
    press(ui(), "FirstButton");
    answer(0);
    EXPECT_EQ(asked(), Texts({"LOG_REMOVE"}));
    command("ClearOfflineShopLog");
    EXPECT_TRUE(gc.own_shop->registro.empty());
    press(ui(), "SecondButton");

    press(ui(), "FirstButton");
    EXPECT_TRUE(ui().child<Question>());
    the_tree.input.key({.key = Key::escape});
    frame();
    EXPECT_TRUE(ui().visible && !question());
    the_tree.input.key({.key = Key::escape});
    EXPECT_FALSE(ui().visible);
    EXPECT_EQ(asked(), Texts({"END (pannello chiuso)"}));

    open();
    press(ui(), "FirstButton");
    answer(0);
    EXPECT_TRUE(ui().visible);
    hear(say::own_shop_answer(say::SHOP_END));
    EXPECT_FALSE(ui().visible);
    EXPECT_EQ(asked(), Texts({"DESTROY_OFFLINE_SHOP"}));
}

TEST_F(OwnShopTest, WhileItIsClosedTheNewsAreAboutOtherShops) {
    ui().chiudi_pannello();
    hear(say::own_shop_money(1));
    hear(say::own_shop_title("1Another one"));
    EXPECT_EQ(gc.own_shop->soldi, 4500);
    EXPECT_EQ(gc.own_shop->testo_cartello(), "Good swords");
    EXPECT_EQ(gc.offline_shop_ui->shop().titolo, "1Another one");
    hear(say::own_shop(shop, {.own = false}));
    EXPECT_TRUE(gc.offline_shop_ui->visible);
    EXPECT_FALSE(ui().visible);
    open();
    EXPECT_FALSE(gc.offline_shop_ui->visible);

    OwnShop neighbours = shop;  // beside his own, whose panel is open
    neighbours.sign = "1A neighbour's";
    hear(say::own_shop(neighbours, {.own = false}));
    EXPECT_FALSE(ui().visible);
    hear(say::own_shop_money(7));
    hear(say::own_shop_title("1A neighbour's new one"));
    EXPECT_EQ(gc.own_shop->soldi, 4500);
    EXPECT_EQ(gc.own_shop->testo_cartello(), "Good swords");

    command("OpenOfflineShop");
    hear(say::own_shop_answer(say::SHOP_END));  // of that one
    EXPECT_TRUE(gc.shop_builder_ui->visible);

    hear(say::own_shop_stands(false));
    EXPECT_EQ(gc.own_shop->ha_negozio, 0);
    told.clear();
    for (const char* sale : {"10 3 1500", "10 1 1500", "10 3"}) command(std::string("OfflineShopSellMsg ") + sale);
    const std::string sword = item_name(SWORD);
    EXPECT_EQ(
        told,
        Texts(
            {formatta("OFFLINESHOP_MESSAGE_WITH_COUNT", 3, sword, "1.500"),
             formatta("OFFLINESHOP_MESSAGE", sword, "1.500")}
        )
    );
}

TEST_F(OwnShopTest, ItsTimeIsMeantByTheServersClock) {
    gc.server_clock.tell(u32(shop.until - 3630));
    open();
    Texts texts;
    for (const Label* one : ui().descendants<Label>()) texts.push_back(one->text);
    EXPECT_EQ(std::ranges::count(texts, "1" + testo("HOUR")), 1);
}

TEST_F(GameTest, TellsHowLongTheShopStays) {
    const std::map<i64, std::string> cases = {
        {-5, "0SECOND"},
        {59, "59SECOND"},
        {60, "1MINUTE"},
        {3599, "59MINUTE"},
        {3600, "1HOUR"},
        {86400, "1DAY"},
        {86460, "1DAY 1MINUTE"},
        {90061, "1DAY 1HOUR 1MINUTE"},
    };
    for (const auto& [seconds, text] : cases) EXPECT_EQ(OwnShopUI::secondi_in_testo(seconds), text);
}

}  // namespace
