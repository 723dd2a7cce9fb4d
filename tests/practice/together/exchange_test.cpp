// Two players trade: what both have seen changes hands, or nothing does.
#include "practice/service/together/exchange.h"

#include "engine/net/packet.h"
#include "practice/service/together/questions.h"
#include "tests/kit/practice_test.h"

using namespace practice;

namespace {

// The same numbers partly serve for orders and for news: START is also the 0 that told() looks for
// when a trade opens, and gold news is checked with a plain 3, the value of GOLD.
enum Order { START, LAY_DOWN, TAKE_BACK, GOLD, ACCEPT, CANCEL };
enum News : u8 { ITEM = 1, ACCEPTED = 4, ENDS = 5 };

// Both players start with known goods, so a test can compare all they own with one string. Orders
// go through the clients as packets; the outcome is read from the players on the server, and each
// wait lets one reach the other.
class ExchangeTest : public PracticeTest {
protected:
    // The body runs after the members below are set up, so both are logged in and looked up by the
    // time their bags are emptied.
    ExchangeTest() {
        // Walks over a copy of the items, since remove() changes the very map that would be
        // walked.
        for (Player* player : {&arvid, &selma})
            for (const auto& [cell, item] : std::map(player->character.bag.items()))
                player->character.bag.remove(cell, item.count);
        arvid.character.gold = 1000;
        selma.character.gold = 50;
        arvid.put_item(0, {&service->world.items.at(SWORD)});
        selma.put_item(0, {&service->world.items.at(POTION), 20});
    }

    // Leaves START as the last exchange news of both clients, so a test that goes on from here
    // can't mistake news of an earlier trade for its own.
    void begin() {
        arvids.send_exchange(START, selma.vid);
        agree();
        until([&] { return selma.exchange && told(selmas, START) && told(arvids, START); });
    }
    // What Selma's client heard is cleared before she answers. A test that begins a second trade
    // then waits for the new question, and what told() finds for her comes after this one.
    void agree() {
        until([&] { return selmas.heard_text(QUESTION, "Arvid ^WILL_YOU_TRADE*^"); });
        selmas.heard.clear();
        selmas.send_quest_confirm(true, arvid.character.id);
    }
    // Looks at the last exchange packet alone, so newer news hides older. The size is checked
    // first, which keeps the indexing off an empty packet when nothing has come yet. The field at
    // 3 depends on the news: the vnum for ITEM, the amount for gold, 1 or 0 for ACCEPTED.
    static bool told(const Client& client, u8 news, std::optional<i64> value = {}) {
        const Bytes last = client.last(GC_EXCHANGE);
        return last.size() == 170 && last[1] == news && (!value || i64(PacketField{last, 3}) == *value);
    }
    // Each acceptance here that is meant to count comes after this pause; one sent right after a
    // change doesn't bind.
    void look() { pass(1); }  // at what the other has changed
    // Sends both orders and returns without waiting, as the outcome differs: the caller waits for
    // ENDS or for a refusal.
    void both_accept() {
        look();
        for (Client* client : {&arvids, &selmas}) client->send_exchange(ACCEPT);
    }
    // Leaves out the cells, so moving a thing within a bag doesn't show. A player with an empty
    // bag is just his gold: "1000, 50 401:20" is Arvid without a thing and Selma with her potions.
    std::string owned() const {  // by both, as "gold vnum:count ..."
        std::string all;
        for (const Player* player : {&arvid, &selma}) {
            all += std::to_string(player->character.gold);
            for (const auto& [cell, item] : player->character.bag.items())
                all += fill_text(" %d:%d", item.kind->vnum, item.count);
            all += player == &arvid ? ", " : "";
        }
        return all;
    }

