#include "practice/service/say/markets.h"

#include "engine/net/packet_writer.h"
#include "src/Network/opcodes.h"
#include "src/Packets/market_fields.h"

namespace practice {

namespace say {

namespace {

constexpr size_t WARE = 128, SALE = 66;

Bytes ware(const OwnShop& shop, int place, const std::string& name) {
    const auto found = shop.wares.find(place);
    if (found == shop.wares.end()) return Bytes(WARE);
    const Ware& ware = found->second;
    return packet_of(
        ware.id,
        ware.item.kind->vnum,
        ware.price,
        ware.item.count,
        u8(place),
        stones_and_bonuses(&ware.item),
        u8(!ware.buyer.empty()),
        fixed_text<25>(name),
        shop.owner
    );
}
Bytes ware(const OwnShop& shop, int place) {
    const auto found = shop.wares.find(place);
    return ware(shop, place, found == shop.wares.end() ? "" : found->second.buyer);
}

Bytes entry(const Sale& sale) {
    return packet_of(fixed_text<25>(sale.buyer), fixed_text<25>(sale.date), sale.vnum, sale.count, sale.price);
}

Bytes sign(const OwnShop& shop) { return packet_of(fixed_text<ShopLook::LONGEST_SIGN>(shop.sign)); }

}  // namespace

Bytes shop_sign(const OwnShop& shop) { return packet_of(GC_OFFLINE_SHOP_SIGN, shop.actor.vid, sign(shop)); }

Bytes own_shop(const OwnShop& shop, const ShopView& view) {
    constexpr size_t MOST_SALES = 80;
    Bytes wares, sales;
    for (int place = 0; place < OwnShop::PLACES; ++place) append(wares, ware(shop, place));
    // The newest one comes last.
    const size_t told = view.own ? std::min(shop.sales.size(), MOST_SALES) : 0;
    for (size_t i = told; i-- > 0;) append(sales, entry(shop.sales[i]));
    sales.resize(MOST_SALES * SALE);
    return sized_packet(
        GC_OFFLINE_SHOP,
        MarketNews::START,
        shop.actor.vid,
        wares,
        shop.visits,
        sign(shop),
        view.own ? shop.money : 0,
        view.watchers,
        sales,
        shop.more_places,
        u32(shop.until),
        shop.actor.race,
        u8(view.own)
    );
}

Bytes own_shop_place(const OwnShop& shop, int place, const ShopView& view, const Sale& sale) {
    return sized_packet(
        GC_OFFLINE_SHOP,
        MarketNews::UPDATE,
        u8(place),
        ware(shop, place),
        shop.visits,
        view.watchers,
        sign(shop),
        view.own ? shop.money : 0,
        entry(view.own ? sale : Sale()),
        shop.more_places,
        u32(shop.until),
        shop.actor.race
    );
}

Bytes own_shop_answer(ShopAnswer answer) { return sized_packet(GC_OFFLINE_SHOP, answer); }
Bytes own_shop_money(i64 money) { return sized_packet(GC_OFFLINE_SHOP, MarketNews::MONEY, money); }
Bytes own_shop_stands(bool it_does) { return sized_packet(GC_OFFLINE_SHOP, MarketNews::STANDS, u8(it_does)); }
Bytes own_shop_visits(u32 visits, u32 watchers) {
    return sized_packet(GC_OFFLINE_SHOP, MarketNews::VISITS, visits, watchers);
}
Bytes own_shop_title(const std::string& sign) {
    return sized_packet(GC_OFFLINE_SHOP, MarketNews::TITLE, fixed_text<ShopLook::LONGEST_SIGN>(sign));
}

Bytes wares_found(const FoundPage& page) {
    Bytes hits;
    for (const Markets::Hit& hit : page.hits) append(hits, ware(*hit.shop, hit.place, hit.shop->owner_name()));
    return sized_packet(GC_SHOPSEARCH_SET, page.page, page.all, u16(page.hits.size()), hits);
}

}  // namespace say

}  // namespace practice
