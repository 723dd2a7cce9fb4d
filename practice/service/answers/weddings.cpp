// Marriages. The ceremony is with whom one has targeted, if that one wants it too.
#include "practice/service/answers.h"
#include "practice/service/together/marriage.h"
#include "practice/service/together/questions.h"
#include "practice/service/village/dungeon_run.h"

namespace practice {

namespace answers {

namespace {

// The first player is the one who hears of a refusal, which isn't always the one who proposed:
// wed() passes the two the other way round.
bool both_are_free(Player& asker, const Player& other) {
    const bool free = !partner_of(asker) && !partner_of(other);
    if (!free) asker.hear("^MARRIED_ALREADY*^");
    return free;
}

void wed(Player& asker, Player& other) {
    // Tested again, since either may have married between the question and the answer. This time
    // the one who was asked hears of it.
    if (!both_are_free(other, asker)) return;
    marry(asker, other);
    other.map.tell_all(say::chat(say::NOTICE, 0, asker.name + " & " + other.name + " ^ARE_MARRIED*^"));
}

void hold_ceremony(Player& player, const std::string&) {
    // The target is looked up on the player's own map, so one who has left it counts as nobody.
    Player* other = player.map.player(player.target);
    if (!other || other == &player) return player.hear("^MARRY_WHOM*^");
    if (both_are_free(player, *other)) ask(player, *other, "^WILL_YOU_MARRY*^", wed);
}

void end_marriage(Player& player, const std::string&) {
    if (partner_of(player)) divorce(player);
    else player.line.mistake("wants a divorce, but isn't married");
}

void go_to_partner(Player& player, const std::string&) {
    constexpr Vec2 BESIDE = {METRE, 0};
    const std::string& name = player.character.partner;
    const Player* partner = player.map.service.find_player(name);
    // Without a partner's name there is nobody to call absent, so the unmarried hear only that it
    // can't be done now.
    if (!partner) return player.hear(name.empty() ? "^NOT_NOW*^" : name + ": ^NOT_PLAYING*^");
    if (partner->dead() || player.dead()) return player.hear("^NOT_NOW*^");
    // If the partner is on a dungeon run, the player is admitted to it before he is moved there.
    if (DungeonRun* run = DungeonRun::of(*partner)) run->admit(player);
    // Compares the maps themselves and not their kinds: two maps of one kind are different places,
    // and going between them takes travel().
    if (&partner->map == &player.map) player.warp(player.map.kind.name, partner->at + BESIDE);
    else player.travel(partner->map.kind.name, partner->at + BESIDE);  // also from one tower to another
}

}  // namespace

const Commands WEDDINGS = {
    {"/ceremony", hold_ceremony},
    {"/divorce", end_marriage},
    {"/warp_to_partner", go_to_partner},
};

}  // namespace answers

}  // namespace practice