    static constexpr u32 SWORD = 10, LONG_SWORD = 40, POTION = 401, WREATH = 305, BOUND = 85002;
    static constexpr int BAG = int(Window::bag), QUESTION = 46;
    const std::string untouched = "1000 10:1, 50 401:20";
    // Has to stand before the two players: members are set up in the order they are declared, and
    // a player can be looked up once his client is logged in.
    Client &arvids = log_in("guest", 0), &selmas = log_in("guest2", 0);
    Player &arvid = service->player("Arvid"), &selma = service->player("Selma");
};

TEST_F(ExchangeTest, HandsOverWhatBothHaveAgreedTo) {
    begin();
    // After the order come value, position on the trading table, window and cell: the thing in
    // cell 0 of the bag goes to position 3.
    arvids.send_exchange(LAY_DOWN, 0, 3, BAG, 0);
    arvids.send_exchange(GOLD, 300);
    selmas.send_exchange(LAY_DOWN, 0, 0, BAG, 0);
    until([&] { return told(arvids, ITEM, POTION); });
    both_accept();
    until([&] { return told(arvids, ENDS) && told(selmas, ENDS); });
    until([&] { return arvids.heard_text(GC_CHAT, "TRADE_DONE") && selmas.heard_text(GC_CHAT, "TRADE_DONE"); });
    // Arvid pays 300 of 1000 and gets the potions, Selma has 50 + 300 and the sword.
    EXPECT_EQ(owned(), "700 401:20, 350 10:1");
    EXPECT_FALSE(arvid.exchange || selma.exchange);
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

// An agreement is undone twice by a change: first Selma takes back the potions she has accepted
// with, then the sword that Arvid offers vanishes from his bag.
TEST_F(ExchangeTest, NobodyIsHeldToWhatHeHasNotSeen) {
    begin();
    selmas.send_exchange(LAY_DOWN, 0, 0, BAG, 0);
    until([&] { return told(arvids, ITEM, POTION); });
    look();
    selmas.send_exchange(ACCEPT);
    until([&] { return told(arvids, ACCEPTED, 1); });

    // She changes her mind while his answer is on its way.
    selma.exchange->take_back(selma, 0);
    // Sent without a look, after the table has changed on the server: his yes was meant for the
    // potions and mustn't hand over anything without them.
    arvids.send_exchange(ACCEPT);
    until([&] { return arvids.last(GC_EXCHANGE)[2] == 1 && told(arvids, ACCEPTED, 0); });
    EXPECT_EQ(owned(), untouched);
    EXPECT_TRUE(arvid.exchange);

    // What he offers, he can't use up; what he no longer has, he doesn't offer any more.
    arvids.send_exchange(LAY_DOWN, 0, 0, BAG, 0);
    until([&] { return told(selmas, ITEM, SWORD); });
    arvids.send_item_use(0);
    until([&] { return arvids.heard_text(GC_CHAT, "^IS_OFFERED*^"); });
    EXPECT_EQ(owned(), untouched);
    look();
    selmas.send_exchange(ACCEPT);
    until([&] { return told(arvids, ACCEPTED, 1); });
    // Removed on the server, behind the back of the trade. Selma's yes from just before must fall
    // back to 0, or she would have agreed to a sword that isn't there.
    arvid.remove_item(0, 1);
    until([&] { return told(selmas, ACCEPTED, 0) && selmas.heard_text(GC_CHAT, "^ACCEPT_AGAIN*^"); });
    // Called on the server directly, so there is nothing to wait for. His yes stands alone after
    // hers was taken away, and nothing moves.
    arvid.exchange->accept(arvid);
    EXPECT_EQ(owned(), "1000, 50 401:20");
}

// While Selma talks to a merchant, Arvid is put off and no trade opens. Once she is done he asks
// again, and what he lays down before her answer must be kept until the trade begins.
TEST_F(ExchangeTest, BeginsOnceTheOtherAgreesAndHasTime) {
    const auto& merchants = selma.map.merchants();
    const auto hen_keeper = std::ranges::find(merchants, 9010u, [](const auto& one) { return one.second.race; });
    // Both are put on the merchant's spot, so that neither the click nor the request fails for
    // distance.
    selma.at = arvid.at = hen_keeper->second.at;
    selmas.send_on_click(hen_keeper->first);
    until([&] { return is_busy(selma); });
    arvids.send_exchange(START, selma.vid);
    until([&] { return arvids.heard_text(GC_CHAT, "Selma: ^ASK_LATER*^"); });
    // Ends her talk; the wait after it matters, as asking while she still counts as busy would
    // only be put off again.
    selmas.send_script_answer(2);
    until([&] { return !is_busy(selma); });

    // Who drags a thing onto somebody offers it before he is heard.
    arvids.send_exchange(START, selma.vid);
    arvids.send_exchange(LAY_DOWN, 0, 0, BAG, 0);
    agree();
    until([&] { return told(selmas, ITEM, SWORD); });
    // Asking somebody busy and offering too early are ordinary play, not mistakes of the client.
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

TEST_F(ExchangeTest, BothSeeTheBonusesOfAThing) {
    arvid.put_item(0, {&service->world.items.at(LONG_SWORD)});
    const ItemBonus first = arvid.character.bag.at(0)->bonuses[0];
    // With no bonus on the sword, the comparison at the end could hold for zeros and prove
    // nothing.
    ASSERT_NE(first.type, 0);
    begin();
    arvids.send_exchange(LAY_DOWN, 0, 0, BAG, 0);
    until([&] { return told(selmas, ITEM, LONG_SWORD); });
    const Bytes seen = selmas.last(GC_EXCHANGE);
    // The first bonus is a type byte at 53 and a signed 16-bit value right behind it, at 54.
    EXPECT_EQ(std::pair(int(seen[53]), int(i16(PacketField{seen, 54}))), std::pair(first.type, first.value));
}

TEST_F(ExchangeTest, AFullBagOrPurseKeepsAllWhereItIs) {
    // Cell 0 still holds the potions, so with wreaths from cell 1 on there is no free cell left
    // for the sword.
    for (int cell = 1; cell < Bag::CELLS; ++cell) selma.character.bag.put(cell, {&service->world.items.at(WREATH)});
    begin();
    arvids.send_exchange(LAY_DOWN, 0, 0, BAG, 0);
    until([&] { return told(selmas, ITEM, SWORD); });
    both_accept();
    // Both hear the same line, which names the one whose bag is too full, so Arvid learns that it
    // isn't his.
    for (const Client* client : {&arvids, &selmas})
        until([&] { return client->heard_text(GC_CHAT, "Selma: ^NO_ROOM_FOR_ALL*^"); });
    EXPECT_TRUE(arvid.character.bag.at(0));
    EXPECT_TRUE(arvid.exchange) << "they may agree on something else";

    // Her own offer makes room, as long as it is as tall.
    selmas.send_exchange(LAY_DOWN, 0, 0, BAG, 1);
    selmas.send_exchange(LAY_DOWN, 0, 1, BAG, 6);
    // Position 1 is asked for too, because the first wreath, at position 0, already has the same
    // vnum.
    until([&] { return told(arvids, ITEM, WREATH) && arvids.last(GC_EXCHANGE)[12] == 1; });
    both_accept();
    until([&] { return told(selmas, ENDS); });
    EXPECT_EQ(selma.character.bag.at(1)->kind->vnum, SWORD);

    constexpr i64 FULL = std::numeric_limits<i64>::max();
    // Selma's purse holds the largest i64, so adding even one piece would overflow. The trade must
    // find that out before it takes anything from Arvid.
    arvid.character.gold = selma.character.gold = FULL;
    begin();
    arvids.send_exchange(GOLD, MOST_AMOUNT);
    until([&] { return told(selmas, 3, MOST_AMOUNT); });
    both_accept();
    // Becomes true as soon as any newer exchange news reaches Selma, which shows that the
    // acceptances have got through.
    until([&] { return !told(selmas, 3, MOST_AMOUNT); });
    pass(1);
    EXPECT_EQ(arvid.character.gold, FULL);
    // With room in her purse the same offer goes through: 0 + MOST_AMOUNT for her, FULL -
    // MOST_AMOUNT for him.
    selma.character.gold = 0;
    both_accept();
    until([&] { return told(selmas, ENDS); });
    EXPECT_EQ(arvid.character.gold, FULL - MOST_AMOUNT);
    EXPECT_EQ(selma.character.gold, MOST_AMOUNT);
}

TEST_F(ExchangeTest, EndsWithNothingWhenSomebodyLeaves) {
    // Hanging up comes last, because every round begins with an answer from Selma's client.
    const std::function<void()> ways[] = {
        [&] { selmas.send_exchange(CANCEL); },
        [&] { arvid.kill(); },
        [&] { selma.warp("map_a2"); },
        [&] { selma.line.hang_up(); },
    };
    for (const auto& leave : ways) {
        // The second way leaves Arvid dead, and he has to stand again before the next trade can
        // begin.
        if (arvid.dead()) arvid.rise(false);
        begin();
        arvids.send_exchange(GOLD, 300);
        until([&] { return told(selmas, 3, 300); });
        // Gold is offered and his yes given, so only her yes is missing: the moment at which a
        // careless ending could cost him the 300.
        look();
        arvids.send_exchange(ACCEPT);
        until([&] { return told(selmas, ACCEPTED, 1); });
        leave();
        until([&] { return told(arvids, ENDS); });
        until([&] { return arvids.heard_text(GC_CHAT, " ^LEAVES_TRADE*^"); });
        EXPECT_FALSE(arvid.exchange);
        EXPECT_EQ(arvid.character.gold, 1000);
    }
    // Read from the account, as her line is gone by now.
    EXPECT_EQ(service->account("guest2")->characters[0]->gold, 50);
}

TEST_F(ExchangeTest, OffersOnlyWhatIsTheirs) {
    arvid.put_item(1, {&service->world.items.at(BOUND)});
    begin();
    // Each of these must be refused and noted as one mistake. 1001 is one piece more than Arvid
    // owns, and position 2 is empty when he wants to take something back from it.
    const std::function<void()> cheats[] = {
        [&] { arvids.send_exchange(START, selma.vid); },
        [&] { arvids.send_exchange(GOLD, 1001); },
        [&] { arvids.send_exchange(GOLD, -5); },
        [&] { arvids.send_exchange(LAY_DOWN, 0, 0, BAG, 1); },                // is bound to him
        [&] { arvids.send_exchange(LAY_DOWN, 0, 0, BAG, 7); },                // isn't there
        [&] { arvids.send_exchange(LAY_DOWN, 0, 0, int(Window::mall), 0); },  // isn't in his bag
        [&] { arvids.send_exchange(LAY_DOWN, 0, 23, BAG, 0); },               // is too tall for it
        [&] { arvids.send_exchange(TAKE_BACK, 0, 2); },
    };
    // Waits after each order, so every mistake belongs to a known one: after the first the list
    // holds 1, after the eighth 8. An order that was let through would leave the count short.
    for (size_t number = 0; number < std::size(cheats); ++number) {
        cheats[number]();
        until([&] { return mistakes().size() == number + 1; });
    }
    // The first offer is fine, the second puts the same cell on another position and makes the
    // ninth mistake. Selma must still see the sword at 0.
    for (const int position : {0, 6}) arvids.send_exchange(LAY_DOWN, 0, position, BAG, 0);
    until([&] { return mistakes().size() == std::size(cheats) + 1; });
    EXPECT_TRUE(told(selmas, ITEM, SWORD));
    EXPECT_EQ(selmas.last(GC_EXCHANGE)[12], 0) << "the same thing can't be offered twice";
}

// Odo acts by himself: he agrees, lays something down and accepts after Arvid. Whispered words
// make him change his offer or leave.
TEST_F(ExchangeTest, ANeighbourTradesAsHeIsAsked) {
    bring_in("Odo");
    arvids.send_exchange(START, service->player("Odo").vid);
    until([&] { return told(arvids, ITEM); });
    const i64 first = PacketField{arvids.last(GC_EXCHANGE), 3};
    arvids.send_whisper("Odo", "swap");
    // The same news with another vnum, since ITEM alone is still true of his first offer.
    until([&] { return told(arvids, ITEM) && !told(arvids, ITEM, first); });
    const i64 second = PacketField{arvids.last(GC_EXCHANGE), 3};
    arvids.send_whisper("Odo", "offer 1234");
    until([&] { return told(arvids, 3, 1234); });
    look();
    arvids.send_exchange(ACCEPT);
    until([&] { return told(arvids, ENDS); });
    // 1000 of his own and the 1234 that Odo was told to offer; Arvid gives nothing for it.
    EXPECT_EQ(arvid.character.gold, 2234);
    EXPECT_TRUE(arvid.character.bag.cell_with(service->world.items.at(u32(second))));

    arvids.send_exchange(START, service->player("Odo").vid);
    until([&] { return told(arvids, ITEM); });
    arvids.send_whisper("Odo", "leave-trade");
    until([&] { return told(arvids, ENDS); });
    EXPECT_EQ(mistakes(), std::vector<std::string>());
}

}  // namespace
