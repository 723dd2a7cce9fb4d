// Merchants.
#include <string_view>
#include <utility>

#include "practice/service/answers.h"
#include "practice/service/service.h"
#include "practice/service/story.h"

namespace practice {

namespace answers {

namespace {

// How whoever has a workshop says what to bring.
constexpr std::pair<std::string_view, const char*> GREETINGS[] = {
    {"refine", "^SMITH_GREETS*^"},
    {"brew", "^HERBALIST_GREETS*^"},
    {"sashes", "^WEAVER_GREETS*^"},
};

// Carries only the vid that was clicked; click() finds out whether a player's shop or a merchant
// stands behind it.
struct Click : Packet<5> {
    u32 vid = at(1);
};
// The first that applies answers: a player's shop under this vid, the merchant's orders for the
// client, a story, and only then greeting and wares. The merchant may still be null while the
// shops are asked, so nothing may use it before the test that follows them.
void click(Player& player, const Click& p) {
    constexpr float EARSHOT = 20 * METRE;
    const Merchant* merchant = player.map.merchant(p.vid);
    Markets& markets = player.map.service.markets;
    if (OwnShop* shop = markets.at(player.map, p.vid)) return markets.look_into(player, *shop);
    if (!merchant || merchant->type->animal) return;
    if (player.dead()) return player.line.mistake("talks to a merchant, but is dead");
    if (glm::distance(merchant->at, player.at) > EARSHOT) return player.hear("^TOO_FAR_AWAY*^");
    if (!merchant->type->orders.empty()) return player.tell_client(merchant->type->orders);
    if (player.line.child<Stories>()->talk(merchant->type->vnum)) return;
    // There is no return in this loop, so one who has a workshop and also sells things greets
    // first and then opens his shop.
    for (const auto& [workshop, greeting] : GREETINGS)
        if (workshop == merchant->type->workshop) player.hear(greeting);
    if (merchant->type->sells.empty()) return;
    // trade() buys from and sells to whoever is noted here, and refuses to work while nobody is.
    player.merchant = merchant;
    player.line.send(say::shop(*merchant));
}

// Needs player.merchant, which trade() has tested. Gold is taken only after the item has found
// room, so a full bag costs nothing. Having exactly the price is enough.
say::ShopAnswer buy(Player& player, u8 position) {
    const Item* item = player.merchant->wares.at(position);
    if (!item) return say::SHOP_NO_SUCH_PLACE;
    if (item->kind->price > player.character.gold) return say::SHOP_NO_MONEY;
    if (!player.take(*item)) return say::SHOP_BAG_FULL;
    player.character.gold -= item->kind->price;
    return say::SHOP_DONE;
}

// A count of 0 means the whole stack: with 20 in the cell, 0 sells 20, 5 sells 5, and 21 is
// refused. Cells from Bag::CELLS on hold what is worn and can't be sold.
say::ShopAnswer sell(Player& player, u16 cell, u32 count) {
    const Item* item = cell < Bag::CELLS ? player.character.bag.at(cell) : nullptr;
    if (!item || count > item->count) return say::SHOP_NO_SUCH_PLACE;
    if (count == 0) count = item->count;
    // Pay first: removing the whole stack erases the item that this pointer leads to.
    player.character.gold += item->kind->paid() * count;
    player.remove_item(cell, count);
    return say::SHOP_DONE;
}

struct Shop : Packet<58> {
    enum Order : u8 { CLOSE, BUY, SELL_ALL, SELL };
    u8 order = at(1);
    // Starts at the same byte as sold_cell; the order tells which of the two counts.
    u8 position = at(59);  // to buy
    u16 cell = at(58);     // to sell all that is in it ...
    u16 sold_cell = at(59);
    u32 count = at(61);  // ... or so many
};
void trade(Player& player, const Shop& p) {
    if (!player.merchant) return player.line.mistake("trades with nobody");
    const auto answer = [&](say::ShopAnswer answer) {
        player.line.send(say::shop_answer(answer));
        player.refresh_points();
    };
    switch (p.order) {
        case Shop::BUY: return answer(buy(player, p.position));
        case Shop::SELL_ALL: return answer(sell(player, p.cell, 0));
        case Shop::SELL: return answer(sell(player, p.sold_cell, p.count));
        // Any order but the three above ends the trade, and it takes a new click to begin another.
        default: player.merchant = nullptr; return player.line.send(say::shop_answer(say::SHOP_END));
    }
}

}  // namespace

const Answers TRADE = {{CG_ON_CLICK, click}, {CG_SHOP, trade}};

}  // namespace answers

}  // namespace practice
