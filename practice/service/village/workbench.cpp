/*
 * Finds out whether a player stands at the right workshop, whether he can afford a recipe, and
 * takes its price from him. can_pay() has to succeed before pay(), with nothing in between that
 * changes his belongings, since pay() doesn't check again.
 */
#include "practice/service/village/workbench.h"

#include "engine/platform/platform.h"

namespace practice {

const Merchant* owner_of(Player& player, const std::string& workshop) {
    constexpr float EARSHOT = 20 * METRE;
    const Merchant* owner = workbench_of(player).owner;
    if (owner && owner->type->workshop == workshop && glm::distance(owner->at, player.at) <= EARSHOT) return owner;
    player.hear("^TOO_FAR_AWAY*^");
    return nullptr;
}

u32 owned(Player& player, u32 vnum, Window in) {
    u32 sum = 0;
    // Cells from Bag::CELLS on don't count as material.
    for (const auto& [cell, item] : player.bag(in)->items())
        if (cell < Bag::CELLS && item.kind->vnum == vnum) sum += item.count;
    return sum;
}

std::optional<Window> place_with(Player& player, u32 vnum, u32 count) {
    // The storage for materials is emptied before the bag. One place must cover the whole count: 3
    // in each don't make 5.
    for (const Window place : {Window::materials, Window::bag})
        if (owned(player, vnum, place) >= count) return place;
    return {};
}

namespace {

void spend(Player& player, u32 vnum, u32 count) {
    const ItemKind& kind = player.map.service.world.items.at(vnum);
    const Window place = *place_with(player, vnum, count);
    // Stack by stack: if 5 are due and the first stack found has 3, it gives 3 and the next gives
    // 2.
    while (count > 0) {
        const int cell = *player.bag(place)->cell_with(kind);
        const u32 taken = std::min(count, player.bag(place)->at(cell)->count);
        player.remove_item(cell, taken, place);
        count -= taken;
    }
}

}  // namespace

bool can_pay(Player& player, const Recipe& recipe) {
    for (const auto& [vnum, count] : recipe.needs)
        if (!place_with(player, vnum, count)) {
            player.hear(fill_text("^MISSING_ITEM I%d*^", vnum));
            return false;
        }
    if (player.character.gold < recipe.cost) player.hear("^MISSING_MONEY*^");
    return player.character.gold >= recipe.cost;
}

void pay(Player& player, const Recipe& recipe) {
    for (const auto& [vnum, count] : recipe.needs) spend(player, vnum, count);
    player.character.gold -= recipe.cost;
    player.refresh_points();
}

// Rolls 1 to 100, so 0 always fails and 100 always succeeds.
bool succeeds(int percent) { return platform.random_whole(1, 100) <= percent; }

void tell_result(Player& player, bool well) { player.tell_client(well ? "RefineSuceeded" : "RefineFailed"); }

}  // namespace practice
