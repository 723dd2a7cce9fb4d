// What lies in the shops of players, and what was sold there.
//
//     if (const MarketItemRecord& ware = wares[place]; ware.is_for_sale()) ...
#pragma once

#include <string>

#include "src/Services/item_record.h"

struct MarketItemRecord {
    u32 id = 0;
    ItemRecord item = {};    // its number is 0: nothing lies there
    i64 price = 0;           // of all pieces together
    int pos = 0;             // its place in the shop
    u32 owner_id = 0;        // whose shop that is
    bool sold = false;       // and still on show
    std::string buyer = {};  // of a sold one; what a search finds tells the seller here

    bool empty() const { return item.vnum == 0; }
    bool is_for_sale() const { return !empty() && !sold; }
    friend bool operator==(const MarketItemRecord&, const MarketItemRecord&) = default;
};

// The first half of a shop's places is always open, the others are as its owner has opened them: a bit for each.
inline constexpr int MARKET_PLACES = 80, MARKET_PAGE = 40;
inline bool market_place_is_open(int place, u64 more_places) {
    return place < MARKET_PAGE || (more_places >> (place - MARKET_PAGE) & 1);
}

struct MarketSaleLogEntry {
    std::string nome = {};  // the buyer's
    std::string data = {};  // when it was, as the server writes it
    u32 vnum = 0, count = 0;
    i64 prezzo = 0;  // 0: nothing was sold
};
