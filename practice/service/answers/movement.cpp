// Walking and fighting.
#include <utility>

#include "engine/core/tree.h"
#include "practice/service/answers.h"
#include "practice/service/fighting.h"
#include "practice/service/service.h"
#include "src/Network/movement_packets.h"

namespace practice {

namespace answers {

namespace {

// ---- Walking ----

struct Move : Packet<16> {
    u8 function = at(1);
    u8 argument = at(2);
    u8 direction = at(3);
    Vec2 to = {u32(at(4)), u32(at(8))};
};
// A dead player, an unknown function or an impossible step ends here and leaves position and clock
// as they were. Going too fast or into a wall is only logged, and the step still counts.
void move(Player& player, const Move& p) {
    constexpr float LONGEST_STEP = 30 * METRE;
    constexpr float SPEED = 8 * METRE;
    constexpr double HELD_UP = 0.5;  // seconds, by a slow frame or line
    const float way = glm::distance(p.to, player.at);
    if (player.dead()) return player.line.mistake("moves, but is dead");
    if (p.function > FUNC_COMBO) return player.line.mistake("moves in the unknown way %d", p.function);
    if (way > LONGEST_STEP || !player.map.kind.area.contains(p.to)) {
        player.line.mistake("is suddenly %.0f m away, at %.0f, %.0f", way / METRE, p.to.x, p.to.y);
        return player.line.send(say::stands_at(player));
    }
    // The exchange stores the new time and hands back that of the last step that counted, so
    // refused ones don't shorten the span.
    const double since = now() - std::exchange(player.moved_at, now());
    // After 1 s he may have gone 8 * (1 + 0.5) = 12 m, and TOLERANCE on top.
    if (way > SPEED * (since + HELD_UP) + TOLERANCE) player.line.mistake("goes %.1f m in %.2f s", way / METRE, since);
    if (player.map.is_wall(p.to)) player.line.mistake("walks into a wall at %.0f, %.0f", p.to.x, p.to.y);
    player.at = p.to;
    player.direction = p.direction;
    // The last number is how long the way takes at SPEED, in milliseconds: 4 m give 500.
    player.map.tell_all(say::moves(player, p.function, p.argument, int(1000 * way / SPEED)), &player);

    // Gates come last, when the step has been stored and told. The return matters: the loop runs
    // over the gates of the map he is just leaving.
    for (const MapKind::Gate& gate : player.map.kind.gates)
        if (glm::distance(player.at, gate.at) < 3 * METRE) return player.warp(gate.to, gate.arrive);
}

// ---- Fighting ----

bool has_bow(const Player& player) {
    // Null with bare hands, which counts as no bow.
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
    if (victim(player, p.vid, ARM)) strike(player, p.vid);
}

struct Shoot : Packet<2> {
    u8 skill = at(1);  // 0: a plain arrow
};
void shoot(Player& player, const Shoot&) {
    // Written in either case, so a shot without a bow also takes back an earlier one that was not
    // yet aimed.
    player.bow_drawn = has_bow(player);
    if (!player.bow_drawn) player.line.mistake("shoots, but has no bow");
}

struct Aim : Packet<13> {
    u32 vid = at(1);
};
void aim(Player& player, const Aim& p) {
    // The flag is used up first, whatever comes of it: one shot allows one aim. The bow is looked
    // for again because he may have changed weapons since, and the reach below is read from the
    // weapon without another test.
    if (!std::exchange(player.bow_drawn, false) || !has_bow(player))
        return player.line.mistake("aims at %d without shooting", p.vid);
    if (player.asked_for) return;
    const Actor* struck = victim(player, p.vid, player.character.weapon()->kind->reach);
    if (struck) launch(player, *struck, BOW_SHOT, strike);
}

struct Target : Packet<5> {
    u32 vid = at(1);
};
void choose_target(Player& player, const Target& p) {
    // True only if the choice has changed, so choosing the same beast again sends its health but
    // doesn't repeat the warning.
    const bool is_new = std::exchange(player.target, p.vid) != p.vid;
    if (const Actor* actor = player.map.fighter(p.vid)) player.line.send(say::health(*actor));
    const Monster* beast = player.map.monster(p.vid);  // a client doesn't even strike at it there
    if (beast && is_new && player.map.is_peaceful(beast->at)) player.hear("^BEASTS_ARE_SAFE*^");
}

}  // namespace

const Answers MOVEMENT = {
    {CG_MOVE, move},
    {CG_ATTACK, attack},
    {CG_SHOOT, shoot},
    {CG_ADD_FLY_TARGETING, aim},
    {CG_TARGET, choose_target},
};

}  // namespace answers

}  // namespace practice
