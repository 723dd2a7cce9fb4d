// The window in which two players trade, and both sides of one.
#include "practice/service/together/exchange.h"

#include "practice/service/say.h"
#include "src/Chat/testi_gioco.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/chat_manager.h"
#include "src/Network/network_manager.h"
#include "src/UI/Character/inventory_ui.h"
#include "src/UI/Display/target_menu.h"
#include "src/UI/Kit/questions.h"
#include "src/UI/Trade/exchange_ui.h"
#include "src/World/Player/player.h"
#include "tests/kit/client_test.h"
#include "tests/kit/told_client_test.h"

using namespace practice;

namespace {

// Plays the server by feeding messages to the client, and writes down what the window asks for.
// Each signal adds a word and a space to done, so a test can compare the order as well as the
// content.
class ExchangeWindowTest : public ToldClientTest {
protected:
    ExchangeWindowTest() {
        screen.size = {1000, 620};
        hear(say::exchange_starts(77));
        ui.exchange_accept.connect(&ui, [this] { done += "accept "; });
        ui.exchange_cancel.connect(&ui, [this] { done += "cancel "; });
        ui.vazo_offerti.connect(&ui, [this](i64 amount) { done += std::to_string(amount) + " "; });
        // Written as cell and then position, the reverse of the signal's arguments: "2:1" is bag
        // cell 2 offered at position 1.
        ui.item_offered.connect(&ui, [this](int position, int cell) { done += fill_text("%d:%d ", cell, position); });
        gc.chat.system_message.connect(&ui, [this](const std::string& text) { done += text + " "; });
    }
    // Tells the window what the server has accepted into an offer. The cell says where in the bag
    // the item lies and matters for the player's own side.
    void offer(bool mine, int position, u32 vnum, u32 count = 1, int cell = 0) {
        const ItemKind kind = {.vnum = vnum};
        hear(say::exchange_item(mine, position, {&kind, count}, cell));
    }
    void click_in_bag(int cell) { static_cast<UsesBagItems&>(ui).use_from_bag(cell); }
    void press_accept() {
        find_button(ui, interfaccia("EXCHANGE_ACCEPT"))->press();
        frame();
    }
    // Hands over what was noted and empties it, so each check sees what happened since the last
    // one.
    std::string heard() { return std::exchange(done, {}); }

