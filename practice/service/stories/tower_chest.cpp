/*
 * Answers a player who touches the tower's chest, by the state of his dungeon run: no run, not won
 * yet, opened already, or a prize. Who has opened it is kept with the run, while progress.count
 * lasts from one run to the next and tells the first prize from the later ones.
 */
#include "practice/service/stories/tower_chest.h"

#include "engine/platform/chance.h"
#include "practice/service/service.h"
#include "practice/service/village/dungeon_run.h"

namespace practice {

namespace {

constexpr u32 CHEST = 9030;
constexpr u32 FIRST_PRIZE = 85001, PRIZES[] = {40, 100, 513, 520, 50928};
constexpr int GOLD_A_LEVEL = 100;

}  // namespace

Task TowerChest::talk(u32 person) {
    if (person != CHEST) return {};
    DungeonRun* run = DungeonRun::of(player);
    if (!run) {
        end(CHEST, "DUNGEON_OVER");
    } else if (!run->won) {
        player.hear("^CHEST_GUARDED*^");  // a page would cover his bar in the midst of a fight
        // hear() doesn't go through send(), which sets this otherwise. Unset, Stories::talk()
        // would take the chest for silent.
        spoke = true;
    } else if (!run->has_opened_chest.insert(player.character.id).second) {
        end(CHEST, "CHEST_EMPTY");
    } else {
        const bool is_first = progress.count++ == 0;
        const u32 prize = is_first ? FIRST_PRIZE : one_of(PRIZES);
        // At level 30 this is 3000 gold, without experience.
        give(prize, 1, GOLD_A_LEVEL * player.level, 0);
        end(CHEST, "CHEST_OPENS", prize);
        // Closes the invitation that waits for this deed.
        player.line.child<Stories>()->done("opened the chest");
    }
    return {};
}

}  // namespace practice
