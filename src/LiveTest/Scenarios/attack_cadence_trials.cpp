// Other ways to move and draw the monsters, one after the other, to compare what they cost:
//
//     --live-test-costo-mob        their motions in every frame, none at all, actors that stand still
//     --live-test-ab-mob           all that saves time for crowds, off and on
//     --live-test-ombre-alterna    the sun's shadows, off and on
#include "engine/platform/platform.h"
#include "engine/scene/label3d.h"
#include "engine/scene/light.h"
#include "engine/scene/mesh_node.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/attack_cadence.h"
#include "src/World/Actors/entity.h"
#include "src/World/Objects/unione_mesh.h"
#include "src/World/world_manager.h"

// Each call moves every chosen trial one step on. try_costs and compare_ways both step the same
// _prova, so each of these two needs a run of its own.
void LiveTestAttacco::next_trials() {
    if (platform.has_argument("--live-test-costo-mob")) try_costs();
    if (platform.has_argument("--live-test-ab-mob")) compare_ways();
    if (platform.has_argument("--live-test-ombre-alterna")) switch_shadows();
}

void LiveTestAttacco::try_costs() {
    struct Trial {
        const char* name;
        bool clips_in_every_frame = false;
        double clip_speed = 1;
        bool actors_live = true;
    };
    constexpr Trial TRIALS[] = {
        {"animazioni LOD (client vero)"},
        {"animazioni a ogni fotogramma", true},
        {"animazioni ferme", false, 0},
        {"process Entity fermo + etichette nascoste", false, 1, false},
    };
    // _prova starts at 0, which is how the client runs anyway, so the first call goes to trial 1.
    // The order is 1, 2, 3, 0.
    _prova = (_prova + 1) % int(std::size(TRIALS));
    const Trial& trial = TRIALS[_prova];
    // Every trial sets all the switches, not just its own, and so undoes what the one before
    // changed. Only monsters present now are reached; one that appears later keeps its own
    // settings until the next step.
    for (Entity* monster : monsters()) {
        if (AnimationPlayer* clips = monster->clip_player()) {
            clips->updating = trial.clips_in_every_frame;
            clips->speed = trial.clip_speed;
        }
        monster->updating = trial.actors_live;
        for (Label3D* label : monster->descendants<Label3D>()) label->visible = trial.actors_live;
    }
    log("PROVA COSTO -> %s", trial.name);
}

// Begins with the old way, as _prova goes from 0 to 1, and covers all entities, not monsters
// alone.
void LiveTestAttacco::compare_ways() {
    _prova = (_prova + 1) % 2;
    const bool old = _prova == 1;
    for (const Entity* actor : gc.world_manager->entities()) {
        if (AnimationPlayer* clips = actor->clip_player()) clips->updating = old;
        for (MeshNode* mesh : actor->descendants<MeshNode>())
            if (const auto* joined = mesh->notes.get<UnioneMesh::Unione>())
                mesh->visible = old == (*joined == UnioneMesh::Unione::originale);
    }
    log("PROVA AB -> %s", old ? "VECCHIO" : "NUOVO");
}

void LiveTestAttacco::switch_shadows() const {
    for (DirectionalLight* sun : DirectionalLight::all()) {
        // A sun that gives no light is left as it is. The others flip from their own present
        // state.
        if (!sun->visible || sun->energy <= 0) continue;
        sun->shadow.on = !sun->shadow.on;
        log("ombre del sole %s: %s", sun->name, sun->shadow.on ? "accese" : "spente");
    }
}
