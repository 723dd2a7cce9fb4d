// The player's own shop in the village, through the whole client: whatever happens, he gets back his things and money.
#include "src/Chat/testi_gioco.h"
#include "src/LiveTest/hands.h"
#include "src/Rules/own_shop_prices.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Kit/item_grid.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/own_shop_ui.h"
#include "src/UI/Trade/shop_builder_ui.h"
#include "tests/kit/client_test.h"

using namespace practice;

namespace {

class OwnShopPlayTest : public ClientTest {
protected:
    OwnShopPlayTest() {
        enter_game();
        arvid().character.gold = GOLD;
        arvid().refresh_points();
        until([&] { return gc.items.at(SWORD_CELL); });
        sword = gc.items.vnum_at(SWORD_CELL);
    }
    OwnShop& shop() { return service->markets.of(*service->account("guest")->characters[0]); }
    bool has_sword() { return arvid().character.bag.cell_with(service->world.items.at(u32(sword))).has_value(); }
    void press_shop_button() { gc.inventory_ui->descendant<Button>("OfflineShopButton")->press(); }

    void build() {
        press_shop_button();
        until([&] { return is_shown(gc.shop_builder_ui); });
        gc.shop_builder_ui->aggiungi_al_costruttore(0, SWORD_CELL.number, 1500);
        ASSERT_TRUE(gc.shop_builder_ui->crea_negozio());
    }
    OwnShopUI& open_panel() {
        press_shop_button();
        until([&] { return is_shown(gc.own_shop_ui); });
        return *gc.own_shop_ui;
    }
    void fill_bag() {
        for (int cell = 0; cell < Bag::CELLS; ++cell)
            if (!arvid().character.bag.at(cell)) arvid().put_item(cell, {&service->world.items.at(305)});
    }
    void make_room() {
        for (int cell = Bag::CELLS - 45; cell < Bag::CELLS; ++cell)
            if (arvid().character.bag.at(cell)) arvid().remove_item(cell, 1);
    }

    static constexpr i64 GOLD = 5'000'000;
    static constexpr ItemCell SWORD_CELL = {ItemPlace::bag, 0};
    int sword = 0;
};

TEST_F(OwnShopPlayTest, KeepsEverythingWhenTheServerRefuses) {
    arvid().character.gold = OwnShopPrices::SETTING_UP - 1;
    build();
    until([&] { return logged("errore dal server: SHOP_NOT_ENOUGH_MONEY"); });
    EXPECT_FALSE(shop().stands);
    EXPECT_TRUE(has_sword());
    EXPECT_EQ(arvid().character.gold, OwnShopPrices::SETTING_UP - 1);
}

TEST_F(OwnShopPlayTest, TakesWhatHeClicksInTheBagBesideIt) {
    screen.size = platform.window_size = {800, 600};
    press_shop_button();
    until([&] { return is_shown(gc.shop_builder_ui); });
    frame();
    look("own_shop_and_bag");
    const Rect bag = area_on_screen(*gc.inventory_ui->child<Panel>()), shop = area_on_screen(*gc.shop_builder_ui);
    EXPECT_GE(bag.position.x, shop.end().x);
    EXPECT_GE(shop.position.x, 0);

    gc.inventory_ui->cells->click(SWORD_CELL.number);
    auto* price = gc.shop_builder_ui->descendant<Question>();
    ASSERT_TRUE(price);
    price->descendant<LineEdit>()->text = "1500";
    price->answer(0);
    EXPECT_EQ(gc.shop_builder_ui->stock.at(0).cella, SWORD_CELL.number);
}

TEST_F(OwnShopPlayTest, FindsHisShopAgainAfterALostLine) {
    build();
    until([&] { return shop().stands; });
    arvid().line.hang_up();
    until([&] { return !playing(); });
    until([&] { return playing() && gc.inventory_ui; });
    OwnShopUI& panel = open_panel();
    EXPECT_EQ(gc.own_shop->oggetti[0].item.vnum, sword);
    panel.goods->press(0);
    panel.descendant<Question>()->answer(0);
    until([&] { return has_sword() && gc.own_shop->oggetti[0].empty(); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(OwnShopPlayTest, WhatFindsNoRoomInHisBagWaitsForHim) {
    build();
    until([&] { return shop().stands; });
    shop().money = 700;  // somebody has bought there
    fill_bag();
    open_panel().chiudi_negozio();
    gc.own_shop_ui->child<Question>()->answer(0);
    until([&] { return gc.own_shop->ha_negozio == 0 && !is_shown(gc.own_shop_ui); });
    until([&] { return logged("errore dal server: SHOP_INVENTORY_FULL"); });
    EXPECT_EQ(arvid().character.gold, GOLD - OwnShopPrices::SETTING_UP + 700);
    EXPECT_FALSE(has_sword());

    for (const bool takes_it : {false, true}) {
        press_shop_button();
        until([&] { return gc.child<Question>(); });
        EXPECT_EQ(gc.child<Question>()->text(), testo("OFFLINESHOP_GET_BACK_ITEMS"));
        make_room();
        gc.child<Question>()->answer(takes_it ? 0 : 1);
        frame();
    }
    until([&] { return has_sword(); });
    EXPECT_TRUE(shop().is_empty());
    press_shop_button();
    until([&] { return is_shown(gc.shop_builder_ui); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
