// From map to map, with something to do on each, and what all that leaves in memory.
//
//     --live-test-warp-giro="2560 598|560 470"       the maps; he begins where he is
//     --live-test-warp-caccia=15                     seconds for which he hunts on each
//     --live-test-warp-gm-tappe="ride;corpo||mob 101" and what he asks for on each before, as a game master would
//     --live-test-warp-tocchi="muro|10,0"            what he walks into there, rather than hunting: warp_touches.cpp
#include "engine/text/numbers.h"
#include "engine/text/split.h"
#include "src/Client/Play/auto_caccia.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/warp.h"
#include "src/Network/network_manager.h"
#include "src/Reports/machine_state.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/modelli_client.h"
#include "src/World/Actors/pc_tables.h"
#include "src/World/Effects/effetto_kalvo.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Nature/tree_kalvo.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Player/player.h"
#include "src/World/materiali_kalvo.h"
#include "src/World/world_manager.h"

namespace {

// What belongs to that map; those of the later ones may be left out.
std::string of_stage(const std::string& option, size_t stage) {
    // An option that isn't given and a stage beyond its last entry both come out as "", which the
    // tour takes as nothing to do. With "ride;corpo||mob 101" stage 0 gets "ride;corpo", and stage
    // 3 is past the end and gets "".
    const std::string all = live_test_option(option).value_or("");
    const auto entries = split(all, '|');
    return stage < entries.size() ? std::string(entries[stage]) : "";
}

}  // namespace

// Weapons and sashes are kept among the scenes here, and pictures of the ground not at all.
std::string LiveTestWarp::memory() const {
    const Json figures = MachineState::memoria();
    // There may be no world just now, for this is also asked while the login screen is up. The
    // count of models is then -1, which tells "no loader" from an empty cache.
    const auto* objects = gc.world_manager ? gc.world_manager->child<BuildingLoader>() : nullptr;
    const auto& things = AmbienteKalvo::object_materials;
    return fill_text(
        "texture %s MB, video %s MB, buffer %s MB, statica %s MB, oggetti %s, risorse %s, nodi %s | cache: scene %d, "
        "mat_pg %d, mat_ogg %d, mde %d, alberi %d, mat_modelli %d, librerie %d, armi %d, stole %d, img_terreno %d, "
        "modelli_oggetti %d",
        figures.get("texture_mb", "?"),
        figures.get("video_mb", "?"),
        figures.get("buffer_mb", "?"),
        figures.get("statica_mb", "?"),
        figures.get("oggetti", "?"),
        figures.get("risorse", "?"),
        figures.get("nodi", "?"),
        AssetIO::scene_in_cache(),
        AmbienteKalvo::character_materials.in_use(),
        things[0].in_use() + things[1].in_use(),
        EffettoKalvo::known_meshes(),
        TreeKalvo::known_meshes(),
        ModelliClient::known_materials(),
        PCModels::tables().clips.size(),
        0,
        0,
        0,
        objects ? int(objects->_model_cache.size()) : -1
    );
}

// Every stage is commands, then a touch or a hunt, then a reading; the warp to the next place
// comes last. As stage 0 is where he stands already, N places make N + 1 stages: with "2560
// 598|560 470" he warps after stages 0 and 1, and stage 2 ends the loop.
Task LiveTestWarp::tour() {
    // Each of these two places comes up twice, so the figures of a second visit can be held
    // against those of the first.
    const std::string usual = "8700 2500|9500 2300|8700 2500|9500 2300";
    const std::vector<std::string> places = pieces(live_test_option("--live-test-warp-giro=").value_or(usual), '|');
    // With 0 the hunting itself is left out, but hunt_for still ends whatever hunt is on and waits
    // for things to calm down.
    const double hunts = Json(live_test_option("--live-test-warp-caccia=").value_or("")).as(15.0);
    log("MEM partenza %s", memory());
    co_await pause(1);
    for (int stage = 0;; ++stage) {
        co_await give_commands(of_stage("--live-test-warp-gm-tappe=", size_t(stage)), stage);
        // If way_to finds nothing, or doesn't understand the entry, he hunts on this stage
        // instead.
        const std::string thing = of_stage("--live-test-warp-tocchi=", size_t(stage));
        const auto way = thing.empty() ? std::nullopt : way_to(thing);
        if (way) co_await touch(*way, stage);
        else co_await hunt_for(hunts);
        const std::string& map = gc.map_manager.current_map;
        log("MEM tappa %d %s dopo %.0f s di caccia: %s", stage, map, hunts, memory());
        co_await photograph(fill_text("tappa%d_%s", stage, map));
        // Must stay ahead of the warp: the stage is also the index of the next place, and at the
        // last stage that index is one past the end.
        if (stage == std::ssize(places)) break;

        log("comando GM: /warp %s", places[size_t(stage)]);
        co_await warp(places[size_t(stage)], 40);
        // The wait for a warp may also end without an arrival. The tour then stops here, with the
        // caches left as they are and no "MEM FINE" in the log.
        if (!arrived()) co_return log("FINE FAIL warp mai completato");
        log("MEM arrivato (tappa %d): %s", stage + 1, memory());
        co_await photograph(fill_text("tappa%d_arrivo", stage + 1));
        co_await pause(4);
    }
    co_await pause(1);
    // Left to the very end, as emptying them between stages would hide what the tour piles up.
    co_await empty_caches();
    log("MEM FINE");
}

