/*
 * Sets an ailment as a bit in the player's affects, shows its picture and plans its end on the
 * map; poison adds a chain of tasks that hurts him while that bit is set.
 */
#include "practice/service/ailments.h"

#include "engine/core/wait.h"
#include "practice/service/service.h"

namespace practice {

namespace {

constexpr int NUMBER_OF_FIRST = 200, NO_POINT = 0;  // as the client's pictures are numbered

// Each bite plans the next, until one finds him gone or cured: 5 seconds of poison hurt at 2 and
// at 4, 6 points in all.
void go_on_hurting(GameMap& map, u32 vid) {
    constexpr int EVERY = 2, DAMAGE = 3;
    map.after(EVERY, [&map, vid] {
        Player* poisoned = map.player(vid);
        if (!poisoned || !suffers(*poisoned, POISON)) return;
        poisoned->hurt(DAMAGE);
        go_on_hurting(map, vid);
    });
}

}  // namespace

void suffer(Player& player, int ailment, int seconds) {
    player.affects |= u64(1) << ailment;
    player.line.send(say::affected(NUMBER_OF_FIRST + ailment, NO_POINT, 0, seconds));
    player.refresh_look();
    // It keeps the vid and not the player, who may have left the map by then.
    const Task recovery = player.map.after(seconds, [&map = player.map, vid = player.vid, ailment] {
        if (Player* still_here = map.player(vid)) recover_from(*still_here, ailment);
    });
    std::exchange(player.recoveries[ailment], recovery).stop();  // he may have been cured, and suffer again
}

void recover_from(Player& player, int ailment) {
    player.affects &= ~(u64(1) << ailment);
    player.line.send(say::no_longer_affected(NUMBER_OF_FIRST + ailment, NO_POINT));
    player.refresh_look();
}

// Recoveries keeps the ailments that are over too, so the bit decides.
void recover_from_all(Player& player) {
    for (const auto& [ailment, recovery] : player.recoveries)
        if (suffers(player, ailment)) recover_from(player, ailment);
}

// A second dose would start a second chain of bites beside the first.
void poison(Player& player, int seconds) {
    if (suffers(player, POISON)) return;
    suffer(player, POISON, seconds);
    go_on_hurting(player.map, player.vid);
}

}  // namespace practice
