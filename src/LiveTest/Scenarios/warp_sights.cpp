// Modes of the warp scenario that only tell what there is: nothing passes or fails.
#include <boost/algorithm/string/join.hpp>

#include "engine/scene/light.h"
#include "engine/scene/view3d.h"
#include "src/Client/Play/skill_use.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/warp.h"
#include "src/Network/network_manager.h"
#include "src/Reports/machine_state.h"
#include "src/Services/skill_database.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/player.h"
#include "src/World/render_config.h"
#include "src/World/world_manager.h"

namespace {

// No names give "[]".
std::string listed(const std::vector<std::string>& names) { return "[" + boost::join(names, ", ") + "]"; }

std::string told(BuildingLoader::Area area) { return fill_text("(%d, %d)", area.first, area.second); }

// Without a loader this is "[]" too, just as with a loader that has no areas.
std::string areas_of(const BuildingLoader* objects) {
    std::vector<std::string> areas;
    if (objects)
        for (const auto& [area, node] : objects->_aree) areas.push_back(told(area));
    return listed(areas);
}

}  // namespace

// He walks through the land, whose things come and go with him.
Task LiveTestWarp::watch_areas() {
    // At most 22 readings, 2 s apart, so 44 s of walking; they end sooner if he does.
    constexpr int SAMPLES = 22, BETWEEN = 2;
    walk({300, 0, 0});
    for (int sample = 1; sample <= SAMPLES; ++sample) {
        co_await pause(BETWEEN);
        // Looked up anew for each reading rather than kept across the pauses, and every use below
        // allows for there being none.
        const auto* objects = gc.world_manager->child<BuildingLoader>();
        const Json figures = MachineState::memoria();
        log("aree +%ds %s centro=%s aree=%s nodi=%s statica=%s MB video=%s MB modelli=%d",
            sample * BETWEEN,
            state(),
            objects && objects->centre() ? told(*objects->centre()) : "-",
            areas_of(objects),
            figures.get("nodi", "?"),
            figures.get("statica_mb", "?"),
            figures.get("video_mb", "?"),
            objects ? int(objects->_model_cache.size()) : -1);
        // Asked after the reading, so the place where he stopped is logged as well, and there is
        // at least one line.
        if (!gc.world_manager->click_moving) break;
    }
    log("FINE aree: %s", areas_of(gc.world_manager->child<BuildingLoader>()));
}

// The blows that his chain plays, and those that the server hears of.
Task LiveTestWarp::watch_combo() {
    // Both signals are connected before the skill is used, so that the first blow is in the lists
    // already. Then come the skill, a target and 20 s of fighting, after which the two lists can
    // be compared blow by blow.
    enum { COMBO = 122, STONES = 8000 };
    constexpr float NEARER = 1000;  // stones count as so much nearer than beasts
    // Shared with the two handlers, which hold their own copies and aren't disconnected here: the
    // lists must outlive this task if a signal comes later.
    const auto sent = std::make_shared<std::vector<std::string>>(),
               played = std::make_shared<std::vector<std::string>>();
    gc.network_manager.packet_sent.connect(this, [=](int opcode, BytesView data) {
        // The size is checked before any byte is read. Of a move only the combo function counts,
        // and the byte after it is noted down as a number.
        if (opcode == CG_MOVE && data.size() > 3 && data[1] == FUNC_COMBO) sent->push_back(std::to_string(data[2]));
    });
    own().colpo_avviato.connect(this, [=](const std::string& blow, double) {
        // Loses the six letters of "combo_", so "combo_15" is noted as "15", in the same form as
        // the numbers sent. Other motions keep their whole name.
        played->push_back(blow.starts_with("combo_") ? blow.substr(6) : blow);
    });
    log("COMBO usa abilita' %d (livello %d)", int(COMBO), SkillDatabase::own_level(COMBO));
    gc.skill_use.usa_skill_id(COMBO);
    // Gives the skill time to take effect; the line below then tells whether it did.
    co_await pause(3);

    log("COMBO tipo catena %d, combo_attiva %s", own().tipo_combo, gc.combo_attiva);
    const auto stone = [](const Entity& actor) { return actor.entity_vnum >= STONES; };
    const auto beast = [](const Entity& actor) { return actor.entity_type == EntityType::MONSTER; };
    // Stones come first whatever their distance; a common beast is taken only if there is no
    // stone.
    Entity* target = nearest([=](const Entity& actor) { return beast(actor) && stone(actor); });
    if (!target) target = nearest(beast);
    if (target) {
        // For a stone the logged figure has the 1000 taken off: one that is 30 m away reads as
        // -970 m.
        log("COMBO bersaglio %d a %.0f m", target->entity_id, distance(*target) - (stone(*target) ? NEARER : 0));
        gc.targets._on_entity_clicked(target->entity_id);
    } else {
        // The same form as with a target, so whoever reads the log finds the line either way. The
        // 20 s pass regardless, and the lists show what was played without one.
        log("COMBO bersaglio -1 a inf m");
    }
    co_await pause(20);
    log("COMBO motion avviate %s", listed(*played));
    log("COMBO FUNC_COMBO inviati %s", listed(*sent));
    rest();
}

