// "/pvp 1007": challenges that player, or takes up his challenge.
#include "engine/text/numbers.h"
#include "practice/service/answers.h"
#include "practice/service/together/duel.h"

namespace practice {

namespace answers {

namespace {

void challenge(Player& player, const std::string& whom) {
    Player* other = player.map.player(read_number<u32>(whom).value_or(0));
    if (!other || other == &player) return player.line.mistake("challenges \"%s\", who isn't here", whom);
    if (player.dead() || other->dead()) return player.hear("^NOT_NOW*^");
    Duel::challenge(player, *other);
}

const Commands DUELS = {{"/pvp", challenge}};

}  // namespace

}  // namespace answers

}  // namespace practice
