// Leaves out one kind of thing after the other for a moment, so that one sees what each costs.
#include <numeric>

#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "engine/scene/label3d.h"
#include "engine/scene/light.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/performance_run.h"
#include "src/UI/Trade/cartello_mercatino.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/world_manager.h"

namespace {

// Measures the scene once as it is, once without each of these kinds, once without all of them,
// and once more as it is. For each round switch_off changes the scene and puts the way back on the
// list _undo; frames are then timed for a while, the means are logged, and switch_on_again empties
// the list. A kind's cost is the gap between its line and the base lines.
constexpr std::string_view KINDS[] = {"proc_entita", "negozi", "etichette", "cartelli", "oggetti_mappa", "ombre"};

// The first half still knows how it was before.
double settled_mean(const std::vector<double>& samples) {
    // Five samples start at index 2, so three are averaged. Without samples the divisor is 1 and
    // the mean 0.
    const auto half = samples.begin() + long(samples.size() / 2);
    return std::accumulate(half, samples.end(), 0.0) / std::max(1.0, double(samples.end() - half));
}

}  // namespace

Task LiveTestPrestazioni::toggle_kinds() {
    constexpr double EACH = 1.5;
    std::vector<std::string_view> all = {"base"};
    all.insert(all.end(), std::begin(KINDS), std::end(KINDS));
    // "base" and "base2" match nothing in switch_off. If their figures differ, the scene itself
    // has drifted during the run, and the gaps between the other lines mean less.
    all.insert(all.end(), {"tutto_spento", "base2"});
    for (const std::string_view kind : all) {
        switch_off(kind);
        std::vector<double> calls, frames, work;
        for (const double until = clock() + EACH; clock() < until;) {
            // The time spans the whole wait for the next frame, while platform.frame_work gives
            // the work alone. Both become milliseconds.
            const double before = clock();
            co_await next_frame();
            calls.push_back(scene_figures.draw_calls + scene_figures.for_interface);
            frames.push_back((clock() - before) * 1000);
            work.push_back(platform.frame_work * 1000);
        }
        // Draw calls and times are means of the later half; objects and triangles are those of the
        // last frame.
        log("AB %s draw=%.0f ms_fotogramma=%.1f ms_process=%.1f obj=%d prim=%d",
            kind,
            settled_mean(calls),
            settled_mean(frames),
            settled_mean(work),
            scene_figures.objects,
            scene_figures.triangles);
        switch_on_again();
    }
}

void LiveTestPrestazioni::switch_off(std::string_view kind) {
    // Calls itself for each kind and lets the undo steps pile up, so one switch_on_again takes
    // back the lot.
    if (kind == "tutto_spento")
        for (const std::string_view each : KINDS) switch_off(each);
    WorldManager* world = gc.world_manager;
    if (!world) return;
    for (Entity* actor : world->entities()) {
        const bool sells = actor->notes.get<ShopSign>();
        // With "etichette" the actors' updates rest too, so that line holds their cost as well as
        // that of the labels.
        if (kind == "proc_entita" || kind == "etichette" || (kind == "negozi" && sells)) stop_updates(*actor);
        if (kind == "negozi" && sells)
            for (Node3D* part : actor->children<Node3D>()) hide(*part);
    }
    if (kind == "etichette")
        for (Label3D* label : tree().root().descendants<Label3D>()) hide(*label);
    if (CartelloMercatino* signs = gc.shop_signs; kind == "cartelli" && signs) {
        const bool shown = signs->visible;
        // The undo step holds a Ref and asks it first, because the signs may be gone when the
        // round ends.
        _undo.push_back([alive = Ref(*signs), shown] {
            if (alive) alive->visible = shown;
        });
        signs->visible = false;
        change(*signs, signs->updating, false);
    }
    if (auto* objects = world->child<BuildingLoader>(); kind == "oggetti_mappa" && objects)
        for (Node3D* object : objects->children<Node3D>()) hide(*object);
    // The light itself stays on; what is saved is the drawing of its shadows.
    if (kind == "ombre")
        for (DirectionalLight* sun : world->descendants<DirectionalLight>()) change(*sun, sun->shadow.on, false);
}

// The last change first: what was changed twice gets its first value back.
void LiveTestPrestazioni::switch_on_again() {
    // Under "tutto_spento" a shop's updates are stopped three times. The later steps remember
    // false, the first one remembers true, so true must come back last.
    for (; !_undo.empty(); _undo.pop_back()) _undo.back()();
}

void LiveTestPrestazioni::stop_updates(Node& node) {
    // The node itself is added to its descendants, so both are covered. Those without updates fail
    // the cast and are passed over.
    std::vector<Node*> all = node.descendants();
    all.push_back(&node);
    for (Node* one : all)
        if (auto* living = dynamic_cast<EveryFrame*>(one)) change(*one, living->updating, false);
}

void LiveTestPrestazioni::hide(Node3D& node) { change(node, node.visible, false); }
