/*
 * Picks a monster, walks up to it and has the client's own targeting attack it, over and over. In
 * each call go_on looks up the prey by its id and then searches, approaches or strikes, as the
 * distance demands. Prey that can't be reached or doesn't lose health goes into _bad_targets, and
 * the search passes it by from then on. lies_dead has to be asked first: it drops the prey, stops
 * the walk and asks for the restart.
 */
#include "src/LiveTest/live_fight.h"

#include <glm/geometric.hpp>
#include <limits>
#include <tuple>

#include "engine/platform/platform.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/captcha_hand_off.h"
#include "src/LiveTest/scenario.h"
#include "src/Network/network_manager.h"
#include "src/UI/Display/restart_dialog_ui.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

// Seconds. The wait between searches runs down only while there is no prey, so after a kill up to
// 2 s pass before the next choice.
constexpr double BETWEEN_SEARCHES = 2, AFTER_RISING = 5;
constexpr double UNTIL_RISING = 12;

template <class... Values> void log(std::string_view pattern, const Values&... values) {
    tell_live_test(fill_text(pattern, values...));
}

}  // namespace

LiveFight::LiveFight(GameClient& game_client, const CaptchaHandOff& captcha)
    : Node("LiveFight"), gc(game_client), _captcha(captcha) {
    gc.character_died.connect(this, [this](const std::vector<int>&) {
        log("PG morto (%d), restart fra %.0fs; HP secondo il client %d/%d",
            ++deaths,
            UNTIL_RISING,
            gc.points[POINT_HP],
            gc.points[POINT_MAX_HP]);
    });
}

// ---- Deaths ----

bool LiveFight::lies_dead() {
    // Being alive clears the marks of the last death, so the next one starts its own wait and
    // tells about the window again.
    if (!gc.network_manager.player_dead) {
        _died_at.reset();
        _window_told = false;
        return false;
    }
    // Only the first dead frame sets the time. rise clears it, so the next dead frame starts a new
    // wait: dead at 100 s, he asks just after 112 s and, if still dead, just after 124 s.
    if (!_died_at) _died_at = now();
    _prey.reset();
    gc.world_manager->click_moving = false;
    if (platform.has_argument("--live-test-riavvio-ui")) rise_by_window();
    else if (now() - *_died_at > UNTIL_RISING) rise();
    return true;
}

void LiveFight::rise() {
    log("invio /restart_here");
    gc.network_manager.send_chat("/restart_here");
    // This runs down in search, which isn't reached while he lies dead, so the 5 seconds begin
    // once he is up again.
    _to_search = AFTER_RISING;
    _died_at.reset();  // the server may refuse: then he asks again as much later
}

// Unlike rise this keeps no fixed wait: it presses as soon as the window is shown and its first
// button is enabled.
void LiveFight::rise_by_window() {
    if (!gc._riavvio_ui) return;
    const auto* here = gc._riavvio_ui->descendant<Button>();
    const bool offered = here && !here->disabled, open = is_shown(gc._riavvio_ui);
    // Told once for each death, in the first frame in which the window exists, whether or not the
    // button can be pressed yet.
    if (!std::exchange(_window_told, true))
        log("finestra riavvio: visibile=%s qui_abilitato=%s testo='%s'", open, offered, here ? *here->text : "");
    if (!open || !offered) return;
    log("premo 'Ricomincia qui' (%.1fs dopo la morte)", now() - *_died_at);
    tap(*here);
    _to_search = AFTER_RISING;
}

// ---- The hunt ----

Entity* LiveFight::target() const {
    // Looked up anew each time, because the monster may have left the world since; an id can't
    // dangle as a kept pointer would.
    Entity* prey = _prey && gc.world_manager ? gc.world_manager->get_entity(_prey->vid) : nullptr;
    return prey && prey->is_alive ? prey : nullptr;
}

void LiveFight::go_on(double delta) {
    constexpr float ARM = 3, SPARE = 4;  // of a bow's reach
    const Entity* prey = target();
    if (!prey) return search(delta);
    const float reach = gc.attacks.portata_attacco();
    const float way = glm::distance(prey->position, gc.player()->position);
    // With a reach of 3 or less he goes as close as ATTACK_RANGE. With a bow he stops 4 short of
    // its reach, so with 20 he walks until 16 and the prey can step back a little without getting
    // out of range.
    if (way > (reach <= ARM ? ATTACK_RANGE : reach - SPARE)) approach(*prey, way);
    else strike(*prey);
}

