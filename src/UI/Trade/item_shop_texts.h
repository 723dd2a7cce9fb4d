// Texts and sums of the item mall, as its windows write them.
#pragma once

#include <algorithm>

#include "engine/text/numbers.h"
#include "src/Chat/chat_codes.h"
#include "src/Chat/testi_gioco.h"
#include "src/Rules/item_shop_articles.h"
#include "src/Services/items.h"

inline std::string semplice(std::string_view key) { return without_codes(testo(key)); }

inline std::string cifra(i64 amount) { return grouped(std::max<i64>(0, amount)); }
inline std::string in_coins(i64 amount) { return formatta("ITEMSHOP_PRICE_NEW", cifra(amount)); }
inline std::string in_tokens(i64 amount) {
    return fill_text("%s x %s", cifra(amount), item_name(ItemShopArticle::GETTONE_COSTUME));
}
