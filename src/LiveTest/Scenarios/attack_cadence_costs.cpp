// What a crowd of monsters costs, as one can tell from outside.
#include <algorithm>
#include <limits>
#include <map>
#include <numeric>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/render/draw_list.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/particle_emitter.h"
#include "src/Client/game_client.h"
#include "src/LiveTest/Scenarios/attack_cadence.h"
#include "src/World/Actors/entity.h"
#include "src/World/Objects/unione_mesh.h"
#include "src/World/world_manager.h"

// The divisor is at least 1, so an empty list gives 0.0 / 1 = 0 and not a NaN; tell_averages can
// therefore report even when no frame was sampled.
double mean(const std::vector<double>& samples) {
    return std::accumulate(samples.begin(), samples.end(), 0.0) / double(std::max<size_t>(1, samples.size()));
}

namespace {

// Takes the list by value, so that sorting leaves the caller's samples in the order of the frames.
// The index is cut down to a whole number: of 10 samples, part 0.5 picks index 5, the upper of the
// two middle ones, and 0.9 picks index 9, the largest. Part must stay below 1, since 1 would point
// just past the end.
double at_part(std::vector<double> samples, double part) {  // 0.5: the median
    std::ranges::sort(samples);
    return samples.empty() ? 0 : samples[size_t(part * double(samples.size()))];
}

using Counted = std::map<std::string, int>;
std::string text_of(const Counted& counted) {
    Json text = Json::object();
    for (const auto& [name, count] : counted) text.set(name, count);
    return text.to_text();
}

// An actor without a clip player counts as not moved by the tree, and so does one whose player has
// updating off; tell_monsters sorts those by their pose_step.
bool is_moved_by_tree(const Entity& actor) { return actor.clip_player() && actor.clip_player()->updating; }

// Climbs from the part towards the root until it meets the whole. A node lies in itself, and with
// a null whole the climb ends at null, which gives false.
bool lies_in(const Node& part, const Node* whole) {
    const Node* node = &part;
    while (node && node != whole) node = node->parent();
    return node;
}

// Before all other updates of a frame, or after them.
class Moment : public Node, public EveryFrame {
public:
    Moment(int priority, Callback<> then) : _priority(priority), _then(std::move(then)) {}

private:
    void update(double) override { _then(); }
    int update_priority() const override { return _priority; }
    const int _priority;
    const Callback<> _then;
};

}  // namespace

// Brackets the updates of a frame with two nodes at the extreme priorities: the first notes the
// time, the last turns the difference into milliseconds, so 4200 microseconds become 4.2. Another
// node with one of these two priorities could fall outside the measured span.
void LiveTestAttacco::watch_updates() {
    add<Moment>(std::numeric_limits<int>::min(), Callback<>(this, [this] { _update_began = platform.microseconds(); }));
    add<Moment>(std::numeric_limits<int>::max(), Callback<>(this, [this] {
                    _update_ms = double(platform.microseconds() - _update_began) / 1000;
                }));
}

void LiveTestAttacco::sample_frame(double delta) {
    // A frame without duration has no rate, as 1 / delta would divide by zero. It is left out of
    // all four lists, which therefore keep the same length.
    if (delta <= 0) return;
    _samples.fps.push_back(1 / delta);
    _samples.draw_calls.push_back(scene_figures.draw_calls);
    _samples.objects.push_back(scene_figures.objects);
    // This is what the later Moment wrote last, so a call made during the updates records the time
    // of the frame before.
    _samples.update_ms.push_back(_update_ms);
}

std::vector<Entity*> LiveTestAttacco::monsters() const {
    std::vector<Entity*> found = gc.world_manager->entities();
    // Erases from a copy; the world's own list stays whole. The pointers are collected anew at
    // each call and are not meant to be kept across frames.
    std::erase_if(found, [](const Entity* actor) { return actor->entity_type != EntityType::MONSTER; });
    return found;
}

void LiveTestAttacco::tell_scene() const {
    constexpr size_t SHOWN = 6;
    Counted kinds;
    for (const Node* child : gc.world_manager->children()) ++kinds[child->kind()];
    std::vector<std::pair<std::string, int>> groups(kinds.begin(), kinds.end());
    // The groups come out of the map in order of name, and the stable sort keeps that order among
    // equal counts: A=3, B=9, C=3 become B, A, C.
    std::ranges::stable_sort(groups, std::greater(), &std::pair<std::string, int>::second);
    std::string largest;
    for (size_t i = 0; i < std::min(SHOWN, groups.size()); ++i)
        largest += fill_text("%s%s=%d", i == 0 ? "" : ", ", groups[i].first, groups[i].second);
    log("SCENA entita' %d, figli del mondo [%s], particelle %d | process %.1f ms, draw call %d, oggetti %d, primitive "
        "%dk",
        gc.world_manager->entities().size(),
        largest,
        tree().root().descendants<ParticleEmitter>().size(),
        _update_ms,
        scene_figures.draw_calls,
        scene_figures.objects,
        scene_figures.triangles / 1000);
}

