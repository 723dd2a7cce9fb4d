// What a merchant shows, and what reaches the server of what the player does there.
#include "src/Chat/testi_gioco.h"
#include "src/Network/network_manager.h"
#include "src/Services/items.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/shop_ui.h"
#include "tests/kit/client_test.h"
#include "tests/kit/told_client_test.h"

namespace {

Bytes goods(u32 vnum, u64 price, u32 count = 1, u32 buy_vnum = 0, u32 buy_count = 0) {
    Bytes record = packet_of(vnum, price, count, u8(0), buy_vnum, buy_count);
    record.resize(123);
    return record;
}

class ShopTest : public ToldClientTest {
protected:
    ShopTest() { screen.size = {1000, 620}; }

    template <class... Values> void tell_shop(u8 kind, Values... values) {
        const Bytes rest = packet_of(kind, values...);
        hear(packet_of(GC_SHOP, u16(3 + rest.size()), rest));
    }
    void open(const std::map<size_t, Bytes>& filled) {
        Bytes places(40 * 123);
        for (const auto& [cell, record] : filled) std::ranges::copy(record, places.begin() + i64(cell * 123));
        tell_shop(0, u32(77), places);
    }
    const ItemGrid& cells() { return *gc.shop_ui->descendant<ItemGrid>(); }
    void choose(int cell) {
        gc.shop_ui->descendant<ItemGrid>()->click(cell);
        frame();
    }
    void press(const char* key) {
        find_button(*gc.shop_ui, interfaccia(key))->press();
        frame();
    }
    std::string info() { return gc.shop_ui->descendant<RichText>()->plain(); }
    Question* question() { return gc.shop_ui->child<Question>(); }
};

TEST_F(ShopTest, ShowsGoodsWithTheirWholePrice) {
    const struct {
        u64 price;
        u32 vnum, count;
        const char* shown;
    } cases[] = {
        {0, 0, 0, "0 Vazo"},
        {4'294'967'296, 0, 0, "4.294.967.296 Vazo"},
        {std::numeric_limits<u64>::max(), 0, 0, "18.446.744.073.709.551.615 Vazo"},
        {0, 501, 3, "Pelliccia di lupo x3"},
        {20, 501, 3, "20 Vazo + Pelliccia di lupo x3"},
    };
    for (const auto& [price, vnum, count, shown] : cases) {
        open({{0, goods(401, price, 0, vnum, count)}, {5, goods(402, 25, 10)}, {39, goods(305, 60)}});
        EXPECT_EQ(cells().at(0)->note, shown);
        EXPECT_EQ(cells().at(0)->count, 1);
        choose(0);
        EXPECT_EQ(info(), item_name(401) + "\n" + shown + " per 1");
    }
    EXPECT_TRUE(cells().at(5) && cells().at(39) && !cells().at(6));
    EXPECT_TRUE(is_shown(gc.inventory_ui) || !gc.inventory_ui);

    open({{0, goods(10, 200)}, {1, goods(100, 2400)}, {2, goods(401, 20, 5)}, {3, goods(305, 60)}});
    choose(1);
    EXPECT_TRUE(info().starts_with(item_name(100)));
    look("shop");

    tell_shop(10, u32(77), u8(0), zeros<33>, goods(401, 20));
    EXPECT_FALSE(cells().at(0)) << "it has no tab";
    tell_shop(10, u32(77), u8(2), zeros<33>, goods(401, 20), goods(0, 0), Bytes(60, u8(1)));
    EXPECT_TRUE(cells().at(0) && !cells().at(2)) << "what is cut off isn't there";
}

TEST_F(ShopTest, NobodyBuysAtAPriceThatHeHasNotSeen) {
    std::vector<int> bought;
    open({{3, goods(401, 20)}, {4, goods(402, 25)}});
    gc.shop_ui->item_bought.connect(&*gc.shop_ui, [&](int cell) { bought.push_back(cell); });
    press("SHOP_BUY");
    choose(3);
    press("SHOP_BUY");
    tell_shop(2, u8(4), goods(402, 90));  // another one
    tell_shop(2, u8(3), goods(401, 20));  // as it was
    press("SHOP_BUY");
    EXPECT_EQ(bought, std::vector({3, 3}));
    tell_shop(2, u8(3), goods(401, 2000));
    press("SHOP_BUY");
    EXPECT_EQ(bought.size(), 2u);
    EXPECT_EQ(info(), "");
    choose(3);
    EXPECT_NE(info().find("2.000"), info().npos);
    tell_shop(2, u8(3), goods(0, 0));  // sold out
    EXPECT_FALSE(cells().at(3));
    tell_shop(2, u8(200), goods(401, 20));
}

TEST_F(ShopTest, EndsOnceAndTellsWhatWasRefused) {
    int ends = 0;
    open({});
    gc.shop_ui->shop_closed.connect(&*gc.shop_ui, [&] { ++ends; });
    for (int again = 0; again < 2; ++again) tell_shop(1);
    EXPECT_EQ(ends, 1);
    open({});
    gc.shop_ui->esc_premuto();
    EXPECT_EQ(ends, 2);
    EXPECT_FALSE(is_shown(gc.shop_ui));
    for (const auto& [kind, key] : std::map<u8, const char*>{
             {5, "SHOP_NOT_ENOUGH_MONEY"},
             {6, "SHOP_SOLDOUT"},
             {7, "SHOP_INVENTORY_FULL"},
             {8, "SHOP_INVALID_POS"},
             {11, "SHOP_NOT_ENOUGH_MONEY_EX"},
             {12, "SHOP_NOT_ENOUGH_COUNT"},
         }) {
        tell_shop(kind);
        EXPECT_EQ(gc.child<Question>()->text(), testo(key));
    }
}

// ---- With a merchant of the practice village ----

TEST_F(ClientTest, BuysAndSellsAtTheHerbalists) {
    constexpr u32 HERBALIST = 9001;
    constexpr int POTION = 401;
    enter_game();
    for (const auto& [vid, merchant] : arvid().map.merchants())
        if (merchant.type->vnum == HERBALIST) {
            arvid().warp("map_a2", merchant.at + Vec2(200, 0));
            gc.network_manager.send_on_click(vid);
        }
    until([&] { return is_shown(gc.shop_ui); });
    EXPECT_TRUE(is_shown(gc.inventory_ui)) << "the bag opens beside it";
    const i64 gold = arvid().character.gold;
    const auto cell_with = [&](int vnum) {
        for (const ItemCell cell : gc.items.filled(ItemPlace::bag))
            if (gc.items.vnum_at(cell) == vnum) return cell;
        return ItemCell{ItemPlace::bag, -1};
    };
    const ItemCell potions = cell_with(POTION);
    const int had = gc.items.at(potions)->count;

    gc.shop_ui->descendant<ItemGrid>()->click(0);
    press_button(interfaccia("SHOP_BUY"));
    until([&] { return gc.items.at(potions)->count == had + 1; });
    until([&] { return gc.points[POINT_GOLD] == gold - 20; });

    press_button(interfaccia("SHOP_SELL"));
    gc.inventory_ui->cells->click(potions.number);
    Question* question = gc.shop_ui->child<Question>();
    ASSERT_TRUE(question);
    EXPECT_EQ(question->text(), formatta("DO_YOU_SELL_ITEM2", item_name(POTION), had + 1, vazo(4 * (had + 1))));
    arvid().put_item(potions.number, {&service->world.items.at(POTION), 1});  // he has drunk the others
    until([&] { return gc.items.at(potions)->count == 1; });
    question->answer(0);
    EXPECT_TRUE(logged("vendita annullata: la cella"));

    gc.inventory_ui->cells->click(potions.number);
    gc.shop_ui->child<Question>()->answer(0);
    until([&] { return !gc.items.at(potions); });
    until([&] { return gc.points[POINT_GOLD] == gold - 16; });

    for (int cell = 0; cell < practice::Bag::CELLS; ++cell)
        if (!arvid().character.bag.at(cell)) arvid().character.bag.put(cell, {&service->world.items.at(305)});
    gc.shop_ui->descendant<ItemGrid>()->click(0);
    press_button(interfaccia("SHOP_BUY"));
    until([&] { return gc.child<Question>(); });
    EXPECT_EQ(gc.child<Question>()->text(), testo("SHOP_INVENTORY_FULL"));
    EXPECT_EQ(arvid().character.gold, gold - 16);
    gc.child<Question>()->answer(0);
    gc.shop_ui->hide_window();
    frame();
    EXPECT_FALSE(is_shown(gc.inventory_ui)) << "it has opened for the shop only";
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
