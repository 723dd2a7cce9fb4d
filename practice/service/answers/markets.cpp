// The shops of players: looking into them, buying, searching, and what their owners do.
#include "practice/service/say/markets.h"

#include <algorithm>
#include <set>

#include "practice/service/answers.h"
#include "practice/service/naming.h"
#include "practice/service/service.h"
#include "src/Network/client_orders.h"

namespace practice {

namespace answers {

namespace {

Markets& markets(const Player& player) { return player.map.service.markets; }

void answer(const Player& player, say::ShopAnswer answer) { player.line.send(say::own_shop_answer(answer)); }

// ---- Whoever comes to one ----

struct Order : Packet<58> {
    // The orders for CG_OFFLINE_SHOP share this layout, with their kind in byte 1. Those that need
    // more, such as Add and Decoration, have their own fields from byte 58 on.
    std::string title = text(2, 50);
    u32 owner = at(53);
    u8 place = at(57);
};
void leave(Player& player, const Order&) { markets(player).look_away(player); }
void buy(Player& player, const Order& p) { answer(player, markets(player).buy(player, p.owner, p.place)); }

struct Search : Packet<45> {
    u16 page = at(21);
    u16 page_size = at(23);
    i64 least = at(25);
    i64 most = at(33);
    u32 vnum = at(41);
};
void search(Player& player, const Search& p) {
    constexpr size_t MOST = 40;
    const std::vector<Markets::Hit> all = markets(player).find(player, {p.vnum, p.least, p.most});
    // A page size of 0 becomes 1 and one of 100 becomes 40, so a page is neither empty by size nor
    // too long.
    const size_t size = std::clamp<size_t>(p.page_size, 1, MOST);
    // Pages count from 0. Of 90 hits at 40 a page, page 2 runs from 80 to 90; page 3 would start
    // at 120, is held at 90 and comes out empty. Both ends stay within the list.
    const size_t first = std::min(p.page * size, all.size()), end = std::min(first + size, all.size());
    const std::vector<Markets::Hit> hits(all.begin() + long(first), all.begin() + long(end));
    // Only the wares of this page are noted as shown to him, not all that were found.
    for (const Markets::Hit& hit : hits) player.shown_wares.insert(hit.ware().id);
    player.line.send(say::wares_found({p.page, u32(all.size()), hits}));
}

// ---- Its owner ----

OwnShop* own(const Player& player) {
    // Reports the mistake itself when there is none, so callers just return on null.
    OwnShop* shop = markets(player).standing(player.character.id);
    if (!shop) player.line.mistake("has no shop that stands");
    return shop;
}

// Takes the money at once and has no way back, so callers ask for it after all other checks. When
// it is too little, the owner has been told already.
bool pay(Player& player, i64 price) {
    if (player.character.gold < price) return answer(player, say::SHOP_NO_MONEY), false;
    player.character.gold -= price;
    player.refresh_points();
    return true;
}

void press_button(Player& player, const Order&) {
    // This gives him his shop even if it doesn't stand, unlike own, which counts that as a
    // mistake.
    OwnShop& shop = markets(player).of(player.character);
    player.tell_client(fill_text("OfflineShopSetFlag %d", shop.more_places));
    if (shop.stands) return markets(player).look_into(player, shop);
    // Wares can be left in a shop that is closed. He has to get them back first, as set_up takes
    // only an empty one.
    player.tell_client(shop.is_empty() ? "OpenOfflineShop" : "OpenBackAllItem");
}

// What can be laid out at a place: all that lies in a cell of his bag.
const Item* offered(const Player& player, const OwnShop& shop, u8 window, u16 cell, int place, i64 price) {
    // Worn items have cells from CELLS on and can't be sold from there.
    const bool in_bag = Window(window) == Window::bag && cell < Bag::CELLS;
    const Item* item = in_bag ? player.character.bag.at(cell) : nullptr;
    // Checks against what the shop holds now. Two pieces of one packet that name the same place
    // both pass, which is why set_up compares them itself.
    const bool possible = item && shop.has_place(place) && !shop.wares.contains(place);
    if (possible && price > 0 && price <= OwnShopPrices::HIGHEST_PRICE) return item;
    player.line.mistake("can't sell what is in cell %d of %d at place %d for %d", cell, window, place, price);
    return nullptr;
}

void lay_out(Player& player, OwnShop& shop, u16 cell, int place, i64 price) {
    // Copied first, because remove_item empties the cell. Call this only after offered has agreed
    // to the same cell and place.
    const Item item = *player.character.bag.at(cell);
    player.remove_item(cell, item.count);
    shop.wares[place] = markets(player).ware(item, price);
}

struct Stock : Packet<20> {
    u8 window = at(8);
    u16 cell = at(9);
    i64 price = at(11);
    u8 place = at(19);
};
struct SetUp : Packet<53> {
    std::string title = text(1, 46);
    u32 model = at(48);
    u8 style = at(52);
    // The pieces follow the 53 bytes before them, 20 bytes each: the second starts at 73.
    std::vector<Stock> stock = pieces<Stock>(53, OwnShop::PLACES);
};

// The models are a range without its end: the last one allowed is FIRST_MODEL + MODELS - 1.
bool is_look(const std::string& title, u32 model, int style) {
    const bool known_model = model >= ShopLook::FIRST_MODEL && model < ShopLook::FIRST_MODEL + ShopLook::MODELS;
    return !what_it_is_called(title).empty() && known_model && style < ShopLook::STYLES;
}

// Goes over the stock twice: first it only checks, then it pays and lays out. A single bad piece
// thus stops everything while bag, money and shop are still untouched.
void set_up(Player& player, const SetUp& p) {
    OwnShop& shop = markets(player).of(player.character);
    if (shop.stands || !shop.is_empty()) return player.line.mistake("has a shop already");
    // is_look would refuse this too, but as a mistake of the client; a bad name is the player's
    // own and he is told.
    if (what_it_is_called(p.title).empty()) return player.hear("^NAME_UNFIT*^");
    if (!is_look(p.title, p.model, p.style) || p.stock.empty()) return player.line.mistake("sets up no proper shop");
    std::set<int> cells, places;
    for (const Stock& one : p.stock) {
        if (!offered(player, shop, one.window, one.cell, one.place, one.price)) return;
        cells.insert(one.cell);
        places.insert(one.place);
    }
    // A set keeps equal numbers once: cells 4, 4 and 5 make a set of 2 for 3 pieces. The cells
    // alone are enough, since offered lets only the bag pass.
    if (cells.size() < p.stock.size() || places.size() < p.stock.size())
        return player.line.mistake("offers something twice");
    if (!pay(player, OwnShopPrices::SETTING_UP)) return;
    for (const Stock& one : p.stock) lay_out(player, shop, one.cell, one.place, one.price);
    // The sign is the style's digit with the title behind it: style 2 and "Swords" make "2Swords".
    // change_title and decorate count on that one digit.
    markets(player).set_up(shop, player, {std::to_string(p.style) + what_it_is_called(p.title), p.model});
    player.line.send(say::own_shop_stands(true));
}

struct Add : Packet<70> {
    u8 window = at(58);
    u16 cell = at(59);
    u8 place = at(61);
    i64 price = at(62);
};
void add(Player& player, const Add& p) {
    OwnShop* shop = own(player);
    if (!shop || !offered(player, *shop, p.window, p.cell, p.place, p.price)) return;
    lay_out(player, *shop, p.cell, p.place, p.price);
    // Told after the ware is in place, so that its new state goes out.
    markets(player).tell_place(*shop, p.place);
}

struct OfPlace : Packet<59> {
    u8 place = at(58);
};
void take_back(Player& player, const OfPlace& p) {
    OwnShop* shop = own(player);
    if (!shop) return;
    const auto ware = shop->wares.find(p.place);
    if (ware == shop->wares.end()) return answer(player, say::SHOP_NO_SUCH_PLACE);
    // With a buyer the ware is sold, and only its place is cleared. Without one it has to fit into
    // the bag first, or it stays in the shop.
    if (ware->second.buyer.empty() && !player.take(ware->second.item)) return answer(player, say::SHOP_BAG_FULL);
    shop->wares.erase(ware);
    markets(player).tell_place(*shop, p.place);
}

void get_all_back(Player& player, const Order&) {
    // Only for a shop that is closed. close comes through here too, and has to end the standing
    // first.
    if (markets(player).standing(player.character.id)) return player.line.mistake("empties a shop that stands");
    if (!markets(player).give_back(player)) answer(player, say::SHOP_BAG_FULL);
}

void close(Player& player, const Order& p) {
    OwnShop* shop = own(player);
    if (!shop) return;
    markets(player).close(*shop);
    // If the bag can't take it all, the shop is closed nevertheless, and he can ask for the rest
    // again with GET_ALL_BACK.
    get_all_back(player, p);
}

void take_money(Player& player, const Order&) {
    OwnShop* shop = own(player);
    if (!shop) return;
    // Reads the money and sets it to 0 in one step, so the answer below reports 0.
    player.character.gold += std::exchange(shop->money, 0);
    player.refresh_points();
    player.line.send(say::own_shop_money(shop->money));
}

void clear_sales(Player& player, const Order&) {
    if (OwnShop* shop = own(player)) shop->sales.clear();
    // Sent even if no shop stands, after own has reported that.
    player.tell_client("ClearOfflineShopLog");
}

void change_title(Player& player, const Order& p) {
    OwnShop* shop = own(player);
    const std::string title = what_it_is_called(p.title);
    if (title.empty()) return player.hear("^NAME_UNFIT*^");
    if (!shop) return;
    // Keeps the style's digit and the model: "2Swords" with the new title "Axes" becomes "2Axes".
    markets(player).change_look(*shop, {shop->sign.substr(0, 1) + title, shop->actor.race});
}

struct Decoration : Packet<110> {
    std::string sign = text(58, 50);
    u8 model = at(108);
    u8 style = at(109);
};
void decorate(Player& player, const Decoration& p) {
    OwnShop* shop = own(player);
    // The packet counts models from 0, while the shop keeps the full number.
    const u32 model = ShopLook::FIRST_MODEL + p.model;
    // The sign brings its digit along: "3Bows" needs style 3, and "Bows" is checked as the title.
    // starts_with comes first, so substr(1) never meets an empty sign.
    const bool proper = p.sign.starts_with(std::to_string(p.style)) && is_look(p.sign.substr(1), model, p.style);
    if (!proper) return player.line.mistake("decorates his shop with \"%s\", %d, %d", p.sign, p.model, p.style);
    if (shop) markets(player).change_look(*shop, {what_it_is_called(p.sign), model});
}

void open_place(Player& player, const OfPlace& p) {
    constexpr int MORE = OwnShop::PLACES - OwnShop::USUAL_PLACES;
    if (p.place >= MORE) return player.line.mistake("opens place %d of %d", p.place, MORE);
    OwnShop& shop = markets(player).of(player.character);
    // One bit for each additional place: place 3 sets the value 8, and opening it again changes
    // nothing. The 1 is widened first, because a shift of a plain int would not reach beyond its
    // own bits.
    shop.more_places |= u64(1) << p.place;
    player.tell_client(fill_text("OfflineShopSetFlag %d", shop.more_places));
    // The additional places come after the usual ones, so number 0 here is place USUAL_PLACES of
    // the shop. Without a standing shop the bit is kept all the same.
    if (shop.stands) markets(player).tell_place(shop, OwnShop::USUAL_PLACES + p.place);
}

void stay_longer(Player& player, const Order&) {
    OwnShop* shop = own(player);
    // The shop is tested first, so nobody pays for one that doesn't stand.
    if (!shop || !pay(player, OwnShopPrices::ANOTHER_DAY)) return;
    // Added to the end already set, not to the present time, so days bought one after another add
    // up.
    shop->until += Markets::A_DAY;
    markets(player).tell_place(*shop, 0);  // it brings the time, too
}

using enum MarketOrder::Kind;
// Byte 1 chooses the handler.
const PacketTable<Player> ORDERS = {
    {.kind_at = 1},
    {
        {LEAVE, leave},
        {BUY, buy},
        {ADD, add},
        {TAKE_BACK, take_back},
        {CLOSE, close},
        {PRESS_BUTTON, press_button},
        {CHANGE_TITLE, change_title},
        {TAKE_MONEY, take_money},
        {CLEAR_SALES, clear_sales},
        {DECORATE, decorate},
        {OPEN_PLACE, open_place},
        {GET_ALL_BACK, get_all_back},
        {STAY_LONGER, stay_longer},
    },
};
// Only CG_OFFLINE_SHOP goes through the second table; setting up and searching have packets of
// their own.
const Answers MARKETS = {{CG_OFFLINE_SHOP, ORDERS}, {CG_MY_OFFLINE_SHOP, set_up}, {CG_SHOP_SEARCH, search}};

}  // namespace

}  // namespace answers

}  // namespace practice