    // Initialised before the constructor's body runs, which is why the signals can be connected
    // there.
    ExchangeUI& ui = window(gc, gc.exchange_ui);
    std::string done;
};

TEST_F(ExchangeWindowTest, ShowsBothOffers) {
    ui.start_exchange({"Odo |cffff0000il Grande|r", 22, 2}, 0);
    for (int position = 0; position < 3; ++position) offer(true, position, 10 + 50 * u32(position));
    offer(false, 0, 200);
    offer(false, 1, 401, 200);
    // An offer has 24 places, 0 to 23, so this item is dropped and his side keeps two.
    offer(false, 24, 401);
    // More than a trade can hold; the window shows MOST_AMOUNT instead.
    hear(say::exchange_gold(false, std::numeric_limits<i64>::max()));
    hear(say::exchange_gold(true, 1500));
    hear(say::exchange_accepted(false, true));
    EXPECT_EQ(ui.suo.items.size(), 2u);
    EXPECT_EQ(ui.suo.vazo, MOST_AMOUNT);
    look("trade");
    hear(say::exchange_accepted(false, false));
    hear(say::exchange_taken_back(true, 1));
    EXPECT_EQ(ui.mio.items.size(), 2u);
    EXPECT_EQ(ui.registro.size(), 3u) << "it begins, he agrees, he has to agree again";
}

// An item is offered at the first position where it fits. One that may not be given brings a
// message, while an empty cell, an item already offered or a lack of room brings nothing.
TEST_F(ExchangeWindowTest, OffersWhatCanBeGivenWhereThereIsRoom) {
    const auto own = [&](int cell, int vnum, u32 anti_flags = 0) {
        gc.items.put({ItemPlace::bag, cell}, {.vnum = vnum, .anti_flags = anti_flags});
    };
    own(0, 100);
    own(1, 401, ANTIFLAG_GIVE);
    own(2, 401);
    for (int cell : {0, 1, 7}) click_in_bag(cell);
    EXPECT_EQ(heard(), "0:0 " + testo("EXCHANGE_CANNOT_GIVE") + " ");
    offer(true, 0, 100, 1, 0);
    for (int cell : {0, 2}) click_in_bag(cell);
    EXPECT_EQ(heard(), "2:1 ") << "once is enough";
    // Together with position 0 the top row is now full, and these items reach down over three rows
    // of six. That leaves 18 to 23, where item 401 fits but the taller item 10 does not.
    for (int position = 1; position < 6; ++position) offer(true, position, 100, 1, 50 + position);
    own(3, 10);
    for (int cell : {3, 2}) click_in_bag(cell);
    EXPECT_EQ(heard(), "2:18 ") << "only the lowest row is free";
}

// What is typed is cut down to what the player owns, even where the digits exceed 64 bits. Other
// characters are skipped, so "1x2" gives 12, and zero is not offered at all.
TEST_F(ExchangeWindowTest, MoneyOfAnySizeIsTypedAndOfferedOnce) {
    const auto offer_money = [&](const char* digits) {
        ui.apri_vazo();
        frame();
        the_tree.input.text(digits);
        the_tree.input.key({.key = Key::enter});
        frame();
        return heard();
    };
    gc.points.set(POINT_GOLD, std::numeric_limits<i64>::max());
    EXPECT_EQ(offer_money("9223372036854775807"), "9223372036854775807 ");
    EXPECT_EQ(offer_money("9999999999999999999"), "9223372036854775807 ");
    gc.points.set(POINT_GOLD, 500);
    EXPECT_EQ(offer_money("1x2"), "12 ");
    EXPECT_EQ(offer_money("99999999"), "500 ");
    EXPECT_EQ(offer_money("0"), "");
    // Once the server has confirmed an amount it is final: asking again brings a message and no
    // question.
    hear(say::exchange_gold(true, 500));
    ui.apri_vazo();
    EXPECT_EQ(heard(), testo("EXCHANGE_CANT_EDIT_MONEY") + " ");
    EXPECT_FALSE(ui.domanda_vazo());
}

TEST_F(ExchangeWindowTest, AgreesOnlyToWhatThePlayerHasSeen) {
    press_accept();
    EXPECT_EQ(heard(), "accept ") << "for nothing, nothing";
    press_accept();
    EXPECT_EQ(heard(), "") << "the server has yet to answer";
    hear(say::exchange_accepted(true, false));

    offer(false, 0, 401);
    press_accept();
    EXPECT_EQ(heard(), "") << "it has just changed under the pointer";
    // A change on his side blocks the button for about a second; after 1.1 seconds it works again.
    pass(1.1);
    press_accept();
    EXPECT_EQ(heard(), "accept ");

    // Now the player gives 300 for nothing, so accepting opens a question first. Escape leaves it
    // without agreeing.
    hear(say::exchange_taken_back(false, 0));
    hear(say::exchange_gold(true, 300));
    pass(1.1);
    press_accept();
    ASSERT_TRUE(ui.conferma()) << "he would give for nothing";
    ui.conferma()->esc_premuto();
    EXPECT_EQ(heard(), "");
    press_accept();
    // A new amount must close the question, since a yes to 300 may not count for 500. The player
    // has to press again and gets a new question.
    hear(say::exchange_gold(true, 500));
    EXPECT_FALSE(ui.conferma()) << "it was about less";
    press_accept();
    ui.conferma()->answer(0);
    EXPECT_EQ(heard(), "accept ");

    // Escape neither closes the window nor sends a cancel. It stays until the server ends the
    // trade, and that ending is not answered with a cancel either.
    EXPECT_FALSE(static_cast<EscapeChainWindow&>(ui).esc_premuto());
    EXPECT_TRUE(ui.visible);
    hear(say::exchange_ends());
    EXPECT_FALSE(ui.visible);
    EXPECT_EQ(heard(), "");
}

// ---- In the village ----

TEST_F(ClientTest, TradesWithANeighbourAndWalksAway) {
    bring_in("Odo");
    enter_game();
    const u32 vid = service->player("Odo").vid;
    // Waits until the neighbour is in sight, picks the trade from his target menu and returns once
    // he has offered something. The code below relies on that when it reads his first item.
    const auto begin = [&] {
        until([&] { return gc.other(vid); });
        gc.targets.select(vid);
        for (const TargetMenuEntry& entry : gc.targets.aggiorna_menu_bersaglio())
            if (entry.key == "TARGET_MENU_TRADE") entry.action();
        until([&] { return is_shown(gc.exchange_ui) && !gc.exchange_ui->suo.items.empty(); });
    };
    begin();
    // Opens the bag, whose cells are clicked below.
    the_tree.input.key({.key = Key::i});
    const ItemCell given = {ItemPlace::bag, 0};
    // Both kinds are noted before the trade, because afterwards the items have changed hands and
    // the offers are over.
    const int vnum = gc.items.vnum_at(given), received = gc.exchange_ui->suo.items.begin()->second.vnum;
    gc.inventory_ui->cells->click(given.number);
    until([&] { return gc.exchange_ui->mio.items.size() == 1; });
    // His offer has only just appeared, so the button has to become usable first.
    pass(1.1);
    press_button(interfaccia("EXCHANGE_ACCEPT"));
    until([&] { return !is_shown(gc.exchange_ui); });
    EXPECT_TRUE(service->player("Odo").character.bag.cell_with(service->world.items.at(u32(vnum))));
    EXPECT_TRUE(arvid().character.bag.cell_with(service->world.items.at(u32(received))));

    begin();
    // Walking off ends the trade on both sides, in the client's window and in the service.
    gc.player()->position.x += 10.5f;
    until([&] { return !is_shown(gc.exchange_ui); });
    EXPECT_FALSE(arvid().exchange);

    begin();
    // A lost connection must free the neighbour too. The check waits until the client is playing
    // again, so the trade may not survive the return.
    arvid().line.hang_up();
    until([&] { return !is_shown(gc.exchange_ui); });
    until([&] { return playing(); });
    EXPECT_FALSE(service->player("Odo").exchange);
}

}  // namespace
