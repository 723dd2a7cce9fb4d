// Trades between players.
#include "practice/service/answers.h"
#include "practice/service/together/exchange.h"
#include "practice/service/together/questions.h"

namespace practice {

namespace answers {

namespace {

// Turns a client's trade packets into calls on the Exchange that two players share. START goes
// through start() and a question to the partner, whose consent leads to begin(), and begin()
// creates the Exchange. Until then player.exchange is null, and the one thing trade() accepts is a
// first offer, kept in the line's notes.
struct Trade : Packet<14> {
    enum Order : u8 { START, LAY_DOWN, TAKE_BACK, GOLD, ACCEPT, CANCEL };
    u8 order = at(1);
    i64 value = at(2);  // with whom, or how much
    u8 position = at(10);
    u8 window = at(11);
    u16 cell = at(12);
};

// Whoever drags a thing onto somebody asks for a trade and offers it at once: until the other agrees, it waits.
struct FirstOffer {
    std::optional<int> cell;
};

// Only the first one's being busy is tested, so begin() asks both ways round.
bool can_trade(const Player& player, const Player& partner) {
    constexpr float REACH = 30 * METRE;
    return &player.map == &partner.map && glm::distance(player.at, partner.at) <= REACH && !is_busy(player);
}

void begin(Player& asker, Player& partner) {
    // Taken out of the notes at once, so it can't slip into a later trade.
    const std::optional<int> first = std::exchange(asker.line.notes.get_or_add<FirstOffer>().cell, {});
    // Checked anew, because either may have walked off or become busy before the answer.
    if (!can_trade(asker, partner) || !can_trade(partner, asker)) {
        for (Player* one : {&asker, &partner}) one->hear("^CANT_TRADE_NOW*^");
        return;
    }
    asker.map.add<Exchange>(asker, partner);
    if (first) asker.exchange->lay_down(asker, *first, 0);
}

void start(Player& player, i64 vid) {
    Player* partner = player.map.player(u32(vid));
    if (!partner || partner == &player) return player.line.mistake("wants to trade with %d, who isn't here", vid);
    if (player.exchange) return player.line.mistake("begins a second trade");
    if (!can_trade(player, *partner)) return player.hear("^CANT_TRADE_NOW*^");
    // Forgets an offer left from an earlier request.
    player.line.notes.set(FirstOffer());
    ask(player, *partner, "^WILL_YOU_TRADE*^", begin);
}

void trade(Player& player, const Trade& p) {
    const bool is_in_bag = Window(p.window) == Window::bag;
    if (p.order == Trade::START) return start(player, p.value);
    if (!player.exchange) {  // not yet, or the other has just ended it
        if (p.order == Trade::LAY_DOWN && is_in_bag) player.line.notes.set(FirstOffer{p.cell});
        return;
    }
    switch (p.order) {
        case Trade::LAY_DOWN:
            if (!is_in_bag) return player.line.mistake("offers what isn't in its bag");
            return player.exchange->lay_down(player, p.cell, p.position);
        case Trade::TAKE_BACK: return player.exchange->take_back(player, p.position);
        case Trade::GOLD: return player.exchange->lay_down_gold(player, p.value);
        case Trade::ACCEPT: return player.exchange->accept(player);
        // CANCEL and unknown orders both end his part in the trade.
        default: return player.exchange->leave(player);
    }
}

}  // namespace

const Answers EXCHANGES = {{CG_EXCHANGE, trade}};

}  // namespace answers

}  // namespace practice
