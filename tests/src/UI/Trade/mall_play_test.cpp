// Buying in the item mall of the practice world, when all goes well and when something comes between.
#include "practice/service/village/workbench.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/fortune_wheel.h"
#include "src/UI/Trade/item_shop_ui.h"
#include "tests/kit/client_test.h"
#include "tests/kit/find_button.h"

namespace {

constexpr u32 POTION = 403, GREAT_SWORD = 100, TICKET = 77077;

// Client and practice service run in one test, so what the client shows can be held against what
// the service has in its books. Answers take time, hence the many waits.
class MallPlayTest : public ClientTest {
protected:
    void open_mall() {
        enter_game();
        gc.mobile_toggle_window("itemshop");
        // The balance comes in one message with the goods, so once it matches, article() has
        // something to find.
        until([&] { return gc.item_shop_ui->monete == account().coins; });
    }
    practice::Account& account() { return *service->account("guest"); }
    u32 owned(u32 vnum) { return practice::owned(arvid(), vnum); }
    // Adds up pieces and not cells, so a prize that joins a stack is noticed too.
    u32 waits() {  // in the account's mall
        u32 count = 0;
        for (const auto& [cell, item] : account().mall.items()) count += item.count;
        return count;
    }
    // Only opens the question. The article must be in the catalogue, since the pointer is used
    // unchecked.
    void ask_for(u32 vnum, int count) { gc.item_shop_ui->chiedi_acquisto(*article(vnum), count); }
    std::shared_ptr<const ItemShopArticle> article(u32 vnum) { return gc.item_shop_ui->dati.with_vnum(int(vnum)); }
    void say_yes() { gc.item_shop_ui->child<Question>()->answer(0); }
    void buy(u32 vnum, int count) {
        ask_for(vnum, count);
        say_yes();
    }
};

TEST_F(MallPlayTest, BuysForCoinsAndKeepsTheList) {
    open_mall();
    const u32 before = owned(POTION);
    // Read before buying, because the purchase lowers it.
    const int left = article(POTION)->max;
    buy(POTION, 5);
    until([&] { return owned(POTION) == before + 5; });
    until([&] { return gc.item_shop_ui->monete == 6000 - 15; });  // 5 * 10 coins, and 70 % off
    until([&] { return article(POTION)->max == left - 5; });
    EXPECT_EQ(gc.item_shop_ui->registro.size(), 1u);
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(MallPlayTest, ChargesNothingWhenThingsHaveChanged) {
    open_mall();
    const u32 id = article(POTION)->id;

    ask_for(POTION, 1);  // the new price comes before his answer
    service->mall.reprice(id, 5000);
    until([&] { return article(POTION)->price == 5000; });
    // The question still names the old price, so this yes must not reach a purchase.
    say_yes();
    service->mall.reprice(id, 4000);  // and this one while the answer is on its way
    // There is no wait after the second change: the client still offers 5000 while the service
    // already wants 4000, and it is the service that turns the purchase down.
    buy(POTION, 1);
    until([&] { return logged("MALL_OTHER_PRICE"); });

    // Fills the bag with swords until not one more fits, so that the next purchase fails for want
    // of room.
    while (arvid().take({&service->world.items.at(GREAT_SWORD)})) {
    }
    buy(GREAT_SWORD, 2);
    until([&] { return logged("BAG_FULL"); });
    EXPECT_EQ(account().coins, 6000);
    EXPECT_EQ(account().purchases.size(), 0u);
}

TEST_F(MallPlayTest, ABrokenLineBuysNothingAndLosesNothing) {
    open_mall();
    ask_for(POTION, 1);
    arvid().line.hang_up();
    until([&] { return !service->find_player("Arvid"); });
    // The client may have closed the window already or not. Both are fine, but a yes can only be
    // given to a question that is there.
    if (gc.item_shop_ui && gc.item_shop_ui->child<Question>()) say_yes();  // he hasn't noticed yet
    until([&] { return service->find_player("Arvid") && playing(); });     // it comes back by itself
    EXPECT_EQ(account().purchases.size(), 0u);
    EXPECT_FALSE(gc.ui_container.descendant<Question>());

    gc.mobile_toggle_window("itemshop");
    until([&] { return gc.item_shop_ui->dati.all().size() > 0; });
    gc.item_shop_ui->apri_ruota();
    // Counted before the spin, to tell the new prize from what lay there already.
    const u32 waited = waits();
    gc.item_shop_ui->ruota->gira();
    // The price of 50 is taken when the spin begins. From then on the prize is owed, and with the
    // player gone it has to wait in his mall.
    until([&] { return account().coins == 6000 - 50; });
    arvid().line.hang_up();  // while the wheel turns
    until([&] { return !service->find_player("Arvid"); });
    EXPECT_GT(waits(), waited);
}

TEST_F(MallPlayTest, SpinsTheWheelForTicketsAndCoins) {
    open_mall();
    FortuneWheel& wheel = *gc.item_shop_ui->ruota;
    platform.random = [] { return 0.5; };  // nobody wins the jackpot
    gc.item_shop_ui->apri_ruota();
    // Waits until the prizes of tier 1 are known before anything is spun.
    until([&] { return !wheel.anteprime[1].empty(); });
    // Without the animation the result comes at once, and the test needn't wait out two whole
    // spins.
    wheel.salta_animazione = true;
    const u32 waited = waits();
    arvid().take({&service->world.items.at(TICKET), 3});
    wheel.cambia_pagamento();
    wheel.gira();
    until([&] { return find_button(wheel, "OK"); });
    // The first spin took a ticket, so the coins are untouched. The second is paid in coins, and
    // both are entered as purchases.
    EXPECT_EQ(account().coins, 6000);
    find_button(wheel, "OK")->press();
    wheel.cambia_pagamento();
    wheel.gira();
    until([&] { return find_button(wheel, "OK"); });
    EXPECT_EQ(account().purchases.size(), 2u);
    EXPECT_EQ(waits(), waited);  // both prizes are in his bag
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
