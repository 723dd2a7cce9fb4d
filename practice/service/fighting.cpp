/*
 * Decides whether a player may attack somebody, how hard the blow is and what it does. A caller
 * asks victim first, since strike and hit don't check distance or peace themselves. strike draws
 * the luck for monsters and leaves other players to hit; damage to monsters ends in GameMap::hit,
 * damage to players in their own hurt. launch puts off such a blow until what was shot arrives.
 */
#include "practice/service/fighting.h"

#include <algorithm>

#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "practice/service/together/duel.h"
#include "practice/service/together/party.h"

namespace practice {

namespace {

// Kingdoms fight each other, and so do guilds at war; whoever has chosen to may attack anyone.
bool are_at_peace(const Player& player, const Player& other) {
    constexpr int ANYONE = 2;
    // A duel that is being fought comes before everything else, so even members of one party can
    // hit each other in it.
    if (const Duel* duel = Duel::between(player, other); duel && duel->fights()) return false;
    if (player.map.service.guild_wars.run_between(player.guild(), other.guild())) return false;
    const int kingdom = kingdom_of(other, player);
    // Here 0 means that the other shows no kingdom to this player, which counts as peace just as
    // sharing his kingdom does. Only the attacker's own mode can override that, not the other's.
    return (kingdom == 0 || kingdom == player.line.account->kingdom) && player.character.pk_mode != ANYONE;
}

}  // namespace

int kingdom_of(const Player& player, const Player& seen_by) {
    if (&player == &seen_by) return player.line.account->kingdom;  // his client compares all others with it
    const Party* party = Party::of(player);
    const bool in_peace = !player.map.kingdoms_fight() || (party && party == Party::of(seen_by));
    return in_peace ? 0 : player.line.account->kingdom;
}

// The tests run from the plainest obstacle to the finest, and the first that applies writes the
// line. The last one gives null without a line, when either of two players stands on peaceful
// ground. Monsters can be attacked from there.
const Actor* victim(Player& player, u32 vid, float reach) {
    const Actor* actor = player.map.fighter(vid);
    const Player* other = player.map.player(vid);
    if (player.dead()) player.line.mistake("attacks, but is dead");
    else if (!actor) player.line.mistake("attacks %d, who isn't a monster here", vid);
    else if (const float way = glm::distance(actor->at, player.at); way > reach + TOLERANCE)
        player.line.mistake("attacks %s, who is %.1f m away", actor->name, way / METRE);
    else if (other && are_at_peace(player, *other))
        player.line.mistake("attacks %s, with whom he lives in peace", other->name);
    else if (!other || !(player.map.is_peaceful(player.at) || player.map.is_peaceful(other->at))) return actor;
    return nullptr;
}

int blow(const Player& player) {
    constexpr Span FISTS = {2, 5};
    const Character& character = player.character;
    const Item* weapon = character.weapon();
    // The weapon's or the fists' span is drawn anew for each blow, then the fixed values are
    // added: fists that draw 3, with st 6, level 4 and strength 0, make 13.
    return (weapon ? weapon->kind->damage : FISTS).draw() + character.st + character.level + player.strength();
}

// Some blows at monsters are dodged, some hit twice as hard, and some find a gap in the armour.
void strike(Player& player, u32 vid) {
    constexpr double DODGED = 0.05, CRITICAL = 0.15, PIERCING = 0.2;
    const int damage = blow(player);
    Monster* monster = player.map.monster(vid);
    if (!monster) return hit(player, vid, damage);
    // One draw decides among all outcomes, so the limits add up: below 0.05 is dodged, from there
    // to 0.15 critical (10%), to 0.2 piercing (5%), and the other 80% are plain.
    const double luck = platform.random();
    if (luck < DODGED) return player.map.hit(*monster, player, 0, say::DODGED);
    if (luck < CRITICAL) {
        player.map.tell_all(say::sparkles(player.vid, say::STRIKES_HARD));
        player.map.hit(*monster, player, 2 * damage, say::CRITICAL);
    } else if (luck < PIERCING) {
        player.map.tell_all(say::sparkles(vid, say::IS_PIERCED));
        player.map.hit(*monster, player, damage + damage / 2, say::PIERCING);
    } else {
        player.map.hit(*monster, player, damage);
    }
}

void hit(Player& player, u32 vid, int damage) {
    if (Monster* monster = player.map.monster(vid)) return player.map.hit(*monster, player, damage);
    Player* other = player.map.player(vid);
    if (!other || other->dead()) return;
    // Armour never takes away the whole blow: 10 against a defence of 15 still costs 1.
    other->hurt(std::max(damage - other->character.defence(), 1));
    if (other->dead()) player.map.service.guild_wars.defeated(*other, player);
}

void launch(const Player& player, const Actor& at, Missile what, std::function<void(Player& by, u32 vid)> arrives) {
    // The time is fixed by the distance at the start: a bow shot over 14 m arrives after 0.5 + 14
    // / 28 = 1 second, however the target moves meanwhile.
    const double flight = glm::distance(at.at, player.at) / what.speed;
    player.map.after(
        what.leaves + flight,
        [&map = player.map, archer = player.vid, vid = at.vid, arrives = std::move(arrives)] {
            // Only vids are kept for the flight, as either one may be gone when it ends. The
            // archer is looked up here; arrives has to look up the target.
            if (Player* by = map.player(archer)) arrives(*by, vid);
        }
    );
}

}  // namespace practice