void LiveTestAttacco::describe_monster() {
    constexpr int FIRST_STONE = 8000;
    for (const Entity* monster : monsters()) {
        // The flag is tested inside the loop, so the first monster below FIRST_STONE is described
        // and the rest are passed over, now and in later calls. While only stones are about, the
        // flag stays unset and the next call tries again.
        if (_mob_descritto || monster->entity_vnum >= FIRST_STONE) continue;
        _mob_descritto = true;
        const int vnum = monster->entity_vnum;
        Counted kinds;
        int seen = 0;
        for (const Node* part : monster->descendants()) {
            // Counted before the test for visibility: the kinds include hidden nodes and those
            // that draw nothing, while seen has only what is visible.
            ++kinds[part->kind()];
            const auto* visual = dynamic_cast<const Visual3D*>(part);
            if (!visual || !visual->visible_in_tree()) continue;
            ++seen;
            const auto* mesh = dynamic_cast<const MeshNode*>(part);
            if (!mesh || !mesh->mesh) continue;
            const size_t surfaces = mesh->mesh->surfaces.size();
            log("MOB vnum %d: mesh %s superfici %d ombra %d", vnum, mesh->name, surfaces, int(mesh->casts_shadow));
        }
        log("MOB vnum %d nodi per classe %s, geometrie visibili %d", vnum, text_of(kinds), seen);
    }
}

void LiveTestAttacco::tell_monsters() const {
    constexpr double OFF_SCREEN = 0.25;  // seconds between two poses of whom nobody sees
    Counted surfaces;
    int with_shadow = 0, by_tree = 0, off_screen = 0, rarer = 0;
    for (const Entity* monster : monsters()) {
        // The three counts exclude each other. Without the tree, a pose_step of 0.25 or more is
        // off screen and one of 0.1 is rarer; a step of 0 falls into none of them.
        by_tree += is_moved_by_tree(*monster);
        off_screen += !is_moved_by_tree(*monster) && monster->pose_step() >= OFF_SCREEN;
        rarer += !is_moved_by_tree(*monster) && monster->pose_step() > 0 && monster->pose_step() < OFF_SCREEN;
        for (const Visual3D* visual : monster->descendants<Visual3D>()) {
            if (!visual->visible_in_tree()) continue;
            const auto* mesh = dynamic_cast<const MeshNode*>(visual);
            const bool of_model = mesh && lies_in(*mesh, monster->modello_3d);
            // Whatever is no mesh node, or has no mesh set, counts as one surface.
            const int count = mesh && mesh->mesh ? int(mesh->mesh->surfaces.size()) : 1;
            // Meshes beneath modello_3d are summed under one key, other meshes go by their own
            // name, and the remaining visuals by their kind.
            surfaces[of_model ? "modello" : mesh ? "mesh " + mesh->name : visual->kind()] += count;
            if (visual->casts_shadow) with_shadow += count;
        }
    }
    log("MOSTRI superfici visibili %s | con ombra %d | AnimationPlayer in process %d | animazioni LOD: fuori schermo "
        "%d, "
        "frequenza ridotta %d | mesh unite: tolte %d, create %d",
        text_of(surfaces),
        with_shadow,
        by_tree,
        off_screen,
        rarer,
        UnioneMesh::totali.mesh_tolte,
        UnioneMesh::totali.superfici_create);
}

void LiveTestAttacco::take_photo() const {
    if (!platform.has_argument("--live-test-foto-mob")) return;
    std::string label;
    // With both options given the label is "anim-lod-spento_unione-mesh-spenta", and a photo at
    // 42.7 on the clock ends in "_042.png".
    for (const std::string option : {"anim-lod-spento", "unione-mesh-spenta"})
        if (platform.has_argument("--" + option)) label += (label.empty() ? "" : "_") + option;
    if (label.empty()) label = "nuovo";
    // The options are part of the name, so pictures from runs with different settings can lie side
    // by side.
    log("foto %s", take_picture(fill_text("autoshot_mischia/%s_%03d.png", label, int(clock()))));
}

void LiveTestAttacco::tell_averages() const {
    const double calls = mean(_samples.draw_calls);
    // The monsters are counted now, whereas the figures are averages over the sampled frames.
    // Calls per monster divides the draw calls of the whole scene: 600 calls among 40 monsters
    // give 15. With no monster the divisor is 1 and the full average appears.
    const size_t count = monsters().size();
    log("MEDIE10 mostri %d | fps %.0f | draw call media %.0f (mediana %.0f, max %.0f) | oggetti %.0f | process mediana "
        "%.1f ms (p90 %.1f) | %.1f draw call per mostro",
        count,
        mean(_samples.fps),
        calls,
        at_part(_samples.draw_calls, 0.5),
        _samples.draw_calls.empty() ? 0 : std::ranges::max(_samples.draw_calls),
        mean(_samples.objects),
        at_part(_samples.update_ms, 0.5),
        at_part(_samples.update_ms, 0.9),
        calls / double(std::max<size_t>(1, count)));
}