Task LiveTestWarp::scale_picture() {
    constexpr int SWITCHES = 6;
    auto& render = *gc.child<RenderConfig>();
    const bool follows_rate = render.has_dynamic_resolution();
    render.set_dynamic_resolution(false);  // it would change the scale in between
    log("MEM partenza %s", memory());
    // Down to 0.65 and up again, so most scales are measured twice, once from either side. The
    // last step leaves the scale at 1, whatever it was before.
    for (const float scale : {.95f, .9f, .85f, .8f, .75f, .7f, .65f, .7f, .75f, .8f, .85f, .9f, .95f, 1.f}) {
        co_await pause(1);
        main_view.resolution = scale;
        log("MEM scala %.2f: %s", scale, memory());
    }
    for (int i = 0; i < SWITCHES; ++i) {  // an even number, so that all is as before
        co_await pause(1);
        // Lights that are hidden or give no light are passed over. They are looked for on every
        // round, so the even number restores a sun only if it stays lit throughout.
        for (DirectionalLight* sun : tree().root().descendants<DirectionalLight>())
            if (sun->visible_in_tree() && sun->energy > 0) sun->shadow.on = !sun->shadow.on;
        log("MEM ombre alternate: %s", memory());
    }
    co_await pause(1);
    // Given back only after the shadows are done, or the scale could change during those readings
    // too.
    render.set_dynamic_resolution(follows_rate);
    log("MEM FINE scala: %s", memory());
}

// From the ground to the horizon and back.
Task LiveTestWarp::look_at_sky() {
    // With a reading every 0.25 s he looks up after 1 s and down again after 5 s, and all ends
    // after 8 s. The camera is turned before the reading of the same round, so 4 to 19 belong to
    // the horizon and 20 to 32 to the old view.
    constexpr int LOOKS_UP = 4, LOOKS_DOWN = 20, SAMPLES = 32;
    constexpr float HORIZON = -4, FAR = 25;
    if (live_test_option("--live-test-warp-xy=")) {
        log("CIELO /warp %s", _place);
        co_await warp(_place, 40);
        if (!arrived()) co_return log("CIELO FINE FAIL warp mai completato");
        log("CIELO arrivato: %s", memory());
        co_await pause(3);
    } else {
        log("CIELO partenza %s", memory());
    }
    // Fetched after the warp, since the camera belongs to the world and a warp brings another one.
    const Ref<Camera3DController> camera = gc.world_manager->descendant<Camera3DController>();
    // Kept in order to give the player his own view back at LOOKS_DOWN.
    const float pitch = camera->rotazione_x, zoom = camera->distanza_zoom;
    for (int sample = 1; sample <= SAMPLES; ++sample) {
        co_await pause(0.25);
        if (sample == LOOKS_UP) {
            camera->rotazione_x = HORIZON;
            camera->distanza_zoom = FAR;
            log("CIELO camera orizzontale");
        }
        if (sample == LOOKS_DOWN) {
            camera->rotazione_x = pitch;
            camera->distanza_zoom = zoom;
            log("CIELO camera rimessa");
        }
        log("CIELO %d %s", sample, memory());
    }
    log("CIELO FINE");
}
