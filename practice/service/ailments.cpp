#include "practice/service/ailments.h"

#include "engine/core/wait.h"
#include "practice/service/service.h"

namespace practice {

namespace {

constexpr int NUMBER_OF_FIRST = 200, NO_POINT = 0;  // as the client's pictures are numbered

void go_on(GameMap& map, u32 vid, int times) {
    constexpr int EVERY = 2, DAMAGE = 3;
    map.after(EVERY, [&map, vid, times] {
        Player* poisoned = map.player(vid);
        if (!poisoned) return;
        if (times == 0 || !suffers(*poisoned, POISON)) return recover_from(*poisoned, POISON);
        poisoned->hurt(DAMAGE);
        go_on(map, vid, times - 1);
    });
}

}  // namespace

void suffer(Player& player, int ailment, int seconds) {
    player.affects |= u64(1) << ailment;
    player.line.send(say::affected(NUMBER_OF_FIRST + ailment, NO_POINT, 0, seconds));
    player.refresh_look();
}

void recover_from(Player& player, int ailment) {
    player.affects &= ~(u64(1) << ailment);
    player.line.send(say::no_longer_affected(NUMBER_OF_FIRST + ailment, NO_POINT));
    player.refresh_look();
}

void poison(Player& player, int seconds) {
    if (suffers(player, POISON)) return;
    suffer(player, POISON, seconds);
    go_on(player.map, player.vid, seconds / 2 - 1);
}

}  // namespace practice
