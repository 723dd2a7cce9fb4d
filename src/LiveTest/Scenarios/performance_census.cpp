// What is in the scene of a performance run, and what each of its actors costs in a frame.
#include <algorithm>

#include "engine/platform/platform.h"
#include "engine/scene/mesh_node.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/performance_run.h"
#include "src/UI/Trade/cartello_mercatino.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/materiali_kalvo.h"
#include "src/World/world_manager.h"

namespace {

// Seconds. Every update that is measured gets this same step, so the costs don't depend on how
// fast the game happens to run.
constexpr double A_FRAME = 0.016;

// Adds up over several calls, one for each actor, and counts only meshes that can be seen: hidden
// nodes and nodes without a mesh are left out. A null node adds nothing, so a missing
// BuildingLoader simply gives zeros.
struct Meshes {
    int count = 0, surfaces = 0;
    void add_below(const Node* node) {
        for (const MeshNode* mesh : node ? node->descendants<MeshNode>() : std::vector<MeshNode*>()) {
            if (!mesh->mesh || !mesh->visible_in_tree()) continue;
            ++count;
            surfaces += int(mesh->mesh->surfaces.size());
        }
    }
};

// Keys of a Json object are text, so numbers are written out first; thus one function serves both
// char types and names.
template <class Key> Json counted(const std::map<Key, int>& counts) {
    Json all = Json::object();
    for (const auto& [name, count] : counts) all.set(fill_text("%s", name), count);
    return all;
}

// Time by the clock, not by the processor: whatever else holds up the thread during the work is
// counted too.
template <class Work> i64 microseconds_for(Work work) {
    const i64 began = platform.microseconds();
    work();
    return platform.microseconds() - began;
}

}  // namespace

std::string LiveTestPrestazioni::census() const {
    constexpr size_t MOST = 12;
    if (!gc.world_manager) return "-";
    std::map<int, int> types;
    std::map<std::string, int> kinds;
    Meshes of_actors, of_map;
    for (const Entity* actor : gc.world_manager->entities()) {
        ++types[actor->char_type_server];
        // The number and the type together make the kind: vnum 101 of type 0 is counted as
        // "101/ct0", apart from the same vnum with another type.
        ++kinds[fill_text("%d/ct%d", actor->entity_vnum, actor->char_type_server)];
        of_actors.add_below(actor);
    }
    of_map.add_below(gc.world_manager->child<BuildingLoader>());
    std::vector<std::pair<std::string, int>> sorted(kinds.begin(), kinds.end());
    // Most frequent first. Equal counts stay in the order of the map, so the same scene gives the
    // same line each time.
    std::ranges::stable_sort(sorted, std::greater(), &std::pair<std::string, int>::second);
    // At most twelve. Without the min, resize would fill a shorter list up with empty names.
    sorted.resize(std::min(sorted.size(), MOST));
    std::vector<std::string> frequent;
    for (const auto& [kind, count] : sorted) frequent.push_back(fill_text("%s:%d", kind, count));
    constexpr auto TOLD = "char_type=%s vnum=%s mesh_entita=%d superfici_entita=%d mesh_mappa=%d superfici_mappa=%d";
    return fill_text(
        TOLD,
        counted(types).to_text(),
        Json(frequent).to_text(),
        of_actors.count,
        of_actors.surfaces,
        of_map.count,
        of_map.surfaces
    );
}

// Really lets them live: they are a little ahead afterwards.
std::string LiveTestPrestazioni::profile() const {
    constexpr int PASSES = 5;
    if (!gc.world_manager) return "-";
    // One list for all the measurements, so each piece is timed over the same actors.
    const std::vector<Entity*> actors = gc.world_manager->entities();
    Json costs = Json::object();
    const auto measure = [&](const char* piece, const auto& work) {
        const i64 all = microseconds_for([&] {
            for (int pass = 0; pass < PASSES; ++pass)
                for (Entity* actor : actors) work(*actor);
        });
        // The cost of one pass over all actors together, not of one actor; the fraction is
        // dropped: 1234 microseconds in five passes give 246.
        costs.set(piece, all / PASSES);
    };
    measure("process_intero", [](Entity& actor) { static_cast<EveryFrame&>(actor).update(A_FRAME); });
    measure("avanza_animazione", [](Entity& actor) {
        if (auto* player = actor.clip_player()) static_cast<EveryFrame&>(*player).update(A_FRAME);
    });
    measure("ombra_sole", [](Entity& actor) { AmbienteKalvo::aggiorna_ombra_sole(&actor, actor.modello_3d); });
    measure("etichetta", [](Entity& actor) { RegoleNomi::etichetta_visibile(actor, false); });
    // Run once and for all signs together, so there is nothing to divide by PASSES.
    if (CartelloMercatino* signs = gc.shop_signs)
        costs.set("cartelli_process", microseconds_for([&] { static_cast<EveryFrame&>(*signs).update(A_FRAME); }));

    std::map<std::string, int> kinds, of_kinds;
    int run = 0;
    for (const Entity* actor : actors)
        for (Node* part : actor->descendants()) {
            // Not every part has work in each frame; those that don't, or whose updating is off,
            // are left out. The list of parts was made before the first of them ran, so freed() is
            // asked right before each update.
            auto* living = dynamic_cast<EveryFrame*>(part);
            if (!living || !living->updating || part->freed()) continue;
            const std::string kind = part->kind();
            // The number of parts goes into one map and their time into the other. They run a
            // single time here, so these costs stand for one pass, like those above.
            ++run, ++kinds[kind + "/pi"];
            of_kinds[kind] += int(microseconds_for([&] { living->update(A_FRAME); }));
        }
    costs.set("figli_con_script", counted(of_kinds));
    const auto animated = std::ranges::count_if(actors, [](const Entity* actor) { return actor->clip_player(); });
    constexpr auto TOLD = "entita=%d animate=%d us_per_giro=%s nodi_in_process=%s (figli con script %d)";
    return fill_text(TOLD, actors.size(), animated, costs.to_text(), counted(kinds).to_text(), run);
}
