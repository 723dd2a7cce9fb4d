// Trades between players.
#include "practice/service/answers.h"
#include "practice/service/together/exchange.h"

namespace practice {

namespace answers {

namespace {

struct Trade : Packet<14> {
    enum Order : u8 { START, LAY_DOWN, TAKE_BACK, GOLD, ACCEPT, CANCEL };
    u8 order = at(1);
    i64 value = at(2);  // with whom, or how much
    u8 position = at(10);
    u8 window = at(11);
    u16 cell = at(12);
};

void start(Player& player, i64 vid) {
    constexpr float REACH = 30 * METRE;
    Player* partner = player.map.player(u32(vid));
    if (!partner || partner == &player) return player.line.mistake("wants to trade with %d, who isn't here", vid);
    if (player.exchange) return player.line.mistake("begins a second trade");
    if (glm::distance(player.at, partner->at) > REACH) return player.line.mistake("wants to trade from afar");
    if (partner->exchange || partner->dead() || player.dead()) return player.hear("^TRADES_ALREADY*^");
    player.map.add<Exchange>(player, *partner);
}

void trade(Player& player, const Trade& p) {
    if (p.order == Trade::START) return start(player, p.value);
    if (!player.exchange) return;  // the other has just ended it
    switch (p.order) {
        case Trade::LAY_DOWN:
            if (Window(p.window) != Window::bag) return player.line.mistake("offers what isn't in its bag");
            return player.exchange->lay_down(player, p.cell, p.position);
        case Trade::TAKE_BACK: return player.exchange->take_back(player, p.position);
        case Trade::GOLD: return player.exchange->lay_down_gold(player, p.value);
        case Trade::ACCEPT: return player.exchange->accept(player);
        default: return player.exchange->end();
    }
}

}  // namespace

const Answers EXCHANGES = {{27, trade}};

}  // namespace answers

}  // namespace practice
