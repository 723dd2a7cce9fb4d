// The windows onto the shops of other players: they show what is told, and buy what one was asked about.
#include "practice/service/say/markets.h"

#include <limits>

#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/item_name_search.h"
#include "src/UI/Trade/offline_shop_ui.h"
#include "src/UI/Trade/shop_plate.h"
#include "src/UI/Trade/shop_search_ui.h"
#include "tests/kit/told_client_test.h"

using namespace practice;

namespace {

constexpr u32 SWORD = 10, SWORD_2 = 12, POTION = 401;

class MarketWindowsTest : public ToldClientTest {
protected:
    MarketWindowsTest() {
        service<Locale>()->set_locale("en");
        shop.owner = 77;
        shop.actor.name = "Selma";
        shop.sign = "3Good things";
        put(0, SWORD, 1, 1500);
        put(1, POTION, 20, 400);
        put(41, SWORD_2, 1, 4500);
        shop.wares[1].buyer = "Torben";
    }
    void put(int place, u32 vnum, u32 count, i64 price) {
        shop.wares[place] = {.id = ++_last, .item = {&world->items.at(vnum), count}, .price = price};
    }
    void open() { hear(say::own_shop(shop, {.watchers = 2})); }
    void tell_place(int place) { hear(say::own_shop_place(shop, place, {.watchers = 3}, {})); }
    void find(u32 all, const std::vector<int>& places) {
        say::FoundPage page = {.all = all};
        for (const int place : places) page.hits.push_back({&shop, place});
        hear(say::wares_found(page));
    }
    // Orders to buy that have left, as "place:price".
    std::vector<std::string> bought() const {
        std::vector<std::string> orders;
        for (const std::string& line : log)
            if (const size_t at = line.find("BUY owner=77 cella="); at != line.npos)
                orders.push_back(line.substr(at + 19));
        return orders;
    }
    bool asks() { return root.descendant<Question>() != nullptr; }
    void answer(bool yes) {
        root.descendant<Question>()->answer(yes ? 0 : 1);
        frame();
    }
    OfflineShopUI& ui() { return *gc.offline_shop_ui; }
    ShopSearchUI& search() { return window(gc, gc.shop_search_ui); }

