// Marriages. The ceremony is with whom one has targeted, if that one wants it too.
#include "practice/service/answers.h"
#include "practice/service/say/groups.h"
#include "practice/service/together/marriage.h"
#include "practice/service/together/questions.h"

namespace practice {

namespace answers {

namespace {

constexpr const char* MARRIAGE = "marriage";

bool both_are_free(Player& asker, const Player& other) {
    const bool free = !partner_of(asker) && !partner_of(other);
    if (!free) asker.hear("^MARRIED_ALREADY*^");
    return free;
}

void hold_ceremony(Player& player, const std::string&) {
    constexpr int SECONDS = 30;
    Player* other = player.map.player(player.target);
    if (!other || other == &player) return player.hear("^MARRY_WHOM*^");
    if (!both_are_free(player, *other) || !ask(player, *other, MARRIAGE)) return;
    other->line.send(say::question(player.name + " ^WILL_YOU_MARRY*^", SECONDS, player.character.id));
}

struct Confirm : Packet<6> {
    u8 yes = at(1);
};
void confirm(Player& player, const Confirm& p) {
    Player* asker = answer(player, MARRIAGE, p.yes);
    if (!asker) return;
    if (!p.yes) return asker->hear(player.name + ": ^NO_THANKS*^");
    if (!both_are_free(player, *asker)) return;
    marry(*asker, player);
    player.map.tell_all(say::chat(say::NOTICE, 0, asker->name + " & " + player.name + ": ^ARE_MARRIED*^"));
}

void end_marriage(Player& player, const std::string&) {
    if (partner_of(player)) divorce(player);
    else player.line.mistake("wants a divorce, but isn't married");
}

void go_to_partner(Player& player, const std::string&) {
    constexpr Vec2 BESIDE = {METRE, 0};
    const Player* partner = player.map.service.find_player(player.character.partner);
    if (!partner || partner->dead() || player.dead()) return player.hear("^NOT_NOW*^");
    player.warp(partner->map.kind.name, partner->at + BESIDE);
}

}  // namespace

const Commands WEDDINGS = {
    {"/ceremony", hold_ceremony},
    {"/divorce", end_marriage},
    {"/warp_to_partner", go_to_partner},
};
const Answers CONFIRMATIONS = {{31, confirm}};

}  // namespace answers

}  // namespace practice
