// Shops of players: two clients set up one each, and buy from each other and from the neighbours.
#include "engine/net/packet.h"
#include "engine/net/packet_writer.h"
#include "practice/service/village/workbench.h"
#include "tests/kit/practice_test.h"

using namespace practice;

namespace {

constexpr u32 SWORD = 10, POTION = 401;
using enum MarketOrder::Kind;

// The cell is where the ware lies in the owner's bag, the place is where it goes in the shop.
// Purchases and OwnShop::wares go by the place.
struct Offer {
    int cell, place;
    i64 price;
};

class MarketsTest : public PracticeTest {
protected:
    // The clients further down are members, so both log_in calls have run before this body, which
    // looks their players up by name. The gold has to cover the 2'000'000 that setting up a shop
    // takes, as the balances further down show.
    MarketsTest() {
        for (const char* name : {"Arvid", "Selma"}) {
            Player& player = service->player(name);
            player.character.gold = 10'000'000;
            player.take({&service->world.items.at(SWORD)});
            player.take({&service->world.items.at(POTION), 5});
        }
    }
    Character& character(const std::string& name) { return service->player(name).character; }
    OwnShop& shop_of(const std::string& name) { return service->markets.of(character(name)); }
    // The cell is dereferenced unchecked, so the bag must hold such a piece when this is called,
    // which means before set_up has moved it into the shop.
    int cell_with(const std::string& name, u32 vnum) {
        return *character(name).bag.cell_with(service->world.items.at(vnum));
    }
    u32 pieces(const std::string& name, u32 vnum) { return owned(service->player(name), vnum); }
    // Sends the order and returns at once, so callers wait for the shop's stands flag or for a
    // refusal. The packet has a head with the title in 46 bytes and the number of offers, then one
    // record for each offer. That number must match the records that follow.
    void set_up(Client& client, const std::string& title, const std::vector<Offer>& offers) {
        Bytes packet = packet_of(CG_MY_OFFLINE_SHOP, fixed_text<46>(title), u8(offers.size()), u32(30002), u8(3));
        for (const Offer& one : offers)
            append(packet, packet_of(zeros<8>, Window::bag, u16(one.cell), one.price, u8(one.place)));
        client._send_encrypted(client._append_sequence(packet));
    }
    // Its last answer to an order.
    int answer(Client& client) {
        // The code is the fourth byte of a packet of exactly four bytes. With no such packet, or
        // one of another length, this gives -1, which buy takes for "not answered yet".
        return client.last(GC_OFFLINE_SHOP).size() == 4 ? client.last(GC_OFFLINE_SHOP)[3] : -1;
    }
    // What was heard before is dropped first, or the answer to an earlier purchase would end the
    // wait. The shop is addressed by its owner's number, and shop_of needs that owner to be logged
    // in.
    void buy(Client& client, const std::string& from, int place) {
        client.heard.clear();
        client.send_offline_shop(BUY, {}, "", shop_of(from).owner, place);
        until([&] { return answer(client) >= 0; });
    }
    // Pages count from 0. An answer comes even if nothing is found, and then it is the bare head
    // of 11 bytes, so the wait ends in that case too.
    void search(Client& client, u32 vnum, u16 page = 0) {
        client.heard.clear();
        client.send_shop_search(packet_of(CG_SHOP_SEARCH, zeros<20>, page, u16(40), i64(0), i64(9999999999999999), vnum)
        );
        until([&] { return !client.last(GC_SHOPSEARCH_SET).empty(); });
    }

