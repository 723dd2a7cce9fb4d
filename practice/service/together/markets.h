// The shops that players set up. They stand on the map and sell while their owners are away, and survive the service's
// end.
//
//     OwnShop& shop = service.markets.of(player.character);
//     shop.wares[0] = service.markets.ware(sword, 1500);
//     service.markets.set_up(shop, player, {.sign = "2Good swords", .model = 30004});
//     service.markets.look_into(guest, shop);  // he hears of every change, until he leaves it
//
// Those that `shops` in practice/world.json lists are always there, and belong to neighbours.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/bytes.h"
#include "practice/service/actors.h"
#include "practice/service/say.h"
#include "src/Rules/own_shop_prices.h"

namespace practice {

class PracticeService;

struct Ware {
    u32 id = 0;  // no other one ever has it
    Item item = {};
    i64 price = 0;           // of all pieces together
    std::string buyer = {};  // empty: it is for sale
    double since = 0;        // when it was laid out
};

struct Sale {
    std::string buyer = {}, date = {};
    u32 vnum = 0, count = 0;
    i64 price = 0;
    bool told = false;  // to the shop's owner
};

struct ShopLook {
    std::string sign = {};  // its style's digit, and the title
    u32 model = FIRST_MODEL;

    static constexpr u32 FIRST_MODEL = 30000;
    static constexpr int MODELS = 13, STYLES = 6;
    static constexpr size_t LONGEST_SIGN = 46;
};

// Everybody has one, though it may not stand. What is in it then, its owner has yet to fetch.
struct OwnShop {
    static constexpr int PLACES = 80, USUAL_PLACES = 40;  // the others are opened one by one

    u32 owner = 0;  // the character's id
    bool stands = false;
    Actor actor = {};  // how it stands there, under its owner's name
    std::string map = {};
    std::string sign = {};
    std::map<int, Ware> wares = {};  // by place
    i64 money = 0;                   // that it has taken in
    std::vector<Sale> sales = {};    // the newest first
    u32 visits = 0;
    i64 until = 0;        // when it closes, in seconds since 1970
    u64 more_places = 0;  // a bit for each opened one

    const std::string& owner_name() const { return actor.name; }
    bool has_place(int place) const;
    bool is_empty() const { return wares.empty() && money == 0; }
};

class Markets {
public:
    static constexpr i64 A_DAY = 24 * 60 * 60;

    explicit Markets(PracticeService& its_service) : _service(its_service) {}
    void begin(const Json& saved);
    Json written() const;

    OwnShop& of(const Character& owner);
    OwnShop* standing(u32 owner);  // null: none does
    OwnShop* at(const GameMap& map, u32 vid);
    Ware ware(const Item& item, i64 price);

    // ---- They come and go ----
    void set_up(OwnShop& shop, const Player& owner, const ShopLook& look);  // in front of him
    void change_look(OwnShop& shop, const ShopLook& look);
    void close(OwnShop& shop);
    void close_old_ones();
    void forget(const Character& owner);  // who is no more
    bool give_back(Player& owner);        // false: his bag is full, and the rest waits for him
    void show_to(const Player& player) const;

    // ---- Who looks into one hears what happens there ----
    void look_into(Player& player, OwnShop& shop);
    void look_away(Player& player);
    void tell_place(const OwnShop& shop, int place, const Sale& sale = {});
    void tell_all_in(const OwnShop& shop, const Bytes& packet);

    // ---- Buying ----
    struct Hit {
        const OwnShop* shop;
        int place;
        const Ware& ware() const { return shop->wares.at(place); }
    };
    struct Search {
        u32 vnum = 0;  // 0: anything
        i64 least = 0, most = OwnShopPrices::HIGHEST_PRICE;
    };
    std::vector<Hit> find(const Player& who, const Search& search) const;  // for sale; the cheapest first
    // Only what he has been shown there, so that nobody gets something else than he wanted.
    say::ShopAnswer buy(Player& player, u32 owner, int place);
    void tell_sales(Player& owner);  // of which he hasn't heard yet: he may have been away

private:
    std::vector<Player*> in(const OwnShop& shop) const;
    u32 watchers(const OwnShop& shop) const;  // without its owner
    void tell_visits(const OwnShop& shop);
    void show(const OwnShop& shop, const Player& player) const;  // on the map
    void put_into_world(OwnShop& shop);
    void take_out_of_world(OwnShop& shop);
    void pay(OwnShop& shop, Ware& ware, Player& buyer);
    void begin_neighbours();

    PracticeService& _service;
    std::map<u32, OwnShop> _shops;  // by owner
    u32 _last_ware = 0;
};

}  // namespace practice
