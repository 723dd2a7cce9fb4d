/*
 * Runs a trade between two players, each with a side on which he lays items and gold. Until both
 * accept, the goods stay in bag and purse, and an offer only refers to them. Each change of an
 * offer passes through changed(), which withdraws acceptances, so that these hold for the offer as
 * it stands. The second acceptance leads to hand_over(), which works out what both will hold
 * before it touches either of them.
 */
#include "practice/service/together/exchange.h"

#include <limits>

#include "practice/service/service.h"
#include "src/Services/item_room.h"

namespace practice {

Exchange::Exchange(Player& asker, Player& partner) : _sides{Side{&asker}, Side{&partner}} {
    for (Side& side : _sides) {
        // Both players point to the trade while it lasts; end() has to clear both before the node
        // is freed.
        side.player->exchange = *this;
        side.player->line.send(say::exchange_starts(other(side).player->vid));
    }
}

void Exchange::end(const std::string& why) {
    for (const Side& side : _sides) {
        side.player->exchange = nullptr;
        side.player->line.send(say::exchange_ends());
        side.player->hear(why);
    }
    free();
}

void Exchange::leave(const Player& who) { end(who.name + " ^LEAVES_TRADE*^"); }

// ---- What they offer ----

bool Exchange::has_room(const Side& side, int position, const ItemKind& kind) {
    // The grid is built anew from what already lies on this side, since an item may be several
    // rows high and cover more than its own position.
    ItemRoom room(COLUMNS, ROWS);
    for (const auto& [taken, offered] : side.items) room.put(taken, offered.item.kind->height);
    return room.fits(position, kind.height);
}

void Exchange::lay_down(Player& player, int cell, int position) {
    Side& side = this->side(player);
    const Item* item = cell >= 0 && cell < Bag::CELLS ? player.character.bag.at(cell) : nullptr;
    // The empty cell is asked for first, as the other tests look into the item. A cell may be
    // offered once: twice, the same item would be counted double.
    if (!item || item->kind->bound || !has_room(side, position, *item->kind) || is_offered(player, cell))
        return player.line.mistake("offers cell %d at position %d, which can't be", cell, position);
    // Kept together with the item as it is now, so follow_bags() can tell later whether the cell
    // still holds the same.
    side.items[position] = {cell, *item};
    for (const Side& hearer : _sides)
        hearer.player->line.send(say::exchange_item(&hearer == &side, position, *item, cell));
    changed(side);
}

void Exchange::take_back(Player& player, int position) {
    Side& side = this->side(player);
    if (!side.items.erase(position)) return player.line.mistake("takes back what it hasn't offered");
    for (const Side& hearer : _sides) hearer.player->line.send(say::exchange_taken_back(&hearer == &side, position));
    changed(side);
}

void Exchange::lay_down_gold(Player& player, i64 amount) {
    Side& side = this->side(player);
    // The gold stays in his purse, so this holds only for the moment; follow_bags() looks again.
    if (amount < 0 || amount > player.character.gold)
        return player.line.mistake("offers %d of %d gold", amount, player.character.gold);
    side.gold = amount;
    for (const Side& hearer : _sides) hearer.player->line.send(say::exchange_gold(&hearer == &side, amount));
    changed(side);
}

void Exchange::changed(Side& side) {
    // accept() measures from here how long the partner has had to see the change.
    side.changed_at = now();
    for (Side& one : _sides) {
        if (!one.accepts) continue;
        set_accepts(one, false);
        one.player->hear("^ACCEPT_AGAIN*^");
    }
}

bool Exchange::is_offered(const Player& player, int cell) {
    return std::ranges::any_of(side(player).items, [cell](const auto& offered) { return offered.second.cell == cell; });
}

void Exchange::follow_bags() {
    for (const Side& side : _sides) {
        Player& player = *side.player;
        // Goes through a copy, because take_back() erases from side.items, which would break the
        // loop over it.
        for (const auto& [position, offered] : std::map(side.items)) {
            const Item* there = player.character.bag.at(offered.cell);
            // The count has to match too: if 10 were offered and 6 are left, the offer is taken
            // back, not lowered.
            const bool is_same = there && there->joins(offered.item) && there->count == offered.item.count;
            if (!is_same) take_back(player, position);
        }
        // Gold is lowered instead: with 500 offered and 300 left, the offer becomes 300.
        if (side.gold > player.character.gold) lay_down_gold(player, player.character.gold);
    }
}

// ---- What they agree to ----

void Exchange::set_accepts(Side& side, bool accepts) {
    side.accepts = accepts;
    for (const Side& hearer : _sides) hearer.player->line.send(say::exchange_accepted(&hearer == &side, accepts));
}

void Exchange::accept(Player& player) {
    constexpr double ON_THE_WAY = 0.7;  // so long, news of the offer and the answer to the one before may cross
    // First, because a correction counts as a change made now: if it alters the partner's offer,
    // the acceptance below fails until the player has had time to see it.
    follow_bags();
    Side& side = this->side(player);
    // If the partner changed his offer at 10.0, an acceptance at 10.5 is turned down and one at
    // 10.8 counts. The refusal is sent as well, so both clients show it.
    set_accepts(side, now() - other(side).changed_at >= ON_THE_WAY);
    if (_sides[0].accepts && _sides[1].accepts) hand_over();
}

// In his bag, once what he gives is out of it, and in his purse. Nothing: there isn't enough.
std::optional<Exchange::Received> Exchange::room_for(const Side& side, const Side& giver) {
    const i64 left = side.player->character.gold - side.gold;
    // Written as a subtraction, since the sum itself could overflow. follow_bags() has seen to it
    // that left isn't negative.
    if (giver.gold > std::numeric_limits<i64>::max() - left) return {};
    Bag tried = side.player->character.bag;
    // What he gives goes out of the copy first, so two players with full bags can still swap.
    for (const auto& [position, offered] : side.items) tried.remove(offered.cell, offered.item.count);
    Received received;
    for (const auto& [position, offered] : giver.items) {
        const std::optional<int> cell = tried.place_for(offered.item);
        if (!cell) return {};
        const Item* there = tried.at(*cell);
        // Holds what the cell will contain in the end, not what is added: 20 that join 50 are
        // noted as 70. A second item for the same cell replaces the entry with the larger sum.
        received[*cell] = offered.item.part(offered.item.count + (there ? there->count : 0));
        // Put into the copy at once, so the next item finds this place taken or the pile grown.
        tried.put(*cell, received[*cell]);
    }
    return received;
}

void Exchange::hand_over() {
    auto& [one, two] = _sides;
    // Both results are known before anything moves, so a lack of room on one side leaves both
    // players as they were.
    const auto for_one = room_for(one, two), for_two = room_for(two, one);
    for (const auto& [side, received] : {std::pair(&one, &for_one), std::pair(&two, &for_two)})
        if (!*received)
            for (const Side& hearer : _sides) hearer.player->hear(side->player->name + ": ^NO_ROOM_FOR_ALL*^");
    if (!for_one || !for_two) {
        // The trade stays open, and both have to accept again once they have made room or changed
        // their offers.
        for (Side& side : _sides) set_accepts(side, false);
        return;
    }
    for (const Side& side : _sides) side.player->exchange = nullptr;  // no change of an offer any more
    // Both sides give before either receives, because room_for() reckoned with the given items
    // already gone.
    for (const Side& side : _sides)
        for (const auto& [position, offered] : side.items) side.player->remove_item(offered.cell, offered.item.count);
    const auto receive = [](const Side& side, const Received& received, i64 gold) {
        for (const auto& [cell, item] : received) side.player->put_item(cell, item);
        // Whoever has 1000, gives 200 and gets 50 ends with 850.
        side.player->character.gold += gold - side.gold;
        side.player->refresh_points();
    };
    receive(one, *for_one, two.gold);
    receive(two, *for_two, one.gold);
    one.player->map.service.save();  // both or neither, whatever becomes of the service
    end("^TRADE_DONE*^");
}

}  // namespace practice