// The commands go out in their order, each followed by its own pause. The text is taken by value,
// so that the task has a copy of its own throughout these pauses.
Task LiveTestWarp::give_commands(std::string commands, int stage) {
    const std::string use = "usa:";
    const std::vector<std::string> all = pieces(commands, ';');
    for (const std::string& command : all) {
        double takes = 0.3;
        if (command == "attendi") {
            takes = 1.5;
        } else if (command.starts_with(use)) {
            // "usa:12" asks for cell 12. What can't be read as a number is sent on as -1.
            const std::string cell = command.substr(use.size());
            gc.items.use_wanted.emit({ItemPlace::bag, read_number<int>(cell).value_or(-1)});
            log("usato l'oggetto della casella %s", cell);
            takes = 1;
        } else if (command == "corpo") {
            // Only tells where his body's spheres are, and sends nothing, hence no pause
            // afterwards.
            std::string spheres;
            for (const BodySphere& ball : own().sfere_corpo_cavalcatura())
                spheres += fill_text("%s[%s, %.2f]", spheres.empty() ? "" : ", ", text_of(ball.centre), ball.radius);
            constexpr auto TOLD = "CORPO piedi=%s cavalcatura=%d sfere=[%s]";
            log(TOLD, text_of(own().position), own().worn.mount, spheres);
            takes = 0;
        } else {
            // The slash is added here, so the option is written without it: "mob 101" goes out as
            // "/mob 101".
            gc.network_manager.send_chat("/" + command);
        }
        // Compares addresses, not texts: in "ride;corpo;ride" the first "ride" must not count as
        // the last. This works because the loop goes over references into the list. The reading
        // comes before the last command's pause, so what that command brings about may not show in
        // it yet.
        if (&command == &all.back()) log("MEM comandi GM della tappa %d inviati: %s", stage, memory());
        co_await pause(takes);
    }
}

Task LiveTestWarp::hunt_for(double seconds) {
    constexpr double CALMS_DOWN = 4;
    if (seconds > 0) {
        hunt();
        co_await pause(seconds);
    }
    // The automatic hunt is ended first, then he is brought to rest; the other way round it could
    // set him going again. The pause counts for the stage without hunting too, so that all
    // readings are taken after the same calm.
    if (gc.auto_caccia) gc.auto_caccia->impostazioni({"auto_hunt", "end"});
    rest();
    co_await pause(CALMS_DOWN);
}

// One after the other, so that one sees what each of them holds.
Task LiveTestWarp::empty_caches() {
    // Plain function pointers are enough here, as none of the lambdas captures anything. An
    // entry's place in the table is the number under which its reading is logged, so a new one in
    // the middle shifts those after it.
    constexpr struct {
        const char* name;
        void (*empty)();
    } CACHES[] = {
        {"AssetIO scene", AssetIO::clear_cache},
        {"AmbienteKalvo materiali",
         [] {
             AmbienteKalvo::character_materials.clear();
             for (auto& materials : AmbienteKalvo::object_materials) materials.clear();
         }},
        {"EffettoKalvo mde", EffettoKalvo::forget_meshes},
        {"TreeKalvo mesh", TreeKalvo::forget_meshes},
        {"ModelliClient materiali", ModelliClient::forget_materials},
        {"PCModels librerie/armi/stole", [] { PCModels::tables().clips.clear(); }},
        {"TerrenoKalvo immagini", [] {}},  // there are none
    };
    int done = 0;
    for (const auto& cache : CACHES) {
        cache.empty();
        log("MEM svuotata cache %s", cache.name);
        // Some frames go by before the reading, so that what is let go of a little later is
        // counted as well. The last entry empties nothing: its reading shows how much the figures
        // move by themselves.
        co_await pause(1.5);
        log("MEM dopo svuotamento %d: %s", ++done, memory());
    }
}