    const std::optional<WorldFile> world = read_world_file("practice/world.json");
    OwnShop shop;

private:
    u32 _last = 0;
};
using Texts = std::vector<std::string>;

TEST_F(MarketWindowsTest, BuysWhatHeWasAskedAbout) {
    open();
    look("offline_shop");
    EXPECT_TRUE(ui().visible);
    EXPECT_EQ(ui().primo_acquistabile(), 0);
    ui().chiedi_acquisto(1);   // sold
    ui().chiedi_acquisto(41);  // its place isn't open
    EXPECT_FALSE(asks());
    const Button& buy = *ui().descendant<Button>("Acquista");
    EXPECT_TRUE(buy.disabled) << "he has chosen nothing";
    ItemGrid& wares = *ui().descendant<ItemGrid>();
    wares.click(0);
    EXPECT_FALSE(buy.disabled);
    wares.click(1);
    EXPECT_TRUE(buy.disabled);

    ui().chiedi_acquisto(0);
    frame();
    look("offline_shop_question");
    shop.wares.erase(1);
    tell_place(1);  // another place changes
    EXPECT_TRUE(asks());
    put(0, SWORD, 1, 150000);  // and this one: the same thing, but not for that price
    tell_place(0);
    EXPECT_FALSE(asks());

    ui().chiedi_acquisto(0);
    frame();
    answer(false);
    ui().chiedi_acquisto(0);
    frame();
    answer(true);
    EXPECT_EQ(bought(), Texts({"0 vnum=10 prezzo=150000"}));
    constexpr size_t ITS_OWN_PLACE = 8 + 20;
    Bytes start = say::own_shop(shop, {});
    start[ITS_OWN_PLACE] = 5;
    hear(start);
    ui().compra(0);
    EXPECT_EQ(bought().back(), "0 vnum=10 prezzo=150000") << "where he sees it";

    hear(say::own_shop_answer(say::SHOP_END));
    EXPECT_FALSE(ui().visible);
    EXPECT_FALSE(logged("[Mercatino] CG_OFFLINE_SHOP END"));
    open();
    ui().esc_premuto();
    EXPECT_TRUE(logged("[Mercatino] CG_OFFLINE_SHOP END"));
}

TEST_F(MarketWindowsTest, ShowsOnlyWholePacketsAndOpenPlaces) {
    Bytes start = say::own_shop(shop, {});
    start.pop_back();
    hear(start);
    EXPECT_TRUE(logged("[Mercatino] START troppo corto: 15606 byte"));
    EXPECT_EQ(gc.offline_shop_ui, nullptr);

    shop.more_places = 2;
    open();
    shop.wares.erase(0);
    tell_place(0);
    EXPECT_EQ(ui().primo_acquistabile(), 41);
    EXPECT_EQ(ui().shop().spettatori, 3u);
    find_button(ui(), "II")->press();
    look("offline_shop_second_page");
}

TEST_F(MarketWindowsTest, GoesWhenThePlayerWalksAway) {
    Vec3 place = {10, 0, 10};
    open();
    ui().player_place = [&] { return std::optional(place); };
    open();
    place = {24, 50, 24};  // height doesn't count, and each axis counts by itself
    frame();
    EXPECT_TRUE(ui().visible);
    place.x = 25.5f;
    frame();
    EXPECT_FALSE(ui().visible);
    EXPECT_TRUE(logged("[Mercatino] troppo lontano dal negozio: chiudo"));
}

TEST_F(MarketWindowsTest, SearchBuysWhatWasCountedWhateverTheListShowsNow) {
    hear(say::wares_found({}));
    EXPECT_FALSE(search().visible);
    gc.points.set(POINT_GOLD, 5000);
    search().cerca("short sword");
    EXPECT_TRUE(logged("[CercaOggetti] CG_SHOP_SEARCH vnum=10 (Short Sword) pagina=0"));
    EXPECT_EQ(*search().descendant<LineEdit>()->text, "Short Sword") << "what fits best, and is searched";
    find(81, {0, 41});
    look("shop_search");
    search().scegli(1);
    search().scegli(0);
    search().chiedi_acquisto();  // 6000 for both
    EXPECT_FALSE(asks());
    gc.points.set(POINT_GOLD, 6000);
    search().chiedi_acquisto();  // too soon
    EXPECT_FALSE(asks());
    frame(5);
    search().chiedi_acquisto();
    frame();
    look("shop_search_question");
    find(1, {41});  // another list comes before he answers
    answer(true);
    EXPECT_EQ(bought(), Texts({"41 vnum=12 prezzo=4500", "0 vnum=10 prezzo=1500"}));
    EXPECT_TRUE(search().risultati[0].comprato);
    hear(say::own_shop_answer(say::SHOP_SOLD_OUT));
    EXPECT_FALSE(search().risultati[0].comprato);
}

TEST_F(MarketWindowsTest, PlatesAreAsLongAsTheirTitles) {
    Column& all = gc.ui_container.add(column{.place = centred, .gap = 8});
    std::vector<Vec2> sizes;
    for (const bool of_controls : {false, true})
        for (const int style : {0, 1, 2, 3, 4, 5, 7}) {
            auto& plate = all.add(shop_plate{.style = style, .text = "Good swords", .of_controls = of_controls});
            sizes.push_back(plate.wanted_size());
        }
    EXPECT_EQ(sizes[0], Vec2(176, 32));
    EXPECT_EQ(sizes[3], Vec2(226, 48));
    EXPECT_EQ(sizes[6], sizes[0]);
    look("shop_plates");
}

TEST_F(MarketWindowsTest, SearchGoesThroughItsPages) {
    search().show_window();
    search().descendant<LineEdit>()->changed.emit("po");
    look("shop_search_suggestions");
    search().cerca("12");
    const auto asked = [&](int page) { return logged(fill_text("vnum=12 (Short Sword+2) pagina=%d", page)); };
    EXPECT_TRUE(asked(0));
    find(41, {0});
    find_button(search(), "<")->press();
    find_button(search(), ">")->press();
    EXPECT_TRUE(asked(1));
    search().ricevi_risultati(1, std::numeric_limits<int>::max(), {{.id = 1}});
    search().ricevi_risultati(1, 80, {});
    find_button(search(), ">")->press();
    EXPECT_FALSE(asked(2));
    search().ricevi_risultati(1, 81, {});
    find_button(search(), ">")->press();
    EXPECT_TRUE(asked(2));
    EXPECT_TRUE(search().in_attesa);
    frame(11);
    EXPECT_FALSE(search().in_attesa);
}

TEST_F(MarketWindowsTest, SuggestsItemsByAPartOfTheirNames) {
    const auto labels = [](std::string_view typed) {
        Texts found;
        for (const ItemSuggestion& one : suggest_items(typed, 8)) found.push_back(one.label);
        return found;
    };
    EXPECT_EQ(labels(" SWORD"), Texts({"Long Sword", "Great Sword", "Short Sword"}));
    EXPECT_EQ(labels("short sword+3"), Texts({"Short Sword+3"}));
    EXPECT_EQ(suggest_items("red potion", 1), std::vector<ItemSuggestion>({{401, "Red Potion"}}));
    EXPECT_EQ(labels("  "), Texts());
    for (const auto& [name, base] : std::map<std::string, std::string>{
             {"Sword +9", "Sword"},
             {"Sword+9", "Sword"},
             {"+9", "+9"},
             {"Sword+", "Sword+"},
             {"Sword+x", "Sword+x"}})
        EXPECT_EQ(name_without_grade(name), base);
}

}  // namespace
