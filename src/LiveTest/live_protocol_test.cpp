/*
 * Leads one live test from before the login to its verdict. It waits until the character is in the
 * world and the loading screen is gone; arrive then creates _checks, whose presence marks the
 * arrival, and elapsed counts from there. After that each frame passes through the scenarios, the
 * captcha, death, whatever replaces the fight, and last the fight itself. tell_verdict ends the
 * run when its time is up, left when he drops out of the world before; both go through end.
 */
#include "src/LiveTest/live_protocol_test.h"

#include <algorithm>

#include "src/Chat/locale_client.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/captcha_hand_off.h"
#include "src/LiveTest/Scenarios/character_entry.h"
#include "src/LiveTest/Scenarios/effect_watch.h"
#include "src/LiveTest/chat_link.h"
#include "src/LiveTest/instead_of_fight.h"
#include "src/LiveTest/live_fight.h"
#include "src/LiveTest/long_play.h"
#include "src/LiveTest/one_shot_checks.h"
#include "src/LiveTest/scenarios.h"
#include "src/Network/network_manager.h"
#include "src/Services/locale.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

constexpr double SHORTEST = 30;  // seconds in the world
constexpr double SETTLED = 5;    // from here on he plays

// Already before the login, which tells the server in which language it is to write.
void choose_language() {
    const std::string wanted = live_test_option("--live-test-lingua=").value_or("");
    if (wanted.empty()) return;
    // Whatever follows a colon is cut off; without one, find returns npos and substr takes the
    // whole text.
    const std::string code = wanted.substr(0, wanted.find(':'));
    // An unknown code leaves the language as it was; the line below tells both the wanted one and
    // the one in use.
    if (auto* locale = service<Locale>(); locale && find_language(code)) locale->set_locale(code);
    constexpr auto LINE = "LINGUA impostata '%s' -> in uso '%s', byte lang di CG_ENTERGAME %d";
    tell_live_test(fill_text(LINE, code, LocaleClient::lingua(), LocaleClient::codice_server()));
}

}  // namespace

// _fight keeps a reference to _captcha, so _captcha has to stay declared before it in the class:
// members are made in the order of their declaration.
LiveProtocolTest::LiveProtocolTest(GameClient& game_client)
    : Scenario(game_client), _captcha(add<CaptchaHandOff>(gc)), _fight(add<LiveFight>(gc, _captcha)) {
    name = "LiveProtocolTest";
}

void LiveProtocolTest::entered() {
    // Fewer than 30 seconds are raised to 30, so "10" gives 30; without the option the 420 of the
    // header stay.
    if (const auto wanted = live_test_option("--live-test-seconds="))
        _live_seconds = std::max(SHORTEST, Json(*wanted).as(0.0));
    log("attivo: durata %.0fs", _live_seconds);
    choose_language();
    gc.network_manager.disconnected.connect(this, [this](const std::string& reason) {
        log("DISCONNESSO (%d): %s", ++_disconnects, reason);
    });
    add<CharacterEntry>(gc);
    add<EffectWatch>();
}

void LiveProtocolTest::each_frame(double delta) {
    if (!in_world()) return left();
    if (!_checks) {
        if (sees_world()) arrive();
        return;
    }
    // Scenarios may start right at the arrival; the captcha, the fight and the verdict wait for
    // the 5 seconds below.
    start_scenarios(*this, gc, elapsed());
    if (elapsed() < SETTLED) return;
    if (elapsed() >= _live_seconds) return tell_verdict();
    _captcha.look();
    // The order counts, as the first yes ends the asking: while he lies dead, neither the resting
    // scenarios nor the replacement are consulted, and nobody leads a dead character. Talking
    // waits too.
    if (_fight.lies_dead() || std::ranges::any_of(children<Scenario>(), &Scenario::fight_rests) ||
        _instead_of_fight->lead())
        return;
    _fight.go_on(delta);
    talk();
}

// Behind the loading screen nobody could watch him, nor he be photographed.
bool LiveProtocolTest::sees_world() const { return !gc.loading_overlay || !gc.loading_overlay->visible; }

void LiveProtocolTest::arrive() {
    const Vec3 place = gc.player()->position;
    const auto [x, y] = place_to_tell(place);
    log("in mappa: player vid=%d pos server=(%d,%d)", gc.world_manager->player_id, x, y);
    _arrived_at = clock();
    // This spot becomes the centre of the 40 m in which the fight picks no monster.
    _fight.keep_away_from(place);
    _checks = add<OneShotChecks>(gc, *this, _fight);
    _instead_of_fight = add<InsteadOfFight>(gc, *this);
}

void LiveProtocolTest::left() {
    if (!_checks) return;  // he is still on his way there
    log("FAIL: uscito dal gioco dopo %.1fs", elapsed());
    end();
}

void LiveProtocolTest::tell_verdict() {
    // Only lost connections decide between PASS and FAIL. Deaths, the captcha and the chat are
    // told for the reader and change nothing.
    log("%s tempo: connesso da %.0fs in mappa, disconnessioni=%d, captcha visti=%d risposto=%s (alle %s) "
        "colpi dopo il captcha=%d chat=%s morti=%d",
        _disconnects == 0 ? "PASS" : "FAIL",
        elapsed(),
        _disconnects,
        int(_captcha.state),
        _captcha.answered,
        _captcha.solved_at,
        _fight.hits_after_captcha,
        _chat_sent,
        _fight.deaths);
    end();
}

// The game stays open, unless others follow.
void LiveProtocolTest::end() {
    _done = true;
    // Played as a chapter, the run has a LongPlay above it that waits for this call; alone, there
    // is none.
    if (auto* play = ancestor<LongPlay>()) play->end_chapter();
}

void LiveProtocolTest::talk() {
    constexpr double AT = 20;
    if (_chat_sent || elapsed() < AT) return;
    // Set before the attempt, so there is one message in a run, whichever of the two ways it
    // takes.
    _chat_sent = true;
    if (add<ChatLink>(gc).say()) return;
    gc.network_manager.send_chat("prova protocollo Velmo");
    log("chat inviata");
}

template MadeScenario made<LiveProtocolTest>(GameClient& gc);
