// Walking, fighting and skills.
#include <algorithm>

#include "engine/core/wait.h"
#include "engine/platform/platform.h"
#include "practice/service/answers.h"
#include "practice/service/service.h"
#include "src/Network/movement_packets.h"

namespace practice {

namespace answers {

namespace {

constexpr float TOLERANCE = 3 * METRE;  // the client sees everybody a moment later

// ---- Walking ----

struct Move : Packet<16> {
    u8 function = at(1);
    u8 argument = at(2);
    u8 direction = at(3);
    Vec2 to = {u32(at(4)), u32(at(8))};
};
void move(Player& player, const Move& p) {
    constexpr float LONGEST_STEP = 30 * METRE;
    constexpr float SPEED = 8 * METRE;
    const float way = glm::distance(p.to, player.at);
    if (player.dead()) return player.line.mistake("moves, but is dead");
    if (p.function > FUNC_COMBO) return player.line.mistake("moves in the unknown way %d", p.function);
    if (way > LONGEST_STEP || !player.map.kind.area.contains(p.to)) {
        player.line.mistake("is suddenly %.0f m away, at %.0f, %.0f", way / METRE, p.to.x, p.to.y);
        return player.line.send(say::stands_at(player));
    }
    const double since = now() - std::exchange(player.moved_at, now());
    if (way > SPEED * since + TOLERANCE) player.line.mistake("goes %.1f m in %.2f s", way / METRE, since);
    if (player.map.is_wall(p.to)) player.line.mistake("walks into a wall at %.0f, %.0f", p.to.x, p.to.y);
    player.at = p.to;
    player.direction = p.direction;
    player.map.tell_all(say::moves(player, p.function, p.argument, int(1000 * way / SPEED)), &player);

    for (const MapKind::Gate& gate : player.map.kind.gates)
        if (glm::distance(player.at, gate.at) < 3 * METRE) return player.warp(gate.to, gate.arrive);
}

// ---- Fighting ----

// Who is attacked, if that is possible.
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

// Some blows are dodged, and some hit twice as hard.
void strike(Player& player, Monster& monster) {
    constexpr double DODGED = 0.05, CRITICAL = 0.15;
    const double luck = platform.random();
    const int damage = blow(player);
    if (luck < DODGED) player.map.hit(monster, player, 0, say::DODGED);
    else if (luck < CRITICAL) player.map.hit(monster, player, 2 * damage, say::CRITICAL);
    else player.map.hit(monster, player, damage);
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

bool has_bow(const Player& player) {
    const Item* weapon = player.character.weapon();
    return weapon && weapon->kind->weapon == "bow";
}

struct Attack : Packet<8> {
    u32 vid = at(2);
};
void attack(Player& player, const Attack& p) {
    constexpr float ARM = 3 * METRE;
    if (player.asked_for) return;  // the blow was on its way, or a program strikes
    if (has_bow(player)) return player.line.mistake("strikes with a bow");
    if (Player* other = player.map.player(p.vid)) return strike(player, *other, ARM);
    if (Monster* monster = victim(player, p.vid, ARM)) strike(player, *monster);
}

struct Shoot : Packet<2> {
    u8 skill = at(1);  // 0: a plain arrow
};
void shoot(Player& player, const Shoot&) {
    player.bow_drawn = has_bow(player);
    if (!player.bow_drawn) player.line.mistake("shoots, but has no bow");
}

struct Aim : Packet<13> {
    u32 vid = at(1);
};
void aim(Player& player, const Aim& p) {
    constexpr double SPEED = 30 * METRE;
    if (!std::exchange(player.bow_drawn, false) || !has_bow(player))
        return player.line.mistake("aims at %d without shooting", p.vid);
    if (player.asked_for) return;
    const Monster* monster = victim(player, p.vid, player.character.weapon()->kind->reach);
    if (!monster) return;
    const double flight = glm::distance(monster->at, player.at) / SPEED;
    player.map.after(flight, [&map = player.map, archer = player.vid, vid = p.vid] {
        Player* by = map.player(archer);
        Monster* struck = map.monster(vid);
        if (by && struck) strike(*by, *struck);
    });
}

struct Target : Packet<5> {
    u32 vid = at(1);
};
void choose_target(Player& player, const Target& p) {
    player.target = p.vid;
    if (const Monster* monster = player.map.monster(p.vid)) player.line.send(say::health(*monster));
    else if (const Player* other = player.map.player(p.vid)) player.line.send(say::health(*other));
}

// ---- Skills ----

struct UseSkill : Packet<9> {
    u32 skill = at(1);
    u32 target = at(5);
};
void use_skill(Player& player, const UseSkill& p) {
    constexpr float REACH = 15 * METRE;
    constexpr int SKILLS_OF_A_CLASS = 30;
    Character& character = player.character;
    if (player.dead()) return player.line.mistake("uses a skill, but is dead");
    const auto known = character.skills.find(int(p.skill));
    if (known == character.skills.end()) return player.line.mistake("uses skill %d, which it doesn't know", p.skill);
    const int level = known->second;
    const int price = 10 + 2 * level;
    if (character.sp < price) return player.line.mistake("uses skill %d for %d of %d SP", p.skill, price, character.sp);

    const bool on_somebody = p.target && p.target != player.vid;
    Monster* monster = on_somebody ? victim(player, p.target, REACH) : nullptr;
    if (on_somebody && !monster) return;
    character.sp -= price;
    player.refresh_points();
    const int motion = int(p.skill) - character.race % 4 * SKILLS_OF_A_CLASS;
    player.map.tell_all(say::moves(player, say::SKILL | motion), &player);
    if (monster) player.map.hit(*monster, player, blow(player) * (10 + level) / 5);
    const auto& lasting = player.map.service.world.lasting_skills;
    if (const auto found = lasting.find(int(p.skill)); found != lasting.end())
        player.strengthen(found->first, level, found->second);
}

}  // namespace

const Answers MOVEMENT = {
    {7, move},
    {225, attack},
    {54, shoot},
    {53, aim},
    {61, choose_target},
    {233, use_skill},
};

}  // namespace answers

}  // namespace practice
