/*
 * Takes the player over in place of the fight: lead() returns true as long as it does, and false
 * when the fight may have him. A walk to a goal comes first if one is given, then the mode that
 * the arguments choose. The modes are coroutines that run on beside the calls to lead(), which
 * only starts them.
 */
#include "src/LiveTest/instead_of_fight.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/particle_emitter.h"
#include "engine/scene/sprite3d.h"
#include "src/Client/Play/auto_caccia.h"
#include "src/Client/made_windows.h"
#include "src/LiveTest/live_protocol_test.h"
#include "src/UI/Events/auto_hunt_ui.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

InsteadOfFight::InsteadOfFight(GameClient& game_client, const LiveProtocolTest& live_test)
    : Scenario(game_client), _live_test(live_test) {}

// The clock stands still outside the world and once the live test is done, so moments awaited
// after that do not come.
bool InsteadOfFight::clock_runs() const { return in_world() && !_live_test._done; }

bool InsteadOfFight::lead() {
    struct Mode {
        const char* option;
        Task (InsteadOfFight::*begin)() = nullptr;
    };
    // The first option found wins. The last one has nothing to begin: lead() still returns true,
    // and so he just stands.
    constexpr Mode MODES[] = {
        {"--live-test-confronto", &InsteadOfFight::compare},
        {"--live-test-autocaccia", &InsteadOfFight::hunt_by_itself},
        {"--live-test-fermo"},
    };
    if (!_arrived && walks_to_goal()) return true;
    const auto* mode = std::ranges::find_if(MODES, [](const Mode& m) { return platform.has_argument(m.option); });
    if (mode == std::end(MODES)) return false;
    // lead() may be called again and again; the exchange lets the mode begin at the first call
    // only.
    if (!std::exchange(_leading, true) && mode->begin) (this->*mode->begin)();
    return true;
}

bool InsteadOfFight::walks_to_goal() {
    constexpr float THERE = 6;
    constexpr double TELLS_EVERY = 5;
    const std::string wanted = live_test_option("--live-test-vai=").value_or("");
    const std::vector<std::string> parts = pieces(wanted, ',');
    const Vec3 own = gc.player()->position;
    // Anything but two parts is no goal and counts as arrived, so lead() does not ask again.
    // "120,-40" means x 120 and z -40, at the height where he stands.
    if (parts.size() != 2) return _arrived = true, false;
    const Vec3 goal = {Json(parts[0]).as(0.0f), own.y, Json(parts[1]).as(0.0f)};
    const float way = glm::length(levelled(goal - own));
    if (way < THERE) {
        _arrived = true;
        log("arrivato a %s", wanted);
        return false;
    }
    gc.world_manager->walk_to(goal);
    // The order to walk is renewed at each call, but the way left is logged only every 5 seconds.
    if (clock() < _tells_way_at) return true;
    _tells_way_at = clock() + TELLS_EVERY;
    log("in viaggio: %.0f m", way);
    return true;
}

// The same steps and blows at the same moments, to compare two runs by their lines.
Task InsteadOfFight::compare() {
    constexpr float USUAL_ZOOM = 7;
    const auto tell = [this](const char* what) {
        const Vec3 place = gc.player()->position;
        log("confronto: %s frame=%d pos=(%.3f, %.3f, %.3f)", what, tree().frame_number(), place.x, place.y, place.z);
    };
    if (auto* camera = gc.world_manager->child<Camera3DController>())
        camera->distanza_zoom = Json(platform.environment("VIEW_ZOOM")).as(USUAL_ZOOM);
    // The moments below count from here and not from the step before, so delays do not add up and
    // two runs stay comparable.
    const double begin = clock();
    // Ends a walk that a click began, which could mix with the stick's direction below.
    gc.world_manager->click_moving = false;
    tell("inizio");

    co_await at(begin + 3);
    tell("cammina");
    gc.world_manager->analog_move = {0, -1};
    co_await at(begin + 6);
    gc.world_manager->analog_move = {};
    tell("fermo");

    co_await at(begin + 7);
    tell("attacco");
    // Blows follow one another for 4.5 seconds, each as soon as the last has ended.
    while (clock() < begin + 11.5) {
        // With the clock standing still, the loop's condition would hold forever.
        if (!clock_runs()) co_return;  // the run is over, or he has left the world
        if (Player* own = gc.player(); own && !own->is_attacking) own->play_attack();
        co_await next_frame();
    }
    tell("fine_attacco");
    co_await at(begin + 25);
    log("confronto: fine");
}

// As by the button in the hunt's window, so with the skills that are chosen there.
Task InsteadOfFight::hunt_by_itself() {
    constexpr double TELLS_EVERY = 10;
    window(gc, gc.auto_hunt_ui).autohunt_toggled.emit(true);
    log("caccia automatica: avvio richiesto");
    // Not awaited: the dump loops without end beside the reports below.
    if (platform.has_argument("--dump-mesh")) dump_meshes();
    while (true) {
        co_await pause(TELLS_EVERY);
        log("caccia automatica: attiva=%s bersaglio=%d", gc.auto_caccia->attiva, gc.auto_caccia->hunted());
    }
}

// What code has made, rather than a file: stand-ins, mostly.
Task InsteadOfFight::dump_meshes() {
    constexpr double EVERY = 0.5;
    constexpr float NEAR = 20;
    while (true) {
        co_await pause(EVERY);
        const Vec3 own = gc.player()->position;
        for (const EffettoKalvo* effect : tree().root().descendants<EffettoKalvo>()) {
            // The length of the matrix's first column is the scale along x, with that of the
            // parents in it: 0.5 for an effect at half size.
            const float scale = glm::length(Vec3(effect->world_transform()[0]));
            const std::string above = effect->parent()->name;
            log("EFFETTO %s mse=%s scala=%.4f padre=%s", effect->name, effect->percorso, scale, above);
        }
        for (const Visual3D* thing : tree().root().descendants<Visual3D>()) {
            const Vec3 place = thing->world_position();
            if (!thing->visible_in_tree() || glm::distance(place, own) > NEAR) continue;
            const auto* mesh = dynamic_cast<const MeshNode*>(thing);
            // A mesh without a path comes from no file. Meshes with one are left out of the log.
            const bool made = mesh && mesh->mesh && mesh->mesh->path.empty();
            // Particles and sprites are listed whatever their origin, though without a position.
            const bool other = dynamic_cast<const ParticleEmitter*>(thing) || dynamic_cast<const Sprite3D*>(thing);
            const std::string who = fill_text("MESH %s %s padre=%s", thing->kind(), thing->name, thing->parent()->name);
            if (made) log("%s pos=(%.1f, %.1f, %.1f)", who, place.x, place.y, place.z);
            else if (other) log("%s", who);
        }
    }
}
