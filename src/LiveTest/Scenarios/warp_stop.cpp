// Whatever the character does when a warp takes him away, he stands still where he arrives.
#include <glm/geometric.hpp>

#include "src/Client/Play/skill_use.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/warp.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

// Putting down, dragging and lifting must all name the same finger, or the stick would stay held.
constexpr int FINGER = 3;
constexpr Vec2 FORWARDS = {0, -80};

// With mouse and keys there is none; then a finger in its place does nothing either.
Vec2 stick(const GameClient& gc) { return gc.mobile_controls ? gc.mobile_controls->_joy_center : Vec2(200, 600); }

}  // namespace

Task LiveTestWarp::stop_after_warp() {
    constexpr int WATCHED = 12, LETS_GO = 3;  // seconds
    constexpr float AT_REST = 0.1f, SAME_PLACE = 3;
    be_busy();
    // Time to get going, so that the warp catches him in the act.
    co_await pause(2);
    log("durante: %s", state());
    log("comando GM: /warp %s", _place);
    co_await warp(_place, 25);
    // state() needs a world, and after a failed warp there may be none.
    if (!arrived()) co_return log("FINE FAIL warp mai completato: %s", gc.world_manager ? state() : "nessun mondo");

    log("arrivato: %s", state());
    const Vec2 there = from_above(own().position);
    float furthest = 0;
    for (int second = 1; second <= WATCHED; ++second) {
        co_await pause(1);
        // Must come before own(), as he may have left the game during the pause.
        if (!in_world()) co_return log("FINE FAIL uscito dal gioco");
        const float away = glm::distance(there, from_above(own().position));
        furthest = std::max(furthest, away);
        log("+%ds dist %.1f m %s", second, away, state());
        // The finger stays down all through the warp and the first three readings, so a stick
        // still held counts towards the verdict too.
        if (_mode == "joystick" && second == LETS_GO) lift_finger(stick(gc) + FORWARDS, FINGER);
    }
    const float speed = glm::length(own().velocity);
    const char* verdict = furthest < SAME_PLACE && speed < AT_REST ? "PASS" : "FAIL";
    constexpr auto TOLD = "FINE %s modo=%s spostamento massimo dopo l'arrivo %.1f m, velocita' finale %.2f";
    log(TOLD, verdict, _mode, furthest, speed);
}

// A mode not named here leaves him idle.
void LiveTestWarp::be_busy() {
    if (_mode == "cammina") walk({60, 0, 40});
    if (_mode == "caccia") hunt(), walk({12, 0, 0});
    if (_mode == "joystick") {
        const Vec2 middle = stick(gc);
        // Put down in the middle first, so that the drag starts from the stick's centre.
        put_finger(middle, FINGER);
        drag_finger(middle + FORWARDS, FINGER);
    }
    if (_mode != "bersaglio") return;
    constexpr int A_SKILL = 1, SLOT = 0;
    Entity* other = nearest([](const Entity& actor) {
        return actor.entity_type == EntityType::MONSTER || actor.entity_type == EntityType::NPC;
    });
    // Without anyone near the scenario goes on all the same, and he is simply idle when the warp
    // comes.
    if (!other) return log("bersaglio -1 a inf m");
    log("bersaglio %d a %.0f m", other->entity_id, distance(*other));
    gc.targets.select(other->entity_id);
    gc.skill_use._prenota_skill(A_SKILL, SLOT, *other);
}
