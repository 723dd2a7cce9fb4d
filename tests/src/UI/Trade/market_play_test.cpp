// Players' shops in the village, through the whole client: their signs, what is in them, and buying there.
#include "practice/service/village/workbench.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/cartello_mercatino.h"
#include "src/UI/Trade/offline_shop_ui.h"
#include "src/UI/Trade/shop_search_ui.h"
#include "tests/kit/client_test.h"
#include "tests/kit/picture_test.h"

using namespace practice;

namespace {

// Arvid plays against the practice village. The tests act through the client's windows and signs,
// then look into the service's shops to see what really happened.
class MarketPlayTest : public ClientTest {
protected:
    MarketPlayTest() {
        enter_game();
        // The signs come one after another. Waiting for one per shop lets the tests find any of
        // them straight away.
        until([&] { return gc.shop_signs && signs().size() == service->world.shops.size(); });
        arvid().character.gold = 100'000;
        // The gold is set behind the client's back, so it has to be told.
        arvid().refresh_points();
    }
    // The name must belong to a character of some account, for neither pointer is checked.
    OwnShop& shop_of(const std::string& name) {
        return service->markets.of(*service->account_with(name)->character(name));
    }
    std::vector<Cartello*> signs() { return gc.shop_signs->children<Cartello>(); }
    u32 pieces(u32 vnum) { return owned(arvid(), vnum); }
    void open(u32 vid) {
        gc.shop_signs->tocca(vid);
        // Waits for this very vid, since a window may still be open with the shop visited before.
        until([&] { return gc.offline_shop_ui && gc.offline_shop_ui->shop().owner_vid == vid; });
    }
};

TEST_F(MarketPlayTest, BuysInANeighboursShopAndByASearch) {
    OwnShop& odos = shop_of("Odo");
    open(odos.actor.vid);
    OfflineShopUI& shop = *gc.offline_shop_ui;
    EXPECT_TRUE(shop.visible);
    pass(1, 0.05);
    const u32 axes = pieces(100);
    shop.chiedi_acquisto(2);
    shop.child<Question>()->answer(0);
    until([&] { return shop.shop().oggetti[2].sold; });
    EXPECT_EQ(shop.shop().oggetti[2].buyer, "Arvid");
    EXPECT_EQ(pieces(100), axes + 1);
    // The seller receives the full price of the ware.
    EXPECT_EQ(odos.money, odos.wares[2].price);

    gc.mobile_toggle_window("shopsearch");
    ShopSearchUI& search = *gc.shop_search_ui;
    search.cerca("401");
    until([&] { return search.ricevuti == 1; });
    ASSERT_EQ(search.risultati.size(), 2u);
    EXPECT_EQ(search.risultati[0].buyer, "Runa");  // the cheaper one
    const u32 potions = pieces(401);
    // Two results are marked and bought with a single question, which brings 15 potions together.
    search.scegli(0);
    search.scegli(1);
    search.chiedi_acquisto();
    search.child<Question>()->answer(0);
    until([&] { return pieces(401) == potions + 15; });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(MarketPlayTest, SignsFollowTheirShops) {
    OwnShop& shop = shop_of("Odo");
    const u32 vid = shop.actor.vid;
    const auto sign = [&] { return gc.shop_signs->cartello(vid); };
    // At 8 metres the sign is to be seen, and at 102 metres further below it is hidden.
    arvid().warp("map_a2", shop.actor.at + Vec2(0, 8) * METRE);
    until([&] { return sign()->visible; });
    // Only the two clicks that follow may be counted. Together they must send a single touch to
    // the server.
    log.clear();
    click(*sign());
    click(*sign());  // one finger, and a nervous one
    const std::string touched = fill_text("[Cartello] tocco il cartello vid=%d: CG_ON_CLICK", vid);
    EXPECT_EQ(std::ranges::count(log, touched), 1);
    until([&] { return gc.offline_shop_ui && gc.offline_shop_ui->shop().owner_vid == vid; });

    // The first digit of a sign is its style and isn't part of the text. 7 is no known style, so
    // the sign falls back to 0.
    service->markets.change_look(shop, {"7Old iron", shop.actor.race});
    until([&] { return sign()->text == "Old iron"; });
    EXPECT_EQ(sign()->style, 0);
    arvid().warp("map_a2", shop.actor.at + Vec2(0, 102) * METRE);
    until([&] { return !sign()->visible; });
    service->markets.close(shop);
    // A closed shop loses its sign altogether, while one that is merely far off keeps it hidden.
    until([&] { return !sign(); });
}

TEST_F(MarketPlayTest, AStreetOfAHundredSignsOpensAHundredShops) {
    constexpr int SHOPS = 100;
    const Vec2 start = arvid().at;
    // Made in full size at once, so no owner is moved while the shops are being set up.
    std::vector<Character> owners(SHOPS);
    for (int i = 0; i < SHOPS; ++i) {
        owners[size_t(i)].id = u32(5000 + i);
        owners[size_t(i)].name = fill_text("Seller%d", i);
        OwnShop& shop = service->markets.of(owners[size_t(i)]);
        shop.wares[i % OwnShop::USUAL_PLACES] = service->markets.ware({&service->world.items.at(401), 1}, 10 + i);
        // A shop is set up where Arvid stands, so he walks ahead of them. Two face each other
        // every 1.8 metres: shops 0 and 1 stand at -1.8, shops 2 and 3 at -3.6, and the last pair
        // at -90.
        arvid().at = start + Vec2(i % 2 ? 5 : -5, -1.8f * float(i / 2 + 1)) * METRE;  // along a street
        const u32 model = ShopLook::FIRST_MODEL + u32(i % ShopLook::MODELS);
        service->markets.set_up(shop, arvid(), {fill_text("%dShop number %d", i % 6, i), model});
    }
    // He goes back to where he began, so that the picture looks down the street.
    arvid().at = start;
    until([&] { return signs().size() == 100 + service->world.shops.size(); });
    pass(1, 0.05);
    keep_picture("street_of_shops", drawn_screen());

    for (const Character& owner : owners) {
        const OwnShop& shop = service->markets.of(owner);
        open(shop.actor.vid);
        EXPECT_EQ(gc.offline_shop_ui->shop().titolo, shop.sign);
        // A shop has a single ware, in a place that differs from shop to shop. Its first key is
        // therefore that place, and the owner's id there proves that the right shop was opened.
        EXPECT_EQ(gc.offline_shop_ui->shop().oggetti[size_t(shop.wares.begin()->first)].owner_id, owner.id);
    }
}

}  // namespace
