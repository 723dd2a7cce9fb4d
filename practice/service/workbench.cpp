/*
 * Checks a recipe's materials and gold against the player's bag and takes them, where can_pay()
 * has to succeed before pay(), because spend() dereferences the cell it looks for unchecked.
 */
#include "practice/service/workbench.h"

namespace practice {

u32 owned(const Player& player, u32 vnum) {
    u32 sum = 0;
    // Cells from Bag::CELLS on don't count.
    for (const auto& [cell, item] : player.character.bag.items())
        if (cell < Bag::CELLS && item.kind->vnum == vnum) sum += item.count;
    return sum;
}

void spend(Player& player, u32 vnum, u32 count) {
    const ItemKind& kind = player.map.service.world.items.at(vnum);
    // A material may be spread over stacks: of 5 due, a stack of 3 gives 3, and the loop turns to
    // another for the last 2.
    while (count > 0) {
        const int cell = *player.character.bag.cell_with(kind);
        const u32 taken = std::min(count, player.character.bag.at(cell)->count);
        player.remove_item(cell, taken);
        count -= taken;
    }
}

bool can_pay(Player& player, const Recipe& recipe) {
    for (const auto& [vnum, count] : recipe.needs)
        if (owned(player, vnum) < count) {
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

}  // namespace practice