// The weakest, and of these the nearest. Who wants to die looks for the strongest.
void LiveFight::search(double delta) {
    constexpr float NEAR = 8, FAR = 90;
    // Dropped even while the wait still runs: whoever gets here has no living prey, and the old
    // record would be of no use.
    _prey.reset();
    _to_search -= delta;
    if (_to_search > 0) return;
    _to_search = BETWEEN_SEARCHES;

    const bool wants_to_die = platform.has_argument("--live-test-muori");
    const Vec3 own = gc.player()->position;
    const Entity* best = nullptr;
    std::tuple<int, float> best_rank;
    for (const Entity* actor : gc.world_manager->entities()) {
        const float way = glm::distance(actor->position, own);
        const bool at_home = _arrival && glm::distance(actor->position, *_arrival) < SAFE_RADIUS;
        // Monsters nearer than 8 are left out as well as those beyond 90.
        const bool fits = actor->entity_type == EntityType::MONSTER && actor->is_alive && way >= NEAR && way <= FAR;
        if (!fits || at_home || _bad_targets.contains(actor->entity_id)) continue;
        // Tuples compare the level first and the distance only between equal levels. Level 5 at 30
        // m beats level 7 at 10 m; with the negated levels -7 is less than -5, and the level 7
        // wins.
        const std::tuple rank = {wants_to_die ? -actor->level : actor->level, way};
        if (best && rank >= best_rank) continue;
        best = actor;
        best_rank = rank;
    }
    if (!best) return;
    const float way = std::get<float>(best_rank);
    log("bersaglio: vid=%d nome=%s lv=%d distanza=%.1f", best->entity_id, best->entity_name, best->level, way);
    // The present distance is the first mark that approach measures progress against.
    _prey = {.vid = best->entity_id, .nearest = way, .nearest_at = now()};
}

void LiveFight::approach(const Entity& prey, float way) {
    constexpr float PROGRESS = 0.5f;
    constexpr double PATIENCE = 4;
    // Only half a metre gained counts: from a nearest of 20 m, 19.6 changes nothing, while 19.4
    // becomes the new mark and restarts the 4 seconds. Small steps to and fro in front of an
    // obstacle therefore don't keep the prey.
    if (way < _prey->nearest - PROGRESS) {
        _prey->nearest = way;
        _prey->nearest_at = now();
    } else if (now() - _prey->nearest_at > PATIENCE) {
        log("vid=%d irraggiungibile (fermo a %.1f m da %.0fs): scartato", prey.entity_id, way, PATIENCE);
        gc.world_manager->click_moving = false;
        return give_up();
    }
    // Called anew in each approaching frame, so the goal moves along with the monster.
    gc.world_manager->walk_to(prey.position);
}

void LiveFight::strike(const Entity& prey) {
    constexpr double PATIENCE = 8;
    // It may step aside from here: then the way to it begins anew.
    _prey->nearest = std::numeric_limits<float>::infinity();
    _prey->nearest_at = now();
    // Clicked only if the game has another target, so an attack under way isn't started again in
    // every frame.
    if (gc._target_entity_id != prey.entity_id) {
        gc.world_manager->click_moving = false;
        log("attacco vid=%d", prey.entity_id);
        gc.targets._on_entity_clicked(prey.entity_id);
        _prey->struck_at = now();
    }
    if (!_prey->struck_at) _prey->struck_at = now();  // somebody else has chosen it already
    // A maximum of 0 means that the health isn't known, and then nobody is given up for it.
    // Otherwise 300 of 300 more than 8 s after the click ends the attempt, while 299 of 300 lets
    // it go on.
    const bool unhurt = prey.max_hp > 0 && prey.hp >= prey.max_hp;
    if (unhurt && now() - *_prey->struck_at > PATIENCE) {
        log("vid=%d non perde HP dopo %.0fs: scartato", prey.entity_id, PATIENCE);
        gc.targets._on_target_deselected();
        return give_up();
    }
    tell_health(prey);
}

void LiveFight::tell_health(const Entity& prey) {
    const std::string health = fill_text("%d/%d", prey.hp, prey.max_hp);
    if (std::exchange(_told_health, health) == health) return;
    // Counts changes of the health text below the maximum, not single blows: two hits between two
    // frames make one.
    const bool hit_after_captcha = _captcha.state == CaptchaHandOff::solved && prey.hp < prey.max_hp;
    const std::string begin = hit_after_captcha ? fill_text("DANNO POST-CAPTCHA #%d: ", ++hits_after_captcha) : "";
    log("%sHP bersaglio vid=%d: %s", begin, prey.entity_id, health);
}

void LiveFight::give_up() {
    // Needs a prey. Callers must return right after this, since _prey is empty then.
    _bad_targets.insert(_prey->vid);
    _prey.reset();
}
