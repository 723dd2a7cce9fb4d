/*
 * Runs the shops that players and neighbours leave standing on the maps. Each owner has one
 * OwnShop in _shops, which stays there with its wares and money when it is closed, until give_back
 * empties it or forget erases it. put_into_world and take_out_of_world decide whether it can be
 * seen, and looks_into of each player says whose shop he has open, which is how changes find their
 * audience. buy checks a purchase, pay books it, and the owner hears of it at once or, through
 * tell_sales, later.
 */
#include "practice/service/together/markets.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "engine/core/tree.h"
#include "engine/files/json.h"
#include "engine/platform/platform.h"
#include "engine/text/utf8.h"
#include "practice/service/footprints.h"
#include "practice/service/say/markets.h"
#include "practice/service/service.h"
#include "src/Services/item_room.h"

namespace practice {

namespace {

// Day, month, hour and minute get a leading zero, the year doesn't: five past nine on the seventh
// of March 2024 becomes 07.03.2024 09:05.
std::string written_time(double unix_time) {
    const LocalTime t = platform.local_time(unix_time);
    const auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    return fill_text("%s.%s.%d %s:%s", two(t.day), two(t.month), t.year, two(t.hour), two(t.minute));
}

// ---- As it is saved, by its owner's name ----

Json state_of(const OwnShop& shop) {
    std::vector<Json> wares, sales;
    // A ware's id and the time since when it lies there aren't saved; begin gives it new ones
    // through ware.
    for (const auto& [place, ware] : shop.wares) {
        wares.push_back(written(ware.item));
        wares.back().set("place", place);
        wares.back().set("price", ware.price);
        wares.back().set("buyer", ware.buyer);
    }
    for (const Sale& sale : shop.sales)
        sales.push_back(
            {{"buyer", sale.buyer},
             {"date", sale.date},
             {"vnum", sale.vnum},
             {"count", sale.count},
             {"price", sale.price},
             {"told", sale.told}}
        );
    return {
        {"stands", shop.stands},
        {"map", shop.map},
        {"at", shop.actor.at},
        {"direction", shop.actor.direction},
        {"model", shop.actor.race},
        {"sign", shop.sign},
        {"money", shop.money},
        {"visits", shop.visits},
        {"until", shop.until},
        {"more_places", i64(shop.more_places)},
        {"wares", wares},
        {"sales", sales},
    };
}

}  // namespace

bool OwnShop::has_place(int place) const {
    if (place < 0 || place >= PLACES) return false;
    // The usual places are open to everybody; each further one has a bit of its own. For place
    // USUAL_PLACES + 3 and more_places 8, 8 >> 3 & 1 is 1, so it is open.
    return place < USUAL_PLACES || (more_places >> (place - USUAL_PLACES) & 1);
}

// Each laying out gets a new id and a new time, even for the same item. buy relies on both to tell
// whether the buyer has seen this very ware at this price.
Ware Markets::ware(const Item& item, i64 price) {
    return {.id = ++_last_ware, .item = item, .price = price, .since = now()};
}

// Creates the shop if the owner has none. Ask standing instead where none should come into being.
OwnShop& Markets::of(const Character& owner) {
    OwnShop& shop = _shops[owner.id];
    shop.owner = owner.id;
    shop.actor.name = owner.name;
    shop.actor.kind = ActorKind::MERCHANT;
    return shop;
}

OwnShop* Markets::standing(u32 owner) {
    const auto found = _shops.find(owner);
    return found == _shops.end() || !found->second.stands ? nullptr : &found->second;
}

OwnShop* Markets::at(const GameMap& map, u32 vid) {
    // A closed shop keeps its last vid, so stands has to be asked as well.
    for (auto& [owner, shop] : _shops)
        if (shop.stands && shop.map == map.kind.name && shop.actor.vid == vid) return &shop;
    return nullptr;
}

// ---- From one start of the service to the next ----

void Markets::begin_neighbours() {
    constexpr int COLUMNS = 5;
    for (const auto& [name, kind] : _service.world.shops) {
        OwnShop& shop = of(*_service.account_with(name)->character(name));
        ItemRoom room(COLUMNS, OwnShop::USUAL_PLACES / COLUMNS);
        for (const ShopKind::Ware& one : kind.wares) {
            const ItemKind& item = _service.world.items.at(one.vnum);
            // The room hands out places by the item's height, and put marks them as taken before
            // the next ware asks. All wares of a neighbour therefore have to fit into the usual
            // places.
            const int place = room.place_for(item.height).value();
            room.put(place, item.height);
            shop.wares[place] = ware({&item, one.count}, one.price);
        }
        shop.map = _service.world.maps.front().name;
        shop.actor.at = kind.at;
        shop.actor.turn(kind.direction);
        shop.actor.race = kind.model;
        shop.sign = kind.sign;
        // The greatest time that a signed 32-bit number holds, so that close_old_ones passes these
        // by.
        shop.until = INT32_MAX;
        put_into_world(shop);
    }
}

void Markets::begin(const Json& saved) {
    begin_neighbours();
    for (const auto& [name, json] : saved.entries()) {
        Account* account = _service.account_with(name);
        // Neighbours' shops have just been built from the world's data, and whoever has no account
        // any more gets none.
        if (!account || account->kind->neighbour) continue;
        OwnShop& shop = of(*account->character(name));
        shop.map = json.get("map", "");
        shop.actor.at = json.get("at", Vec2());
        shop.actor.direction = json.get("direction", 0);
        shop.actor.race = json.get("model", ShopLook::FIRST_MODEL);
        shop.sign = json.get("sign", "");
        shop.money = json.get("money", i64(0));
        shop.visits = json.get("visits", 0u);
        shop.until = json.get("until", i64(0));
        // The bits were saved as a signed number; the cast brings back the same ones.
        shop.more_places = u64(json.get("more_places", i64(0)));
        for (const Json& one : json["wares"].items())
            if (const std::optional<Item> item = read_item(_service.world, one)) {
                // Sold wares come back with their buyer, so they stay sold and give_back won't
                // hand them out again.
                Ware& laid_out = shop.wares[one.get("place", 0)] = ware(*item, one.get("price", i64(1)));
                laid_out.buyer = one.get("buyer", "");
            }
        // A sale saved without "told" counts as told, so the owner isn't bothered with it again.
        for (const Json& one : json["sales"].items())
            shop.sales.push_back(
                {one.get("buyer", ""),
                 one.get("date", ""),
                 one.get("vnum", 0u),
                 one.get("count", 0u),
                 one.get("price", i64(0)),
                 one.get("told", true)}
            );
        // If its map no longer exists, the shop doesn't stand, but wares and money are there for
        // the owner to fetch.
        if (json.get("stands", false) && std::ranges::count(_service.world.maps, shop.map, &MapKind::name))
            put_into_world(shop);
    }
}

Json Markets::written() const {
    Json state = Json::object();
    // Shops named in the world's data are left out, as begin_neighbours makes them anew.
    for (const auto& [owner, shop] : _shops)
        if (!_service.world.shops.contains(shop.owner_name())) state.set(shop.owner_name(), state_of(shop));
    return state;
}

// ---- They come and go ----

void Markets::show(const OwnShop& shop, const Player& player) const {
    player.line.send(say::appears(shop.actor));
    player.line.send(say::details(shop.actor, {}, 0));
    player.line.send(say::shop_sign(shop));
}

void Markets::show_to(const Player& player) const {
    for (const auto& [owner, shop] : _shops)
        if (shop.stands && shop.map == player.map.kind.name) show(shop, player);
}

void Markets::put_into_world(OwnShop& shop) {
    shop.stands = true;
    // A new vid with each appearance, so one that was noted before a change of model no longer
    // finds the shop.
    shop.actor.vid = _service.new_vid();
    if (const GameMap* map = _service.child<GameMap>(shop.map))
        for (const Player* player : map->players()) show(shop, *player);
}

void Markets::take_out_of_world(OwnShop& shop) {
    shop.stands = false;
    _service.map(shop.map).tell_all(say::disappears(shop.actor.vid));
}

void Markets::set_up(OwnShop& shop, const Player& owner, const ShopLook& look) {
    constexpr float BEFORE_HIM = 3 * METRE;  // he'd stand in a boat or a tent that is nearer
    constexpr float ROOM = 2 * METRE;
    shop.map = owner.map.kind.name;
    // Things are gathered up to 5 metres around the owner, which covers the spots 3 metres away
    // and the room about them.
    const Footprints things(owner.map, owner.at, BEFORE_HIM + ROOM);
    // Measures from shop.actor.at, not from the spot given to is_free, so the candidate has to be
    // written there first. The shop itself must not stand yet: at distance 0 from itself it would
    // rule out every spot.
    const auto hides = [&](const auto& entry) {
        const OwnShop& other = entry.second;
        return other.stands && other.map == shop.map && glm::distance(other.actor.at, shop.actor.at) < ROOM;
    };
    const auto is_free = [&](Vec2 at) {
        return !things.cover(at, ROOM / 2) && !owner.map.has_anybody_near(at, ROOM) &&
               std::ranges::none_of(_shops, hides);
    };
    for (const int turn : {0, 90, 270, 180}) {  // beside or behind him, if something or somebody is there
        // Directions count in steps of five degrees. Direction 18 is 90 degrees, which leads 3
        // metres along x; with turn 90 it is 180 degrees, 3 metres against y.
        const float angle = glm::radians(float(owner.direction * 5 + turn));
        const Vec2 way = Vec2(std::sin(angle), std::cos(angle)) * BEFORE_HIM;
        shop.actor.at = owner.map.straight_on(owner.at, way);
        // Where the way is blocked before 2.7 of the 3 metres, the next side is tried. If none
        // will do, the last one, behind him, is kept.
        if (glm::distance(shop.actor.at, owner.at) > 0.9f * BEFORE_HIM && is_free(shop.actor.at)) break;
    }
    shop.actor.direction = owner.direction;
    shop.actor.race = look.model;
    shop.sign = cut_to_bytes(look.sign, ShopLook::LONGEST_SIGN);
    // Visits and sales begin anew with each setting up; wares and money stay as they are.
    shop.visits = 0;
    shop.sales.clear();
    shop.until = i64(platform.unix_time()) + A_DAY;
    put_into_world(shop);
}

void Markets::change_look(OwnShop& shop, const ShopLook& look) {
    shop.sign = cut_to_bytes(look.sign, ShopLook::LONGEST_SIGN);
    if (shop.actor.race == look.model) {
        _service.map(shop.map).tell_all(say::shop_sign(shop));
        return tell_all_in(shop, say::own_shop_title(shop.sign));
    }
    // The model belongs to the appearance, so the shop vanishes and comes back. Those who look
    // into it stay, since looks_into names the owner and not the vid.
    take_out_of_world(shop);
    shop.actor.race = look.model;
    put_into_world(shop);
    tell_place(shop, 0);  // that brings the model, too
}

void Markets::close(OwnShop& shop) {
    // This has to go out before looks_into is cleared below, because that is how the audience is
    // found.
    tell_all_in(shop, say::own_shop_answer(say::SHOP_END));
    for (Player* player : in(shop)) {
        player->looks_into = 0;
        if (player->character.id != shop.owner) player->hear(shop.owner_name() + ": ^SHOP_IS_CLOSED*^");
    }
    take_out_of_world(shop);
    if (const Player* owner = _service.find_player(shop.owner_name())) owner->line.send(say::own_shop_stands(false));
}

void Markets::close_old_ones() {
    // close leaves the entry in _shops, so the loop may go on after it.
    for (auto& [owner, shop] : _shops)
        if (shop.stands && double(shop.until) < platform.unix_time()) close(shop);
}

void Markets::forget(const Character& owner) {
    // Closed first, so that the map and everybody looking in hear of it; what is still inside is
    // then erased with the shop.
    if (OwnShop* shop = standing(owner.id)) close(*shop);
    _shops.erase(owner.id);
}

bool Markets::give_back(Player& owner) {
    OwnShop& shop = of(owner.character);
    owner.character.gold += std::exchange(shop.money, 0);
    // Sold wares are dropped, as their buyers have them. The others leave the shop only if the bag
    // takes them, so with a full bag the rest waits and the result is false.
    std::erase_if(shop.wares, [&](const auto& entry) {
        return !entry.second.buyer.empty() || owner.take(entry.second.item);
    });
    owner.refresh_points();
    return shop.wares.empty();
}

// ---- Who looks into one ----

std::vector<Player*> Markets::in(const OwnShop& shop) const {
    std::vector<Player*> all;
    for (const GameMap* map : _service.maps())
        for (Player* player : map->players())
            if (player->looks_into == shop.owner) all.push_back(player);
    return all;
}

// The owner isn't counted, though he is among those who get the packets.
u32 Markets::watchers(const OwnShop& shop) const {
    const std::vector<Player*> all = in(shop);
    return u32(std::ranges::count_if(all, [&](const Player* one) { return one->character.id != shop.owner; }));
}

void Markets::tell_all_in(const OwnShop& shop, const Bytes& packet) {
    for (const Player* player : in(shop)) player->line.send(packet);
}

void Markets::tell_visits(const OwnShop& shop) { tell_all_in(shop, say::own_shop_visits(shop.visits, watchers(shop))); }

void Markets::tell_place(const OwnShop& shop, int place, const Sale& sale) {
    const auto ware = shop.wares.find(place);
    for (Player* player : in(shop)) {
        // Whatever is sent is noted as shown, or buy would refuse it. A place without a ware is
        // sent just the same, which is how it gets emptied.
        if (ware != shop.wares.end()) player->shown_wares.insert(ware->second.id);
        const bool own = player->character.id == shop.owner;
        player->line.send(say::own_shop_place(shop, place, {own, watchers(shop)}, sale));
    }
}

void Markets::look_into(Player& player, OwnShop& shop) {
    // The former shop is left first, so that those who stay there get the right number of
    // watchers.
    look_away(player);
    const bool own = player.character.id == shop.owner;
    player.looks_into = shop.owner;
    // The owner's own looks don't count as visits.
    shop.visits += !own;
    for (const auto& [place, ware] : shop.wares) player.shown_wares.insert(ware.id);
    player.line.send(say::own_shop(shop, {own, watchers(shop)}));
    tell_visits(shop);
}

void Markets::look_away(Player& player) {
    // looks_into is cleared before the counting, so he is no longer included. If the shop has
    // closed meanwhile there is nobody to tell.
    const OwnShop* shop = standing(std::exchange(player.looks_into, 0));
    if (shop) tell_visits(*shop);
}

// ---- Buying ----

std::vector<Markets::Hit> Markets::find(const Player& who, const Search& search) const {
    std::vector<Hit> hits;
    for (const auto& [owner, shop] : _shops) {
        if (!shop.stands || owner == who.character.id) continue;
        for (const auto& [place, ware] : shop.wares) {
            // A vnum of 0 wants every kind, and both ends of the price range are included.
            const bool wanted = search.vnum == 0 || search.vnum == ware.item.kind->vnum;
            const bool affordable = search.least <= ware.price && ware.price <= search.most;
            if (wanted && affordable && ware.buyer.empty()) hits.push_back({&shop, place});
        }
    }
    // The cheapest come first; equal prices keep the order in which they were found.
    std::ranges::stable_sort(hits, {}, [](const Hit& hit) { return hit.ware().price; });
    return hits;
}

// buy has to have checked the gold and handed over the item. The money waits in the shop until
// give_back, and the ware keeps its place, marked with the buyer's name.
void Markets::pay(OwnShop& shop, Ware& ware, Player& buyer) {
    buyer.character.gold -= ware.price;
    buyer.refresh_points();
    shop.money += ware.price;
    ware.buyer = buyer.name;
    const Sale sale = {
        .buyer = buyer.name,
        .date = written_time(platform.unix_time()),
        .vnum = ware.item.kind->vnum,
        .count = ware.item.count,
        .price = ware.price,
    };
    // The newest sale stands first; buy takes front() for the packet right after this.
    shop.sales.insert(shop.sales.begin(), sale);
    if (Player* owner = _service.find_player(shop.owner_name())) tell_sales(*owner);
}

void Markets::tell_sales(Player& owner) {
    const auto found = _shops.find(owner.character.id);
    if (found == _shops.end()) return;
    // Walked from the back, so the owner hears the oldest first. Each is marked as told in the
    // same step and isn't repeated.
    for (Sale& sale : std::views::reverse(found->second.sales))
        if (!std::exchange(sale.told, true))
            owner.tell_client(fill_text("OfflineShopSellMsg %d %d %d", sale.vnum, sale.count, sale.price));
}

say::ShopAnswer Markets::buy(Player& player, u32 owner, int place) {
    constexpr double TO_SEE_IT = 1;  // what has just replaced something else can't have been meant
    OwnShop* shop = standing(owner);
    if (!shop || owner == player.character.id) return say::SHOP_NO_SUCH_PLACE;
    const auto found = shop->wares.find(place);
    if (found == shop->wares.end()) return say::SHOP_NO_SUCH_PLACE;
    Ware& ware = found->second;
    if (!ware.buyer.empty()) return say::SHOP_SOLD_OUT;
    // If a ware was laid out at 100.0, a purchase at 100.4 is refused and one at 101.0 goes
    // through, provided it has been shown to him.
    if (!player.shown_wares.contains(ware.id) || now() - ware.since < TO_SEE_IT) return say::SHOP_NO_SUCH_PLACE;
    if (ware.price > player.character.gold) return say::SHOP_NO_MONEY;
    // The bag is tried last and before any payment: if it is full, neither gold nor ware has
    // changed.
    if (!player.take(ware.item)) return say::SHOP_BAG_FULL;
    pay(*shop, ware, player);
    tell_place(*shop, place, shop->sales.front());
    return say::SHOP_DONE;
}

}  // namespace practice
