/*
 * Turns a player's spin into a paid, stored and announced prize in two steps. spin() checks the
 * request, draws the prize, takes tickets or coins, lays the prize into the account's mall and
 * shows the client ten sectors. done() follows when the wheel has stopped: it hands the prize
 * over, announces it and rolls for the jackpot. Between the two, _turning remembers the spin under
 * the account's name. Daily counts and coin limits are worked out from the account's purchases;
 * the jackpot, the latest winners and the closing times live in the Wheel itself.
 */
#include "practice/service/village/wheel.h"

#include <algorithm>
#include <cmath>

#include "engine/core/tree.h"
#include "engine/platform/chance.h"
#include "practice/service/service.h"

namespace practice {

namespace {

constexpr u32 TICKET = 77077;
// Tickets for one spin, by tier - 1. BEST_TIER has to agree with this and the other tables of
// three that are indexed by tier.
constexpr int TICKETS[] = {1, 2, 6}, BEST_TIER = 3;
constexpr i64 DAY = 24 * 60 * 60;

struct Limit {
    int days;
    i64 coins;
};
constexpr Limit LIMITS[] = {{1, 20000}, {7, 50000}, {30, 150000}};

// Coins paid for spins within a window that slides with the clock: for 7 days it reaches back
// 604800 seconds. Spins for tickets are recorded at price 0 and add nothing.
i64 spent(const Account& account, int days) {
    const i64 since = i64(platform.unix_time()) - days * DAY;
    i64 sum = 0;
    for (const Purchase& purchase : account.purchases)
        if (purchase.vnum == Purchase::SPIN && purchase.time > since) sum += purchase.price;
    return sum;
}

// {19, 1} and {27, 5} become "19|1#27|5"; an empty list becomes an empty text.
std::string listed(const std::vector<WheelPrize>& prizes) {
    std::string list;
    for (const auto& [vnum, count] : prizes) list += fill_text(list.empty() ? "%d|%d" : "#%d|%d", vnum, count);
    return list;
}

// One cell has to hold them all: two stacks of 3 tickets don't pay for a spin that needs 6.
std::optional<int> tickets_in(const Bag& bag, u32 needed) {
    for (const auto& [cell, item] : bag.items())
        if (item.kind->vnum == TICKET && item.count >= needed) return cell;
    return {};
}

}  // namespace

Wheel::Wheel(PracticeService& its_service) : _service(its_service), _jackpot(its_service.world.mall.wheel.jackpot) {}

// ---- What one sees before it turns ----

void Wheel::tell_costs(Player& player) const {
    const auto& [bronze, silver, gold] = _service.world.mall.wheel.costs;
    player.tell_client(fill_text("SetWheelTierCosts %d %d %d", bronze, silver, gold));
    tell_tiers(player);
}

void Wheel::tell_tiers(Player& player) const {
    enum State { CLOSED = 0, READY = 2 };
    const auto closed = _closed_until.find(player.line.account->name);
    // Rounded up, so that with 0.3 seconds left the client hears 1 and not 0 while objection()
    // still refuses. Entries that have run out stay in the map and count as open.
    const int seconds = closed == _closed_until.end() ? 0 : int(std::ceil(closed->second - now()));
    if (seconds > 0) player.tell_client(fill_text("WheelTierState %d %d", int(CLOSED), seconds));
    else player.tell_client(fill_text("WheelTierState %d 0", int(READY)));
    const Account& account = *player.line.account;
    const int most = _service.world.mall.wheel.spins;
    player.tell_client(fill_text("WheelSpins %d %d %d", spins_today(account, true), spins_today(account, false), most));
}

void Wheel::tell_prizes(Player& player, int tier) const {
    const auto& tiers = _service.world.mall.wheel.prizes;
    if (tier < 1 || tier > int(tiers.size())) return player.line.mistake("asks for tier %d of the wheel", tier);
    std::vector<WheelPrize> prizes;
    // The preview shows the greatest count of each prize; a spin may win fewer.
    for (const auto& [vnum, most] : tiers[size_t(tier - 1)]) prizes.push_back({int(vnum), int(most)});
    player.tell_client(fill_text("SetWheelPreviewData %d %s", tier, listed(prizes)));
}

void Wheel::tell_winners(Player& player) const {
    std::string list;
    for (const auto& [name, spin] : _winners)
        list += fill_text("%s|%d|%d|%d#", name, spin.prize.vnum, spin.prize.count, spin.tier);
    player.tell_client("SetWheelHistory " + list);
}

void Wheel::tell_jackpot(Player& player) const { player.tell_client(fill_text("SetWheelJackpot %d", _jackpot)); }

void Wheel::tell_limits(Player& player) const {
    std::string line = "SetWheelLimits";
    for (const auto& [days, coins] : LIMITS) line += fill_text(" %d %d", spent(*player.line.account, days), coins);
    player.tell_client(line);
}

// ---- Paying ----

int Wheel::spins_today(const Account& account, bool with_tickets) const {
    // Whole days since the epoch, so the count starts again at midnight UTC, unlike the sliding
    // windows of spent().
    const i64 today = i64(platform.unix_time()) / DAY;
    return int(std::ranges::count_if(account.purchases, [&](const Purchase& purchase) {
        return purchase.vnum == Purchase::SPIN && purchase.time / DAY == today && (purchase.price == 0) == with_tickets;
    }));
}

// Expects a tier from 1 to 3, since it indexes the tables with it. Tickets and coins each have
// their own daily count, and the coin limits don't touch ticket spins.
const char* Wheel::objection(const Player& player, int tier, bool with_ticket) const {
    const Account& account = *player.line.account;
    const MallKind::Wheel& wheel = _service.world.mall.wheel;
    const auto closed = _closed_until.find(account.name);
    if (tier > 1 && closed != _closed_until.end() && now() < closed->second) return "^WHEEL_RESTS*^";
    if (spins_today(account, with_ticket) >= wheel.spins) return "^WHEEL_ENOUGH*^";
    if (with_ticket) return tickets_in(player.character.bag, u32(TICKETS[tier - 1])) ? nullptr : "^MALL_TOO_POOR*^";
    const i64 cost = wheel.costs[size_t(tier - 1)];
    // Every window has to have room for the new cost. With 19000 spent today, a spin for 1500
    // would make 20500 and is refused; one for 1000 lands on 20000 and passes.
    for (const auto& [days, coins] : LIMITS)
        if (spent(account, days) + cost > coins) return "^WHEEL_ENOUGH*^";
    return cost > account.coins ? "^MALL_TOO_POOR*^" : nullptr;
}

// Only after objection() has returned null for the same arguments: the cell with the tickets is
// dereferenced unchecked.
void Wheel::pay(Player& player, int tier, bool with_ticket) {
    Account& account = *player.line.account;
    const i64 cost = with_ticket ? 0 : _service.world.mall.wheel.costs[size_t(tier - 1)];
    if (with_ticket) {
        const u32 needed = u32(TICKETS[tier - 1]);
        player.remove_item(*tickets_in(player.character.bag, needed), needed);
    }
    account.coins -= cost;
    // A tenth in whole coins: 1505 adds 150, and a ticket adds nothing.
    _jackpot += cost / 10;
    // Ticket spins are recorded too, as spins_today() finds them by their price of 0.
    account.purchases.push_back({i64(platform.unix_time()), Purchase::SPIN, 1, cost, 0});
    _service.mall.tell_balance(player, &account.purchases.back());
}

// ---- Spinning ----

// Of a tier that holds none so rare, the most common ones.
WheelPrize Wheel::any_of(int tier, WheelPrize::Rarity rarity) const {
    std::vector<WheelPrize> fitting;
    // The rarity asked for comes first; the others serve only while nothing has been found. If a
    // tier holds only rare and super rare prizes, a common draw ends at the rare ones.
    for (const WheelPrize::Rarity wanted : {rarity, WheelPrize::COMMON, WheelPrize::RARE, WheelPrize::SUPER_RARE}) {
        if (!fitting.empty()) break;
        for (const auto& [vnum, most] : _service.world.mall.wheel.prizes[size_t(tier - 1)])
            if (const WheelPrize prize = {int(vnum), int(most)}; prize.rarity() == wanted) fitting.push_back(prize);
    }
    // The world file's check refuses a tier without prizes unless spins is 0, and then objection()
    // turns every spin down before a draw.
    WheelPrize prize = one_of(fitting);
    prize.count = platform.random_whole(1, prize.count);
    return prize;
}

WheelPrize Wheel::draw(int tier) const {
    constexpr double RARE[] = {0.05, 0.1, 0.2}, SUPER_RARE[] = {0.01, 0.03, 0.08};
    // One number decides both: in tier 1, below 0.01 is super rare, from there to 0.06 rare, the
    // rest common. In tier 3 the bounds are 0.08 and 0.28.
    const double luck = platform.random(), best = SUPER_RARE[tier - 1];
    const bool rare = luck < best + RARE[tier - 1];
    return any_of(tier, luck < best ? WheelPrize::SUPER_RARE : rare ? WheelPrize::RARE : WheelPrize::COMMON);
}

// Whatever can refuse comes before pay(), so a refused spin costs nothing. The prize is drawn
// before that too, because only then is it known whether the mall has a place for it.
void Wheel::spin(Player& player, int tier, bool with_ticket) {
    constexpr int SECTORS = 10;
    constexpr double REST = 60;  // seconds
    const auto refuse = [&player](const char* why) {
        player.tell_client("WheelSpinRefused");
        player.hear(why);
    };
    Account& account = *player.line.account;
    if (tier < 1 || tier > BEST_TIER) return player.line.mistake("spins tier %d of the wheel", tier);
    // An account has one entry in _turning; a second spin would overwrite the first before done()
    // had handed it over.
    if (_turning.contains(account.name)) return refuse("^WHEEL_TURNS*^");
    if (const char* why = objection(player, tier, with_ticket)) return refuse(why);
    const WheelPrize prize = draw(tier);
    const Item item = {&_service.world.items.at(u32(prize.vnum)), u32(prize.count)};
    Bag& kept = account.mall;
    const auto cell = kept.place_for(item);
    if (!cell) return refuse("^MALL_FULL*^");

    pay(player, tier, with_ticket);
    // The cell may already hold some of the same kind, and put() gets the sum: 3 there and 2 won
    // make 5.
    const Item* there = kept.at(*cell);
    kept.put(*cell, item.part(item.count + (there ? there->count : 0)));
    _turning[account.name] = {tier, prize, *cell};
    // The client learns of this from tell_tiers() at the end of done(), when the wheel has
    // stopped.
    if (tier == BEST_TIER) _closed_until[account.name] = now() + REST;

    // The sectors are for show: the prize is settled, and it replaces one of ten further draws.
    std::vector<WheelPrize> sectors;
    for (int i = 0; i < SECTORS; ++i) sectors.push_back(draw(tier));
    const int won = platform.random_whole(0, SECTORS - 1);
    sectors[size_t(won)] = prize;
    player.tell_client("SetWheelItemData " + listed(sectors));
    player.tell_client(fill_text("OnSetWhell %d", won));
}

void Wheel::done(Player& player) {
    constexpr const char* TIERS[] = {"Bronze", "Silver", "Gold"};
    constexpr size_t REMEMBERED = 5;
    constexpr double JACKPOT = 0.01;
    Account& account = *player.line.account;
    const auto turning = _turning.find(account.name);
    if (turning == _turning.end()) return;  // it stood still already
    // Copied, because erasing the entry ends the iterator's life. With the entry gone, a repeated
    // call returns early and can't hand out the prize twice.
    const Spin spin = turning->second;
    _turning.erase(turning);
    const ItemKind& kind = _service.world.items.at(u32(spin.prize.vnum));
    const Item* kept = account.mall.at(spin.kept_at);  // unless he has fetched it meanwhile
    if (kept && kept->kind == &kind && kept->count >= u32(spin.prize.count)) {
        // Removed from the mall only once the bag has taken it; otherwise it stays there for him
        // to fetch.
        if (take_all(player, kind, u32(spin.prize.count))) account.mall.remove(spin.kept_at, u32(spin.prize.count));
        else player.hear("^PRIZE_WAITS*^");
    }
    _winners.push_front({player.name, spin});
    if (_winners.size() > REMEMBERED) _winners.pop_back();

    player.tell_client(fill_text("GetWheelGiftData %d %d", spin.prize.vnum, spin.prize.count));
    const std::string
        win = fill_text("WheelWinFeed %s|%s|%d|%s", player.name, kind.name, spin.prize.count, TIERS[spin.tier - 1]);
    _service.mall.tell_visitors(say::chat(say::COMMAND, 0, win));
    if (platform.random() < JACKPOT) {
        // The next jackpot starts at half the configured one: 100000 in the world file leaves
        // 50000 here.
        const i64 jackpot = std::exchange(_jackpot, _service.world.mall.wheel.jackpot / 2);
        account.coins += jackpot;
        _service.mall.tell_balance(player);
        player.tell_client(fill_text("WheelJackpotWon %d", jackpot));
    }
    _service.mall.tell_visitors(say::chat(say::COMMAND, 0, fill_text("UpdateWheelJackpot %d", _jackpot)));
    tell_tiers(player);
}

}  // namespace practice
