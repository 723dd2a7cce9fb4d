/*
 * Chooses one trial by its name on the command line and holds what the trials share: a report of
 * the character's state, pictures, and the means to warp, walk, hunt and rest. play() waits until
 * he is in the world and the trial's earliest second has come, takes over, halts him, logs his
 * state and starts the trial without awaiting its end. Within a trial, warp() marks the present
 * world before it sends the command, and arrived() measures against that mark. The movers write
 * straight into the world manager's fields, so they need a world.
 */
#include "src/LiveTest/Scenarios/warp.h"

#include <glm/geometric.hpp>

#include "engine/net/connection.h"
#include "engine/platform/platform.h"
#include "src/Client/Play/auto_caccia.h"
#include "src/Client/Play/skill_use.h"
#include "src/Client/made_windows.h"
#include "src/Network/network_manager.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/UI/Events/auto_hunt_ui.h"
#include "src/World/Player/player.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/world_manager.h"

LiveTestWarp::LiveTestWarp(GameClient& game_client)
    : Scenario(game_client, "WARP"),
      _mode(live_test_option("--live-test-warp=").value_or("")),
      _place(live_test_option("--live-test-warp-xy=").value_or("9500 2300")) {}

LiveTestWarp::~LiveTestWarp() = default;

Task LiveTestWarp::play() {
    constexpr struct {
        std::string_view name;
        Task (LiveTestWarp::*play)();
        double from = 4;
    } MODES[] = {
        {"aree", &LiveTestWarp::watch_areas},
        {"combo", &LiveTestWarp::watch_combo, 20},
        {"scala", &LiveTestWarp::scale_picture},
        {"cielo", &LiveTestWarp::look_at_sky},
        {"memoria", &LiveTestWarp::tour},
        {"guasto", &LiveTestWarp::break_warp},
        {"caduta", &LiveTestWarp::lose_line},
        {"", &LiveTestWarp::stop_after_warp},  // any other
    };
    // Without this, an empty mode would match the last entry below, whose name is empty, and a
    // warp would be tried without having been asked for.
    if (_mode.empty()) co_return;
    // The nameless entry ends the search and must stay last. A mode not in the table, such as
    // "cammina", lands on it and runs stop_after_warp().
    const auto* mode = std::begin(MODES);
    while (!mode->name.empty() && mode->name != _mode) ++mode;
    co_await until([this, mode] { return in_world() && clock() >= mode->from; });
    take_over();
    rest();
    log("modo %s, prima: %s", _mode, state());
    (this->*mode->play)();
}

// ---- What the modes tell ----

std::string LiveTestWarp::state() const {
    const Player* player = gc.player();
    if (!player) return "nessun PG";
    const WorldManager& world = *gc.world_manager;
    const auto flat = [](Vec3 place) { return text_of(from_above(place)); };
    const bool hunts = gc.auto_caccia && gc.auto_caccia->attiva;
    return fill_text(
        "skill=%s morto=%s pos=%s click_moving=%s meta=%s joystick=(%.2f, %.2f) vel=%.2f anim=%s bersaglio=%d "
        "prenotata=%s caccia=%s",
        player->usando_skill,
        player->morto,
        flat(player->position),
        world.click_moving,
        flat(world.click_target),
        world.analog_move.x,
        world.analog_move.y,
        glm::length(player->velocity),
        player->wanted_clip(),
        gc._target_entity_id,
        gc.skill_use.is_queued(),
        hunts ? "si partenza=" + flat(gc.auto_caccia->centre()) : "no"
    );
}

Task LiveTestWarp::photograph(std::string name) {
    log("SOLE %s: attuale %s, mappa %s", name, text_of(AmbienteKalvo::sole_pg()), text_of(AmbienteKalvo::sole_meta()));
    // Without this option only the light is logged. The wait below also ends when he is no longer
    // in a world, so that a warp that breaks off does not hold the task up.
    if (!platform.has_argument("--live-test-warp-foto")) co_return;
    // Right after a warp the loading screen still hides the world.
    co_await until([this] { return !in_world() || !gc.loading_overlay->visible; });
    take_picture("autoshot_luce/" + name + ".png");
}

// ---- What they do ----

Player& LiveTestWarp::own() const { return *gc.world_manager->player_node; }

Wait LiveTestWarp::warp(std::string place, double limit) {
    // The mark has to be taken before the command goes out; taken later, it could already be that
    // of the new world, and the arrival would go unnoticed until the limit.
    _earlier_world = world_mark();
    gc.network_manager.send_chat("/warp " + place);
    return within(limit, [this] { return arrived(); });
}

void LiveTestWarp::walk(Vec3 way) {
    // Sets what a click on the ground would: way is relative to where he stands now, not a place
    // on the map.
    gc.world_manager->click_target = own().position + way;
    gc.world_manager->click_moving = true;
}

void LiveTestWarp::rest() {
    gc.world_manager->click_moving = false;
    gc._target_entity_id = -1;
}

AutoCaccia& LiveTestWarp::hunter() {
    window(gc, gc.auto_hunt_ui);  // which brings him along
    return *gc.auto_caccia;
}

void LiveTestWarp::hunt() { hunter().impostazioni({"auto_hunt", "start", "empty", "empty", "60", "1", "0"}); }

template MadeScenario made<LiveTestWarp>(GameClient& gc);
