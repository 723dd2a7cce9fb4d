/*
 * Sells the articles of the world's mall and keeps the clients that have looked at them up to
 * date. welcome() remembers the account and sends the goods, unless the client already knows the
 * present edition. sell() checks, hands over, charges and notes a purchase; like reprice() it then
 * tells the visitors about the article and raises the number of the edition, so that older copies
 * of the catalogue are sent anew.
 */
#include "practice/service/village/mall.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/core/tree.h"
#include "engine/net/packet_writer.h"
#include "engine/platform/platform.h"
#include "practice/service/village/workbench.h"
#include "src/Network/opcodes.h"

namespace practice {

namespace {

constexpr u32 TOKEN = ItemShopArticle::GETTONE_COSTUME;

enum News : u8 { CATALOGUE = 0, PURCHASES = 1, BALANCE = 3, ARTICLE = 6 };

Bytes news(News what, const Bytes& content) {
    constexpr u32 HEAD = 6;
    // The length covers the six bytes of HEAD as well as the content.
    return packet_of(GC_ITEMSHOP, u32(HEAD + content.size()), u8(what), content);
}

Bytes written(const ItemShopArticle& article) {
    constexpr i64 SOLD = 0;
    // Order and width of the fields make up the format, hence the casts: one of another size would
    // shift everything after it.
    return packet_of(
        article.id,
        article.vnum,
        article.price,
        u32(article.top),
        article.discount,
        u32(article.time),
        u32(article.added),
        SOLD,
        zeros<8>,
        u32(article.max),
        article.currency
    );
}

Bytes written(const Account& account, const Purchase& purchase) {
    const LocalTime t = platform.local_time(double(purchase.time));
    // These are 19 characters, which fit into the field of 21 below.
    const std::string
        date = fill_text("%04d-%02d-%02d %02d:%02d:%02d", t.year, t.month, t.day, t.hour, t.minute, t.second);
    return packet_of(
        zeros<4>,
        fixed_text<25>(account.name),
        fixed_text<21>(date),
        u32(purchase.time),
        fixed_text<16>("127.0.0.1"),
        zeros<4>,
        purchase.vnum,
        u32(purchase.count),
        purchase.price,
        purchase.currency
    );
}

}  // namespace

bool take_all(Player& player, const ItemKind& kind, u32 count) {
    std::vector<Item> stacks;
    // Splits the count into stacks: 450 of a kind with at most 200 become 200, 200 and 50.
    // kind.most must be above 0, or this would never end.
    for (; count > 0; count -= stacks.back().count) stacks.emplace_back(&kind, std::min(count, kind.most));
    // Everything is tried on a copy first, so that the real bag stays as it is when something
    // doesn't fit.
    Bag afterwards = player.character.bag;
    for (const Item& stack : stacks) {
        const auto cell = afterwards.place_for(stack);
        if (!cell) return false;
        const Item* there = afterwards.at(*cell);
        // The chosen cell may already hold some of the kind, and they are added because this puts
        // down the whole new stack.
        afterwards.put(*cell, stack.part(stack.count + (there ? there->count : 0)));
    }
    for (const Item& stack : stacks) player.take(stack);
    return true;
}

// Editions count up from the time of the start, so one that a client remembers from before a
// restart is hardly taken for the present one.
Mall::Mall(PracticeService& its_service) : _service(its_service), _catalogue(int(platform.unix_time())) {
    for (const MallKind::Offer& offer : _service.world.mall.offers) _offers.push_back({offer});
}

Mall::Offer* Mall::find(u32 id) {
    return find_in(_offers, id, [](const Offer& offer) { return offer.article.id; });
}

// ---- What a visitor hears ----

void Mall::welcome(Player& player, int known_catalogue) {
    constexpr u32 UNCHANGED = 9999;
    _visitors.insert(player.line.account->name);
    const i64 balance = player.line.account->coins;
    // UNCHANGED stands where the number of categories would be, and no goods follow.
    if (known_catalogue == _catalogue)
        return player.line.send(news(CATALOGUE, packet_of(balance, u32(_catalogue), UNCHANGED)));

    // Sorted into shelves first, because each level is sent with its count in front.
    std::map<int, std::map<int, std::vector<const Offer*>>> shelves;
    for (const Offer& offer : _offers) shelves[offer.category][offer.subcategory].push_back(&offer);
    Bytes goods = packet_of(balance, u32(_catalogue), u32(shelves.size()));
    for (const auto& [category, subcategories] : shelves) {
        append(goods, packet_of(u8(category), u8(subcategories.size())));
        for (const auto& [subcategory, offers] : subcategories) {
            append(goods, packet_of(u8(subcategory), u16(offers.size())));
            for (const Offer* offer : offers) append(goods, written(offer->article));
        }
    }
    player.line.send(news(CATALOGUE, goods));
}

void Mall::tell_purchases(Player& player) const {
    const Account& account = *player.line.account;
    Bytes rows = packet_of(u32(account.purchases.size()));
    for (const Purchase& purchase : account.purchases) append(rows, written(account, purchase));
    player.line.send(news(PURCHASES, rows));
}

void Mall::tell_balance(Player& player, const Purchase* bought) const {
    const Account& account = *player.line.account;
    // The byte says whether a purchase follows.
    Bytes balance = packet_of(account.coins, u8(bought != nullptr));
    if (bought) append(balance, written(account, *bought));
    player.line.send(news(BALANCE, balance));
}

void Mall::tell_visitors(const Bytes& packet) const {
    // Goes by who is on a map now. An account that has left stays among the visitors and hears of
    // changes again when it returns.
    for (const GameMap* map : _service.maps())
        for (const Player* player : map->players())
            if (_visitors.contains(player->line.account->name)) player->line.send(packet);
}

void Mall::tell(const Offer& offer) const { tell_visitors(news(ARTICLE, written(offer.article))); }

// ---- Selling ----

void Mall::sell(Player& player, u32 id, int count) {
    constexpr double ON_ITS_WAY = 3;  // seconds: he may have accepted a price that he hadn't heard the end of
    Offer* offer = find(id);
    if (!offer || count < 1 || count > offer->article.most_at_once())
        return player.line.mistake("buys %d of article %d, which isn't sold so", count, id);
    ItemShopArticle& article = offer->article;
    Account& account = *player.line.account;
    const i64 price = article.price_of(count);
    if (article.expired() || article.max < count) return player.hear("^MALL_SOLD_OUT*^");
    // After a new price at 100 on the clock, nothing is sold before 103.
    if (now() < offer->repriced + ON_ITS_WAY) return player.hear("^MALL_OTHER_PRICE*^");
    if (price > (article.for_tokens() ? owned(player, TOKEN) : account.coins)) return player.hear("^MALL_TOO_POOR*^");
    // The last step that can refuse, and the first that changes anything. Payment comes after it,
    // so a full bag costs him nothing.
    if (!take_all(player, _service.world.items.at(article.vnum), u32(count))) return player.hear("^BAG_FULL*^");

    if (article.for_tokens()) pay(player, {.needs = {{TOKEN, u32(price)}}});
    else account.coins -= price;
    article.max -= count;
    account.purchases.push_back({i64(platform.unix_time()), article.vnum, u32(count), price, article.currency});
    // The pointer to the new purchase is good only until the list grows again, so it is used at
    // once.
    tell_balance(player, &account.purchases.back());
    tell(*offer);
    ++_catalogue;
}

void Mall::reprice(u32 id, i64 price) {
    // The id must be that of an offer, as the result of find() is used unasked.
    Offer& offer = *find(id);
    offer.article.price = price;
    // From here sell() refuses the article for a few seconds.
    offer.repriced = now();
    tell(offer);
    ++_catalogue;
}

}  // namespace practice
