/*
 * Carries a duel from the challenge through countdown and fight to the offer of revenge. The duel
 * is a node of the map: challenge() creates it or accepts it, and update() watches each frame for
 * an answer that is late and for a fighter who has died or gone. Both waits, for the first answer
 * and for revenge, share one deadline and one way to accept.
 */
#include "practice/service/together/duel.h"

namespace practice {

Duel::Duel(Player& challenger, Player& challenged)
    : Node("Duel"),
      _map(challenger.map),
      _two({{{challenger.vid, challenger.name}, {challenged.vid, challenged.name}}}) {
    wait_for_answer(Pvp::CHALLENGE);
}

void Duel::wait_for_answer(Pvp::Mode what) {
    constexpr double LONGEST = 60;
    _until = now() + LONGEST;
    tell(what);
}

Duel* Duel::between(const Player& one, const Player& other) {
    const auto has = [](const Duel* duel, u32 vid) { return duel->_two[0].vid == vid || duel->_two[1].vid == vid; };
    // Who challenged whom doesn't matter here, so a challenge in return finds the same duel.
    for (Duel* duel : one.map.children<Duel>())
        if (has(duel, one.vid) && has(duel, other.vid)) return duel;
    return nullptr;
}

void Duel::challenge(Player& player, Player& other) {
    Duel* duel = between(player, other);
    if (!duel) {
        player.map.add<Duel>(player, other);
        other.hear(player.name + " ^CHALLENGES_YOU*^");
        player.hear(other.name + " ^IS_ASKED*^");
    } else if (duel->waits() && duel->_two[1].vid == player.vid) {
        duel->begin();
    } else {
        player.line.mistake("challenges %s again", other.name);
    }
}

Task Duel::begin() {
    constexpr int SECONDS = 3;
    // From here waits() is false, so the deadline no longer counts and a second acceptance can't
    // start another countdown.
    _stage = COUNTS_DOWN;
    tell_both(fill_text("DuelCountdown %d %s %s", SECONDS, _two[0].name, _two[1].name));
    // Only a hint: the countdown goes on even if a fighter stands on peaceful ground.
    for (const Fighter& one : _two)
        if (Player* player = _map.player(one.vid); player && _map.is_peaceful(player->at))
            player->hear("^FIGHT_ELSEWHERE*^");
    co_await seconds(SECONDS);
    if (_stage != COUNTS_DOWN) co_return;  // one of them has gone away
    _stage = FIGHTS;
    tell(Pvp::FIGHT);
    tell_both("DuelGo");
}

void Duel::update(double) {
    if (waits() && now() >= _until) return lapse();
    for (const size_t one : {0, 1}) {
        const Player* player = _map.player(_two[one].vid);
        // Death counts only during the fight, absence at every stage. Whoever goes away while an
        // answer is awaited ends the matter without a result; during countdown or fight he loses.
        // If both die in one frame, the first of the two is found first and loses.
        if (player && (!fights() || !player->dead())) continue;
        return waits() ? lapse() : end(one);
    }
}

void Duel::lapse() {
    // After a fight nobody is told that the time for revenge has passed; the duel just goes.
    if (_stage == ASKED) {
        if (Player* asker = _map.player(_two[0].vid)) asker->hear(_two[1].name + ": ^NO_ANSWER*^");
        if (Player* asked = _map.player(_two[1].vid)) asked->hear(_two[0].name + " ^WAITS_NO_MORE*^");
    }
    free();
}

// Whoever has lost may want to try again, if he is still there.
void Duel::end(size_t loser) {
    // The winner moves to the front, as the result names him first and challenge() expects the
    // loser second.
    if (loser == 0) std::swap(_two[0], _two[1]);
    tell_both(fill_text("DuelResult %s %s", _two[0].name, _two[1].name));
    tell(Pvp::END);
    _stage = LOST;
    wait_for_answer(Pvp::REVENGE);
}

void Duel::tell_both(const std::string& command) const {
    for (const Fighter& one : _two)
        if (Player* player = _map.player(one.vid)) player->tell_client(command);
}

}  // namespace practice
