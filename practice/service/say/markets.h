// What the service says to its clients about the shops of players; the rest stands in say.h.
#pragma once

#include "practice/service/together/markets.h"

namespace practice {

namespace say {

Bytes shop_sign(const OwnShop& shop);  // above it

// For those who look into one. Only its owner hears how the business goes.
struct ShopView {
    bool own = false;
    u32 watchers = 0;
};
Bytes own_shop(const OwnShop& shop, const ShopView& view);
Bytes own_shop_place(const OwnShop& shop, int place, const ShopView& view, const Sale& sale);
Bytes own_shop_answer(ShopAnswer answer);
Bytes own_shop_money(i64 money);
Bytes own_shop_stands(bool it_does);
Bytes own_shop_visits(u32 visits, u32 watchers);
Bytes own_shop_title(const std::string& sign);

struct FoundPage {
    u16 page = 0;  // the first one is 0
    u32 all = 0;   // hits on all pages
    std::vector<Markets::Hit> hits = {};
};
Bytes wares_found(const FoundPage& page);

}  // namespace say

}  // namespace practice