    Client& arvid = log_in("guest", 0);
    Client& selma = log_in("guest2", 0);
};
using Texts = std::vector<std::string>;

TEST_F(MarketsTest, ASignIsOneLine) {
    const int sword = cell_with("Arvid", SWORD);
    // A line break in the title is refused and no shop is set up. The sword stays in its cell, so
    // the next order can offer the same one.
    set_up(arvid, "Swords\nOdo: free!", {{sword, 3, 1500}});
    until([&] { return arvid.heard_text(GC_CHAT, "NAME_UNFIT"); });
    // Blanks at the ends go and double ones become one, so " Good  swords " turns into "Good
    // swords".
    set_up(arvid, " Good  swords ", {{sword, 3, 1500}});
    until([&] { return shop_of("Arvid").stands; });
    arvid.send_offline_shop(CHANGE_TITLE, {}, "Old\nswords");
    // The new title is refused without anything to wait for. The chat line is sent after it, so
    // once it comes back the title has been dealt with, and the old sign proves something.
    arvid.send_chat("next");
    until([&] { return arvid.heard_text(GC_CHAT, "next"); });
    EXPECT_EQ(shop_of("Arvid").sign, "3Good swords");
}

TEST_F(MarketsTest, AShopHidesNobodyAndNoOtherShop) {
    const Vec2 merchant = service->village().merchants().begin()->second.at;
    for (const char* name : {"Arvid", "Selma"}) {
        Player& player = service->player(name);
        // Both stand on the same spot and look the same way, so their shops would land on one
        // another, or on the merchant, if the service didn't move them apart.
        player.at = merchant - Vec2(0, 3 * METRE);
        player.direction = 0;  // towards the merchant
    }
    set_up(arvid, "Swords", {{cell_with("Arvid", SWORD), 0, 1500}});
    set_up(selma, "Swords", {{cell_with("Selma", SWORD), 0, 1500}});
    until([&] { return shop_of("Arvid").stands && shop_of("Selma").stands; });
    const Vec2 his = shop_of("Arvid").actor.at, hers = shop_of("Selma").actor.at;
    for (const float way : {distance(his, merchant), distance(hers, merchant), distance(his, hers)})
        EXPECT_GT(way, 2 * METRE);
}

TEST_F(MarketsTest, TwoPlayersBuyFromEachOther) {
    const int sword = cell_with("Arvid", SWORD);
    set_up(arvid, "Swords", {{sword, 3, 1500}});
    set_up(selma, "Potions", {{cell_with("Selma", POTION), 0, 300}});
    // Counted before the next wait lets the service carry out her order, which takes the potions
    // out of her bag. As one cell is offered, her potions must all lie in one stack.
    const u32 offered = pieces("Selma", POTION);
    until([&] { return shop_of("Arvid").stands && shop_of("Selma").stands; });
    const float away = glm::distance(shop_of("Arvid").actor.at, service->player("Arvid").at);
    EXPECT_GT(away, 2.5f * METRE) << "he'd stand inside";
    // 10'000'000 less the 2'000'000 for setting up.
    EXPECT_EQ(character("Arvid").gold, 8'000'000);
    EXPECT_EQ(character("Arvid").bag.at(sword), nullptr);
    until([&] {
        return selma.heard_text(GC_OFFLINE_SHOP_SIGN, "3Swords") || arvid.heard_text(GC_OFFLINE_SHOP_SIGN, "3Potions");
    });

    selma.send_on_click(shop_of("Arvid").actor.vid);
    arvid.send_on_click(shop_of("Selma").actor.vid);
    until([&] { return service->player("Selma").looks_into && service->player("Arvid").looks_into; });
    // A look and a purchase in the same moment are refused, as the next test shows, so some time
    // has to pass in between.
    pass(1, 0.05);
    const u32 swords = pieces("Selma", SWORD), potions = pieces("Arvid", POTION);
    buy(selma, "Arvid", 3);
    buy(arvid, "Selma", 0);
    EXPECT_EQ(answer(selma), 4);
    EXPECT_EQ(pieces("Selma", SWORD), swords + 1);
    // The price is for the whole stack: 300 gold buys all the potions that lay in her cell.
    EXPECT_EQ(pieces("Arvid", POTION), potions + offered);
    EXPECT_EQ(character("Selma").gold, 8'000'000 - 1500);
    buy(selma, "Arvid", 3);  // there was only one
    // 4 was the answer to a purchase that went well, 6 means that nothing lies at that place any
    // more.
    EXPECT_EQ(answer(selma), 6);

    arvid.send_offline_shop(TAKE_MONEY);
    // The 1500 stay in the shop until he asks for them. He has paid 300 for the potions, so he
    // ends with 8'001'200.
    until([&] { return character("Arvid").gold == 8'000'000 - 300 + 1500; });
    arvid.send_offline_shop(CLOSE);
    until([&] { return !shop_of("Arvid").stands; });
    EXPECT_EQ(mistakes(), Texts());
}

TEST_F(MarketsTest, NothingElseIsSoldThanWhatTheBuyerSaw) {
    set_up(arvid, "Swords", {{cell_with("Arvid", SWORD), 3, 1500}});
    until([&] { return shop_of("Arvid").stands; });
    pass(1, 0.05);
    buy(selma, "Arvid", 3);  // she hasn't seen it
    EXPECT_EQ(answer(selma), 8);
    search(selma, SWORD);
    // A head of 11 bytes and 128 for each ware found. The search also counts as having seen the
    // ware, which the purchases below rely on.
    EXPECT_EQ(selma.last(GC_SHOPSEARCH_SET).size(), 11u + 128);
    search(arvid, SWORD);  // his own isn't for him
    EXPECT_EQ(arvid.last(GC_SHOPSEARCH_SET).size(), 11u);

    OwnShop& shop = shop_of("Arvid");
    // A copy, because the next line overwrites the place it comes from.
    const Item sword = shop.wares[3].item;
    // The same sword at the same place, but at another price. What Selma saw before no longer
    // counts, so she gets 8 until she searches again.
    shop.wares[3] = service->markets.ware(sword, 9'000'000);  // another one lies there now
    pass(1, 0.05);
    buy(selma, "Arvid", 3);
    EXPECT_EQ(answer(selma), 8);
    search(selma, SWORD);
    buy(selma, "Arvid", 3);
    EXPECT_EQ(answer(selma), 4);

    shop.wares[3] = service->markets.ware(sword, 1);
    // This look happens within the service and no time passes before the purchase, unlike a
    // search, whose answer she waits for.
    service->markets.look_into(service->player("Selma"), shop);
    buy(selma, "Arvid", 3);  // she can't have seen it yet, when she asked for it
    EXPECT_EQ(answer(selma), 8);
    character("Selma").gold = 0;
    pass(1, 0.05);
    buy(selma, "Arvid", 3);
    EXPECT_EQ(answer(selma), 4 + 1);  // no money
    // Fills her bag until nothing more goes in. With 1 gold for a ware that costs 1, room is then
    // the one thing she lacks.
    while (service->player("Selma").take({&service->world.items.at(SWORD)})) {
    }
    character("Selma").gold = 1;
    buy(selma, "Arvid", 3);
    EXPECT_EQ(answer(selma), 7);  // no room
    EXPECT_EQ(character("Selma").gold, 1);
    // Just the sale at 9'000'000 has paid in. The refused purchases have moved neither gold nor
    // ware.
    EXPECT_EQ(shop.money, 9'000'000);
}

TEST_F(MarketsTest, ASearchComesPageByPageAndTheCheapestFirst) {
    OwnShop& runas = service->markets.of(*service->account("Runa")->characters[0]);
    // Prices fall from 100 to 56, so the order in the shop is the reverse of what the search must
    // give.
    for (int i = 0; i < 45; ++i) runas.wares[i] = service->markets.ware({&service->world.items.at(POTION), 1}, 100 - i);
    // A ware with a buyer is sold and no longer found. That leaves 44 of hers, from 56 to 99, and
    // with Odo's there are 45.
    runas.wares[0].buyer = "Hakon";
    search(selma, POTION, 1);
    const Bytes page = selma.last(GC_SHOPSEARCH_SET);
    const auto number = [&](size_t at) { return u32(PacketField{page, at}); };
    EXPECT_EQ(number(5), 45u);  // the one that Odo offers is among them
    ASSERT_EQ(page.size(), 11u + 5 * 128);
    // The first page takes the 40 cheapest, 56 to 95. The second begins with 96 and goes on to 99,
    // and Odo's at 180 comes last.
    EXPECT_EQ(number(11 + 8), 96u);
    EXPECT_EQ(number(11 + 4 * 128 + 8), 180u);
    // A page past the end is empty, not an error.
    search(selma, POTION, 9);
    EXPECT_EQ(selma.last(GC_SHOPSEARCH_SET).size(), 11u);
}

TEST_F(MarketsTest, ShopsOutliveTheServiceAndTellWhatTheySoldMeanwhile) {
    set_up(arvid, "Swords", {{cell_with("Arvid", SWORD), 3, 1500}, {cell_with("Arvid", POTION), 0, 70}});
    until([&] { return shop_of("Arvid").stands; });
    const Vec2 place = shop_of("Arvid").actor.at;
    const u32 number = shop_of("Arvid").owner;
    // Built before the sale, while the stack still lies in the shop and its count can be read.
    // Place and number are copied too, since the service they come from is freed below.
    const std::string sold = fill_text("OfflineShopSellMsg 401 %d 70", shop_of("Arvid").wares.at(0).item.count);
    arvid.free();
    until([&] { return !service->find_player("Arvid"); });
    search(selma, POTION);
    pass(1, 0.05);
    // buy can't be used here: it finds the shop through its owner's player, and he has left.
    selma.send_offline_shop(BUY, {}, "", number, 0);
    until([&] { return answer(selma) == 4; });
    selma.free();
    frame();
    service->free();
    frame();
    service = start_service();
    // Nobody is logged in to the new service yet, so the owner is found through his account.
    const Character& owner = *service->account("guest")->characters[0];
    const OwnShop& shop = service->markets.of(owner);
    EXPECT_TRUE(shop.stands);
    EXPECT_EQ(shop.sign, "3Swords");
    EXPECT_EQ(shop.actor.at, place);
    EXPECT_EQ(shop.wares.at(3).item.kind->vnum, SWORD);
    EXPECT_EQ(shop.wares.at(3).price, 1500);
    EXPECT_EQ(shop.money, 70);
    // The news of the sale is told at the first login and not again at the second.
    for (const bool is_news : {true, false}) {
        Client& back = log_in("guest", 0);
        // Waiting for a line that comes with the login gives the news time to arrive. Otherwise
        // its absence in the second round would prove nothing.
        until([&] { return back.ever_heard(GC_CHAT, "MiniGameCatchKing"); });
        EXPECT_EQ(back.ever_heard(GC_CHAT, sold), is_news);
        back.free();
        until([&] { return !service->find_player("Arvid"); });
    }
}

TEST_F(MarketsTest, WhoWhispersToANeighbourHasACustomer) {
    bring_in("Odo");
    set_up(arvid, "Swords", {{cell_with("Arvid", SWORD), 3, 1500}});
    until([&] { return shop_of("Arvid").stands; });
    pass(1, 0.05);
    arvid.send_whisper("Odo", "buy");
    // Odo pays the full price into the shop. Arvid is logged in, so he hears of it at once: the
    // kind of thing, how many, and the price.
    until([&] { return shop_of("Arvid").money == 1500; });
    EXPECT_TRUE(arvid.heard_text(GC_CHAT, "OfflineShopSellMsg 10 1 1500"));
}

}  // namespace
