// Buys in his friend's shop when he is asked to: the cheapest thing that is there.
#include <algorithm>

#include "practice/service/neighbours/neighbour.h"
#include "practice/service/say.h"
#include "src/Packets/market_fields.h"

namespace practice {

namespace {

// Only opens the shop, found by its owner's name. The buying follows in look_around(), once the
// shop's wares arrive.
void come_and_buy(Neighbour& me, const std::string&) {
    const auto is_his = [&me](const auto& shop) { return shop.second.name == me.friend_name; };
    const auto shop = std::ranges::find_if(me.shops, is_his);
    if (shop == me.shops.end()) me.answer("I don't see your shop here.");
    else me.send_on_click(shop->first);
}

void look_around(Neighbour& me, const MarketStart& p) {
    const MarketItem* cheapest = nullptr;
    // Passes over what isn't for sale. Among equal prices the first stays: of 500, 300 and 300 it
    // is the second ware.
    for (const MarketItem& ware : p.wares)
        if (ware.record().is_for_sale() && (!cheapest || ware.price < cheapest->price)) cheapest = &ware;
    if (!cheapest) me.answer("There is nothing left in your shop.");
    // `cheapest` points into the packet, so the record itself is copied for later. With nothing to
    // buy, an empty one fills its place and `any` keeps it from being ordered.
    me.soon([&me, any = cheapest != nullptr, ware = cheapest ? cheapest->record() : MarketItemRecord()] {
        if (any) me.send_offline_shop(MarketOrder::BUY, {}, "", ware.owner_id, ware.pos);
        // Sent in either case, so that he doesn't remain a guest of the shop.
        me.send_offline_shop(MarketOrder::LEAVE);
    });
}

void be_sorry(Neighbour& me, const Packet<4>&) { me.answer("I can't afford anything in your shop."); }

// Packets of the shop share one kind; the byte at 3 tells them apart.
const PacketTable<Neighbour> NEWS = {
    {.kind_at = 3},
    {{MarketNews::START, look_around}, {say::SHOP_NO_MONEY, be_sorry}},
};
const Manners MARKETS = {{GC_OFFLINE_SHOP, NEWS}};
const Wishes BUYING = {{"buy", come_and_buy}};

}  // namespace

}  // namespace practice
