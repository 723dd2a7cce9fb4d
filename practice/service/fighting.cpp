#include "practice/service/fighting.h"

#include <algorithm>

#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "practice/service/service.h"

namespace practice {

Monster* victim(Player& player, u32 vid, float reach) {
    Monster* monster = player.map.monster(vid);
    if (player.dead()) player.line.mistake("attacks, but is dead");
    else if (!monster) player.line.mistake("attacks %d, who isn't a monster here", vid);
    else if (const float way = glm::distance(monster->at, player.at); way > reach + TOLERANCE)
        player.line.mistake("attacks %s, who is %.1f m away", monster->name, way / METRE);
    else return monster;
    return nullptr;
}

int blow(const Player& player) {
    constexpr Span FISTS = {2, 5};
    const Character& character = player.character;
    const Item* weapon = character.weapon();
    return (weapon ? weapon->kind->damage : FISTS).draw() + character.st + character.level + player.strength();
}

// Some blows are dodged, some hit twice as hard, and some find a gap in the armour.
void strike(Player& player, Monster& monster) {
    constexpr double DODGED = 0.05, CRITICAL = 0.15, PIERCING = 0.2;
    const double luck = platform.random();
    const int damage = blow(player);
    if (luck < DODGED) return player.map.hit(monster, player, 0, say::DODGED);
    if (luck < CRITICAL) {
        player.map.tell_all(say::sparkles(player.vid, say::STRIKES_HARD));
        player.map.hit(monster, player, 2 * damage, say::CRITICAL);
    } else if (luck < PIERCING) {
        player.map.tell_all(say::sparkles(monster.vid, say::IS_PIERCED));
        player.map.hit(monster, player, damage + damage / 2, say::PIERCING);
    } else {
        player.map.hit(monster, player, damage);
    }
}

// Kingdoms fight each other; whoever has chosen to may attack anyone.
void strike(Player& player, Player& other, float reach) {
    constexpr int ANYONE = 2;
    const bool foreign = other.line.account->kingdom != player.line.account->kingdom;
    const float way = glm::distance(other.at, player.at);
    if (player.dead() || way > reach + TOLERANCE)
        return player.line.mistake("attacks %s, who is %.1f m away", other.name, way / METRE);
    if (!foreign && player.character.pk_mode != ANYONE)
        return player.line.mistake("attacks %s, who is of the same kingdom", other.name);
    other.hurt(std::max(blow(player) - other.character.defence(), 1));
}

void launch(const Player& player, const Monster& at, Missile what, std::function<void(Player&, Monster&)> arrives) {
    const double flight = glm::distance(at.at, player.at) / what.speed;
    const auto hit = [&map = player.map, archer = player.vid, vid = at.vid, arrives = std::move(arrives)] {
        Player* by = map.player(archer);
        Monster* struck = map.monster(vid);
        if (by && struck) arrives(*by, *struck);
    };
    player.map.after(what.leaves + flight, hit);
}

}  // namespace practice
