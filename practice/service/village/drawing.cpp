/*
 * Replaces the bonuses of items in the switchbot window again and again, at the price of a scroll
 * each time. A node on the player's line holds the state of the cells, and its timer calls draw()
 * for those that run. start() sets the wishes and stop() ends the drawing, which also happens by
 * itself when a wish is met, the item is gone or the scrolls run out.
 */
#include "practice/service/village/drawing.h"

#include <algorithm>

#include "engine/core/find.h"
#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "practice/service/carrying.h"
#include "practice/service/say/bonuses.h"

namespace practice {

namespace {

size_t count_of(const Bonuses& bonuses) {
    return size_t(std::ranges::count_if(bonuses, [](const ItemBonus& bonus) { return bonus.type != 0; }));
}

// Draws without putting back, so no type comes twice. If three are asked for and only two are
// possible, it returns two.
Bonuses any_bonuses(const std::map<u32, u32>& possible, size_t count) {
    std::vector<std::pair<u32, u32>> left(possible.begin(), possible.end());
    Bonuses drawn = {};
    for (size_t i = 0; i < std::min(count, drawn.size()) && !left.empty(); ++i) {
        const auto chosen = left.begin() + platform.random_whole(0, int(left.size()) - 1);
        // Copies of both values, since the entry is erased below.
        const auto [type, highest] = *chosen;
        drawn[i] = {int(type), platform.random_whole(1, int(highest))};
        left.erase(chosen);
    }
    return drawn;
}

// Whether it has all of these, or better ones.
bool satisfies(const Bonuses& bonuses, const BonusDrawing::Wish& wish) {
    const auto is_there = [&](const ItemBonus& wanted) {
        const ItemBonus* has = find_in(bonuses, wanted.type, &ItemBonus::type);
        return wanted.type == 0 || (has && has->value >= wanted.value);
    };
    // A wish without any type would be met by whatever comes. With one of the two wishes left
    // blank, the first draw would already end it.
    const bool wants_anything = std::ranges::any_of(wish, [](const ItemBonus& wanted) { return wanted.type != 0; });
    return wants_anything && std::ranges::all_of(wish, is_there);
}

}  // namespace

// The result refers into the world or to NONE, so it lives as long as they do.
const std::map<u32, u32>& possible_bonuses(const WorldFile& world, const ItemKind& kind) {
    static const std::map<u32, u32> NONE;
    constexpr std::pair<WearSlot, int> SETS[] =
        {{WEAPON, 0}, {BODY, 1}, {WRIST, 2}, {SHOES, 3}, {NECK, 4}, {HEAD, 5}, {SHIELD, 6}, {EAR, 7}};
    for (const auto& [slot, number] : SETS)
        if (const auto set = world.bonus_sets.find(number); kind.wear == slot && set != world.bonus_sets.end())
            return set->second;
    return NONE;
}

BonusDrawing::BonusDrawing(Player& its_player) : _player(its_player) {
    constexpr double EVERY = 1;
    every(EVERY, [this] {
        // Stops before the cell of the scrolls: items lie in 0 to 4.
        for (int cell = 0; cell < SCROLLS; ++cell)
            if (cells[size_t(cell)].runs) draw(cell);
    });
}

BonusDrawing& drawing_of(Player& player) {
    BonusDrawing* known = player.line.child<BonusDrawing>();
    return known ? *known : player.line.add<BonusDrawing>(player);
}

void BonusDrawing::tell() { _player.line.send(say::drawing(cells)); }

// Those that he keeps elsewhere come by themselves.
bool BonusDrawing::fetch_scrolls() {
    const ItemKind& scroll = _player.map.service.world.items.at(SCROLL);
    for (const Window place : {Window::change_items, Window::bag}) {
        // Scrolls are fetched only while their cell is empty, a whole stack at a time. The second
        // round looks again because the first may have filled it.
        if (_player.bag(Window::switchbot)->at(SCROLLS)) break;
        if (const auto cell = _player.bag(place)->cell_with(scroll))
            carry(_player, {place, *cell}, {Window::switchbot, SCROLLS}, _player.bag(place)->at(*cell)->count);
    }
    // Asked anew, as carrying may not have brought any.
    const bool has_some = _player.bag(Window::switchbot)->at(SCROLLS) != nullptr;
    if (!has_some) _player.hear(fill_text("^MISSING_ITEM I%d*^", SCROLL));
    return has_some;
}

void BonusDrawing::start(int cell, const std::array<Wish, 2>& wanted) {
    Cell& changed = cells[size_t(cell)];
    // Replaces the whole cell, so that done from an earlier drawing is forgotten.
    changed = {.wanted = wanted};
    changed.runs = fetch_scrolls();
    tell();
}

void BonusDrawing::stop(int cell) {
    cells[size_t(cell)].runs = false;
    tell();
}

void BonusDrawing::draw(int cell) {
    const Item* there = _player.bag(Window::switchbot)->at(cell);
    if (!there || !fetch_scrolls()) return stop(cell);
    Item drawn = *there;
    // The old bonuses are counted before they are overwritten, so an item with three gets three
    // again if its set has that many types.
    drawn.bonuses = any_bonuses(possible_bonuses(_player.map.service.world, *drawn.kind), count_of(drawn.bonuses));
    _player.remove_item(SCROLLS, 1, Window::switchbot);
    _player.bag(Window::switchbot)->put(cell, drawn);
    // The client gets the new item first. stop() then sends the cells, with done already set.
    _player.line.send(say::drawn(cell, drawn));
    Cell& changed = cells[size_t(cell)];
    changed.done = std::ranges::any_of(changed.wanted, [&](const Wish& wish) {
        return satisfies(drawn.bonuses, wish);
    });
    if (changed.done) stop(cell);
}

}  // namespace practice
