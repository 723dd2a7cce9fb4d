/*
 * Turns chests from one cell of the bag into random prizes, one chest at a time.
 */
#include "practice/service/village/chests.h"

#include <algorithm>

#include "engine/platform/platform.h"
#include "practice/service/service.h"

namespace practice {

void open_chests(Player& player, int cell, u32 count) {
    // A copy, because removing chests changes the stack while the loop still needs its count and
    // kind.
    const Item chests = *player.character.bag.at(cell);
    const std::map<u32, u32>& holds = chests.kind->holds;
    for (u32 i = 0; i < std::min(count, chests.count); ++i) {
        const auto found = std::next(holds.begin(), platform.random_whole(0, int(holds.size()) - 1));
        const u32 pieces = u32(platform.random_whole(1, int(found->second)));
        const Item prize = {&player.map.service.world.items.at(found->first), pieces};
        // The prize goes in before its chest goes away, so a full bag costs nothing.
        if (!player.take(prize)) return player.hear("^BAG_FULL*^");
        player.remove_item(cell, 1);
    }
}

}  // namespace practice
