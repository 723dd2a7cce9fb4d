// Players' shops as they lie in packets.
//
//     if (const MarketItemRecord ware = p.wares[0].record(); !ware.empty()) ...
#pragma once

#include "src/Packets/item_fields.h"
#include "src/Player/market_records.h"

struct MarketItem : Packet<128> {
    u32 id = at(0);
    u32 vnum = at(4);  // 0: whatever else stands here, nothing lies there
    i64 price = at(8);
    i32 count = at(16);
    u8 pos = at(20);
    std::vector<u32> sockets = pieces<u32>(21, ITEM_SOCKETS);
    std::vector<ItemBonus> bonuses = bonuses_in(bytes(53, ITEM_BONUSES_SIZE));
    u8 status = at(98);
    std::string buyer = line(99, 25);
    u32 owner_id = at(124);

    MarketItemRecord record() const {
        if (vnum == 0) return {};
        std::vector<ItemBonus> attrs = bonuses;
        std::erase_if(attrs, [](const ItemBonus& bonus) { return bonus.type == 0; });
        return {
            .id = id,
            .item = {.vnum = int(vnum), .count = count, .sockets = sockets, .attrs = attrs},
            .price = price,
            .pos = pos,
            .owner_id = owner_id,
            .sold = status == 1,
            .buyer = buyer,
        };
    }
};

struct MarketSale : Packet<66> {
    std::string buyer = line(0, 25), date = text(25, 25);
    u32 vnum = at(50), count = at(54);
    i64 price = at(58);

    MarketSaleLogEntry record() const { return {buyer, date, vnum, count, price}; }
};

struct MarketNews : Packet<4> {
    enum Kind : u8 {
        START = 0,
        END = 1,
        UPDATE = 2,
        BOUGHT = 4,  // up to 9 and 19: why not
        MONEY = 13,
        STANDS = 14,
        VIEWS = 15,
        WATCHERS = 16,
        VISITS = 17,
        TITLE = 18,
    };
    u8 kind = at(3);
};

// All of a shop (START) ...
struct MarketStart : Packet<15607> {
    u32 vid = at(4);
    std::vector<MarketItem> wares = pieces<MarketItem>(8, 80);
    u32 views = at(10248);
    std::string sign = line(10252, 46);  // it may begin with the digit of its style
    i64 money = at(10298);
    u32 watchers = at(10306);
    std::vector<MarketSale> sales = pieces<MarketSale>(10310, 80);  // the newest last
    u64 more_places = at(15590);                                    // a bit for each beyond the first 40
    i32 until = at(15598);                                          // when it closes, on the server's clock
    u32 model = at(15602);
    static constexpr size_t OWN_AT = 15606;
    u8 own = at(OWN_AT);
};
// ... and what has changed at one place (UPDATE).
struct MarketUpdate : Packet<277> {
    u8 place = at(4);
    std::vector<MarketItem> ware = pieces<MarketItem>(5, 1);
    u32 views = at(133);
    u32 watchers = at(137);
    std::string sign = line(141, 46);
    i64 money = at(187);
    std::vector<MarketSale> sale = pieces<MarketSale>(195, 1);
    u64 more_places = at(261);
    i32 until = at(269);
    u32 model = at(273);
};

// Smaller news: how often it was looked into or by how many now, both (VISITS), and what its sign says.
struct MarketCount : Packet<8> {
    u32 count = at(4);
};
struct MarketCounts : Packet<12> {
    u32 views = at(4), watchers = at(8);
};
struct MarketTitle : Packet<50> {
    std::string sign = line(4, 46);
};

// A page of what a search in all shops has found.
struct MarketHits : Packet<11> {
    u16 page = at(3);
    u32 all = at(5);
    u16 count = at(9);
    std::vector<MarketItem> wares = pieces<MarketItem>(11, count);
};
