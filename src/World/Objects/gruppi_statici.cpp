/*
 * Draws registered meshes of the same look and map square together, as instances of one mesh.
 * Registering only puts a mesh on a list; sort_into_groups() files it under its look, and draw()
 * decides in every frame whether the group shows it or it shows itself. A mesh that its group
 * draws keeps its place in the tree with its layers at 0, while its own wait in its Member. Groups
 * hold places in the list of members, so whoever removes from that list must sort again before the
 * next draw().
 */
#include "src/World/Objects/gruppi_statici.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/core/find.h"
#include "engine/platform/platform.h"
#include "engine/render/quality.h"
#include "engine/scene/animation.h"
#include "engine/scene/camera.h"
#include "src/World/world_manager.h"

namespace {

// The only thing that one sees of the model, if it never moves by itself.
MeshNode* only_mesh(const Node3D& model) {
    const std::vector<Visual3D*> seen = model.descendants<Visual3D>();
    auto* mesh = seen.size() == 1 ? dynamic_cast<MeshNode*>(seen[0]) : nullptr;
    // A group has one material, that of surface 0, and places its copies by a matrix alone, so
    // neither a second surface nor a skin would come out right in it.
    const bool fits = mesh && mesh->mesh && mesh->mesh->surfaces.size() == 1 && !mesh->skin && !mesh->skeleton;
    return fits && !model.descendant<AnimationPlayer>() ? mesh : nullptr;
}

// What fades, shines or is about to vanish in the distance looks different from the rest.
bool looks_plain(const MeshNode& mesh) {
    constexpr float MARGIN = 1;
    if (!mesh.in_tree() || !mesh.visible_in_tree() || mesh.overlay || mesh.transparency != 0) return false;
    const Camera* eye = active_camera();
    // An end of 0 means no limit. Otherwise the mesh leaves the group just before it starts to
    // fade: with an end of 60 and a fade of 10 it looks plain up to 49, which is 98 away if
    // quality.sight is 2.
    if (mesh.visible_range.end <= 0 || !eye) return true;
    const float way = glm::distance(mesh.world_position(), eye->world_position()) / quality.sight;
    return way <= mesh.visible_range.end - mesh.visible_range.fade - MARGIN;
}

}  // namespace

GruppiStatici* GruppiStatici::di(Node* world) {
    if (!world) return nullptr;
    auto* known = world->child<GruppiStatici>();
    return known ? known : &world->add<GruppiStatici>();
}

void GruppiStatici::registra(Node3D& actor, Node3D& model) {
    if (platform.has_argument("--gruppi-statici-spenti") || !actor.in_tree()) return;
    MeshNode* mesh = only_mesh(model);
    GruppiStatici* groups = mesh ? di(actor.ancestor<WorldManager>()) : nullptr;
    if (groups) groups->_members.push_back({mesh, mesh->layers});
}

void GruppiStatici::sgancia(const Node3D& actor) {
    const auto* world = actor.ancestor<WorldManager>();
    auto* groups = world ? world->child<GruppiStatici>() : nullptr;
    if (!groups) return;
    const std::vector<MeshNode*> own = actor.descendants<MeshNode>();
    const auto leaves = [&](Member& member) {
        if (!find_in(own, static_cast<MeshNode*>(member.mesh))) return false;
        // Its layers must be given back before the entry goes, as they are kept nowhere else.
        show_itself(member);
        return true;
    };
    // The places behind a removed member have shifted, so the groups can't wait for the next
    // regular sorting.
    if (std::erase_if(groups->_members, leaves) > 0) groups->sort_into_groups();
}

void GruppiStatici::sospendi(bool v) {
    _suspended = v;
    for (auto& [_, group] : _groups) draw(group);
}

std::array<int, 3> GruppiStatici::stato() const {
    int drawn = 0;
    for (const auto& [_, group] : _groups)
        if (group.together && group.together->visible) drawn += int(group.together->instances.size());
    return {int(_groups.size()), drawn, int(_members.size())};
}

void GruppiStatici::update(double delta) {
    _since_sorting += delta;
    if (_since_sorting >= CONTROLLO_OGNI) sort_into_groups();
    for (auto& [_, group] : _groups) draw(group);
}

// While its group draws a member, the mesh's own layers are 0; to count those would move it to
// another group at the next sorting.
GruppiStatici::Look GruppiStatici::look_of(const Member& member) {
    const MeshNode& mesh = *member.mesh;
    // Rounding down keeps the squares equally large around 0: -5 gives -1 and 5 gives 0, where a
    // mere cast would put both into 0.
    const auto cell = [](float place) { return int(std::floor(place / LATO_CELLA)); };
    const Vec3 place = mesh.world_position();
    return {
        mesh.mesh.get(),
        mesh.active_material(0).get(),
        mesh.casts_shadow,
        member.drawn ? member.layers : mesh.layers,
        mesh.visible_range.end,
        mesh.visible_range.fade,
        cell(place.x),
        cell(place.z),
    };
}

void GruppiStatici::sort_into_groups() {
    _since_sorting = 0;
    std::erase_if(_members, [](const Member& member) { return !member.mesh; });
    for (auto& [_, group] : _groups) group.members.clear();
    for (size_t i = 0; i < _members.size(); ++i) _groups[look_of(_members[i])].members.push_back(i);
    std::erase_if(_groups, [](const auto& known) {
        if (!known.second.members.empty()) return false;
        if (known.second.together) known.second.together->free();
        return true;
    });
}

void GruppiStatici::draw(Group& group) {
    std::vector<Member*> shown;
    for (const size_t place : group.members) {
        Member& member = _members[place];
        if (member.mesh && !_suspended && looks_plain(*member.mesh)) shown.push_back(&member);
        else show_itself(member);
    }
    // If two of nine members are fading, seven are left, so all nine draw themselves. Suspending
    // ends here too, as nobody is in the list then.
    if (shown.size() < MIN_ISTANZE) {
        std::ranges::for_each(shown, [](Member* member) { show_itself(*member); });
        if (group.together) group.together->visible = false;
        return;
    }
    // The layers are put aside only when a member joins. One frame later they are 0 already, and
    // to store that would lose them.
    for (Member* member : shown)
        if (!std::exchange(member->drawn, true)) member->layers = std::exchange(member->mesh->layers, 0);
    const Member& first = *shown[0];
    if (!group.together)
        group.together = add(instanced_mesh{
            .name = "Gruppo",
            .layers = first.layers,
            .casts_shadow = first.mesh->casts_shadow,
            .mesh = first.mesh->mesh,
            .material = first.mesh->active_material(0),
        });
    group.together->visible = true;
    group.together->instances.resize(shown.size());
    group.together->box = {};
    for (size_t i = 0; i < shown.size(); ++i) {
        const Mat4 place = shown[i]->mesh->world_transform();
        group.together->instances[i].place = place;
        group.together->box.add(shown[i]->mesh->mesh->box.moved(place));
    }
}

void GruppiStatici::show_itself(Member& member) {
    if (std::exchange(member.drawn, false) && member.mesh) member.mesh->layers = member.layers;
}
