/*
 * Sorts a model's meshes into groups with the same material look, carrier, placement and vertex
 * arrays, and puts one new node in the place of each group. The groups are kept as a plan under
 * the model's key, in the notes of the tree's root: unisci works it out for the first model and
 * hands the same mesh and skin to later ones. The plan holds them by weak pointers, so it is made
 * anew once one has expired. What a skeleton carries becomes one skinned mesh; diagnosi applies
 * the same tests and only reports.
 */
#include "src/World/Objects/unione_mesh.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>
#include <map>
#include <tuple>
#include <unordered_map>

#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/scene/animation.h"
#include "engine/scene/mesh_node.h"

namespace {

// One mesh to be. The places count in the list that descendants gives, so they fit another model
// only if it is built alike; the names check that. The pointers are weak lest the plan keep
// vertices alive that no model shows.
struct Group {
    std::vector<size_t> members;          // places among the model's meshes
    std::vector<std::string> names = {};  // what stands there
    std::weak_ptr<const Mesh> mesh = {};
    std::weak_ptr<const Skin> skin = {};  // of what moves with bones
    bool skinned = false;
    // An empty weak_ptr counts as expired too, and a group at rest never has a skin. Without
    // skinned its plan would be made anew each time.
    bool gone() const { return mesh.expired() || (skinned && skin.expired()); }
};
using Plan = std::vector<Group>;
struct Plans {
    std::unordered_map<std::string, Plan> by_model = {};
};

// ---- What can be joined ----

const BoneAttachment* holding_bone(const MeshNode& mesh) {
    const auto* hold = dynamic_cast<const BoneAttachment*>(mesh.parent());
    return hold && dynamic_cast<const Skeleton*>(hold->parent()) ? hold : nullptr;
}

// The skeleton that moves it, alone or together with the bone that it hangs on; null: none does.
Skeleton* mover_of(const MeshNode& mesh) {
    if (mesh.skin) return mesh.skeleton;
    const BoneAttachment* hold = holding_bone(mesh);
    return hold ? dynamic_cast<Skeleton*>(hold->parent()) : nullptr;
}

// Clips find their targets by name. Once joined, the mesh would be gone under that name and stand
// still, so it stays alone.
bool moves_by_itself(const MeshNode& mesh, const Node3D& model) {
    const auto* player = model.descendant<AnimationPlayer>();
    return player && std::ranges::any_of(player->clips->entries, [&](const ClipLibrary::Entry& entry) {
               return std::ranges::find(entry.clip->tracks, mesh.name, &Track::target) != entry.clip->tracks.end();
           });
}

// The joined mesh has one surface, one material and no overlay, so a member may have no more.
// Children would lose their parent in replace. Skinned meshes follow their bones and need no look
// at the clips, but add_bones reads their bone numbers.
bool can_be_joined(const MeshNode& mesh, const Node3D& model) {
    if (!mesh.mesh || mesh.mesh->surfaces.size() != 1 || mesh.overlay || !mesh.visible) return false;
    const auto material = mesh.active_material(0);
    if (!material || material->alpha >= Alpha::blended || !mesh.children().empty()) return false;
    if (mesh.skin) return mesh.skeleton && !mesh.mesh->surfaces[0].bones.empty();
    return !moves_by_itself(mesh, model);
}

using Look = std::tuple<const Node*, std::vector<float>, const Material*, bool, u32, std::vector<bool>>;

// The key of a group. The array flags belong to it because joined simply appends: 100 points with
// uv and 50 without would give 150 points but 100 uv. With a mover the mesh's own transform
// doesn't count, since joined works it into the vertices of what hangs on a bone.
Look look_of(const MeshNode& mesh, const Material* material) {
    const Surface& s = mesh.mesh->surfaces[0];
    const Skeleton* mover = mover_of(mesh);
    const Mat4 place = mover ? Mat4(1) : mesh.transform();
    return {
        mover ? mover : mesh.parent(),
        {&place[0][0], &place[0][0] + 16},
        material,
        mesh.casts_shadow,
        mesh.layers,
        {!s.normals.empty(), !s.tangents.empty(), !s.colors.empty(), !s.uv.empty(), !s.uv2.empty()},
    };
}

// The first of them that looks the same.
const Material* one_of(std::vector<const Material*>& known, const Material* material) {
    // An unknown material is added and stands for itself, so that look_of can compare pointers
    // instead of looks.
    const auto same = std::ranges::find_if(known, [=](const Material* other) { return look_alike(*other, *material); });
    return same == known.end() ? known.emplace_back(material) : *same;
}

// ---- Joining ----

template <class T> void append(std::vector<T>& all, const std::vector<T>& more) {
    all.insert(all.end(), more.begin(), more.end());
}

// Bone and pose must both agree, as meshes can bind one bone differently. With two binds listed,
// the second one gives 1 again, and a new one is appended as 2.
u16 place_of(const Skin::Bind& bind, std::vector<Skin::Bind>& binds) {
    const auto same = [&](const Skin::Bind& known) { return known.bone == bind.bone && known.pose == bind.pose; };
    const auto known = std::ranges::find_if(binds, same);
    if (known == binds.end()) return binds.push_back(bind), u16(binds.size() - 1);
    return u16(known - binds.begin());
}

Surface moved(Surface surface, const Mat4& by) {
    // Normals need the inverse transpose to stay upright under uneven scale: with x doubled, (1,
    // 1, 0) becomes (0.5, 1, 0) and then gets length 1. Tangents lie in the surface and go with
    // it; their w is passed on unchanged.
    const glm::mat3 turn(by), upright = glm::transpose(glm::inverse(turn));
    for (Vec3& point : surface.positions) point = by * Vec4(point, 1);
    for (Vec3& normal : surface.normals) normal = glm::normalize(upright * normal);
    for (Vec4& tangent : surface.tangents) tangent = Vec4(glm::normalize(turn * Vec3(tangent)), tangent.w);
    return surface;
}

// Every vertex follows its own bones, in the list of the joined mesh.
void add_bones(Surface& all, const MeshNode& mesh, std::vector<Skin::Bind>& binds) {
    const Surface& own = mesh.mesh->surfaces[0];
    // Leads from the mesh's own bind numbers to those of the joined list. What only hangs on a
    // bone gets a single bind with the identity, because joined has already worked its transform
    // into the vertices.
    std::vector<u16> places;
    if (mesh.skin)
        for (const Skin::Bind& bind : mesh.skin->binds) places.push_back(place_of(bind, binds));
    else places.push_back(place_of({holding_bone(mesh)->bone, Mat4(1)}, binds));
    for (size_t vertex = 0; vertex < own.positions.size(); ++vertex)
        for (int i = 0; i < all.bones_per_vertex; ++i) {
            // Each vertex fills the same number of slots. If the joined mesh has 8 and this one 4,
            // slots 4 to 7 get bone 0 with weight 0; what hangs on a bone has weight 1 in slot 0.
            // Where used is false, this place must not be read.
            const size_t at = vertex * size_t(own.bones_per_vertex) + size_t(i);
            const bool used = mesh.skin ? i < own.bones_per_vertex : i == 0;
            const size_t bone = mesh.skin && used ? own.bones[at] : 0;
            all.bones.push_back(used && bone < places.size() ? places[bone] : 0);
            all.weights.push_back(!used ? 0 : mesh.skin ? own.weights[at] : 1);
        }
}

struct Joined {
    std::shared_ptr<const Mesh> mesh;
    std::shared_ptr<const Skin> skin;
};

Joined joined(const std::vector<MeshNode*>& members) {
    const bool skinned = mover_of(*members[0]) != nullptr;
    Surface all;
    auto skin = std::make_shared<Skin>();
    // The widest count must be known before the first vertex is written, since add_bones fills
    // that many slots for each.
    for (const MeshNode* mesh : members)
        if (mesh->skin) all.bones_per_vertex = std::max(all.bones_per_vertex, mesh->mesh->surfaces[0].bones_per_vertex);
    for (const MeshNode* mesh : members) {
        const bool hangs = skinned && !mesh->skin;
        const Surface own = moved(mesh->mesh->surfaces[0], hangs ? mesh->transform() : Mat4(1));
        // Read before the positions are appended: after 100 points of earlier members, index 5 of
        // this mesh becomes 105.
        const u32 first = u32(all.positions.size());
        if (own.indices.empty())
            for (u32 i = 0; i < own.positions.size(); ++i) all.indices.push_back(first + i);
        for (const u32 index : own.indices) all.indices.push_back(first + index);
        append(all.positions, own.positions);
        append(all.normals, own.normals);
        append(all.tangents, own.tangents);
        append(all.colors, own.colors);
        append(all.uv, own.uv);
        append(all.uv2, own.uv2);
        if (skinned) add_bones(all, *mesh, skin->binds);
    }
    return {make_mesh({std::move(all)}), skinned ? skin : nullptr};
}

void replace(const std::vector<MeshNode*>& members, const Joined& by, int number) {
    const MeshNode& first = *members[0];
    Skeleton* mover = mover_of(first);
    auto made = mesh_node{
        .name = fill_text("Unione_%d", number),
        .layers = first.layers,
        .casts_shadow = first.casts_shadow,
        .cull_margin = first.cull_margin,
        .visible_range = first.visible_range,
        .mesh = by.mesh,
        .surface_materials = {first.active_material(0)},
        .skin = by.skin,
        .skeleton = by.skin ? mover : nullptr,
    }();
    // Bones place the vertices of a skinned mesh; one at rest takes the transform that its members
    // share, as look_of compares it.
    if (!mover) made->set_transform(first.transform());
    made->notes.set(UnioneMesh::Unione::unita);
    Node& parent = mover ? *mover : *first.parent();
    parent.add(std::move(made));
    const bool compared = platform.has_argument("--live-test-ab-mob");
    for (MeshNode* member : members) {
        member->visible = false;
        member->notes.set(UnioneMesh::Unione::originale);
        if (!compared) member->free();
    }
}

// ---- What one would like to know of it ----

std::string format_of(const Surface& s) {
    // Points, normals and uv alone give 1100100000.
    std::string format;
    for (const bool there :
         {!s.positions.empty(),
          !s.normals.empty(),
          !s.tangents.empty(),
          !s.colors.empty(),
          !s.uv.empty(),
          !s.uv2.empty()})
        format += there ? '1' : '0';
    return format + "0000";  // no mesh has arrays of its own kind
}

std::string role_of(const MeshNode& mesh, const Node3D& model) {
    if (!can_be_joined(mesh, model)) return "nessuno";
    return mesh.skin ? "pelle" : holding_bone(mesh) ? "osso" : "fermo";
}

const char* kind_of(const Node* parent) {
    if (dynamic_cast<const Skeleton*>(parent)) return "Skeleton";
    return dynamic_cast<const BoneAttachment*>(parent) ? "BoneAttachment" : "Node3D";
}

}  // namespace

std::vector<std::string> UnioneMesh::diagnosi(const Node3D& scena) {
    constexpr auto LINE = "%s: superfici %d, padre %s (%s), visibile %s, ruolo %s, formato %s, materiale %d";
    std::vector<const Material*> looks;
    std::vector<std::string> lines;
    for (const MeshNode* mesh : scena.descendants<MeshNode>()) {
        if (!mesh->mesh || mesh->mesh->surfaces.empty()) continue;
        const auto own = mesh->active_material(0);
        // A mesh without material is numbered with the plain one, though unisci leaves it alone.
        // The number is the order in which a look first appeared.
        const Material* look = one_of(looks, own ? own.get() : &plain_material());
        lines.push_back(fill_text(
            LINE,
            mesh->name,
            mesh->mesh->surfaces.size(),
            mesh->parent()->name,
            kind_of(mesh->parent()),
            mesh->visible ? "true" : "false",
            role_of(*mesh, scena),
            format_of(mesh->mesh->surfaces[0]),
            std::ranges::find(looks, look) - looks.begin()
        ));
    }
    return lines;
}

int UnioneMesh::unisci(Node3D& scena, const std::string& chiave) {
    if (platform.has_argument("--unione-mesh-spenta")) return 0;
    const std::vector<MeshNode*> meshes = scena.descendants<MeshNode>();
    auto& plans = tree().root().notes.get_or_add<Plans>().by_model;
    const auto known = plans.find(chiave);
    // One expired pointer discards the whole plan. An empty plan is usable, so a model with
    // nothing to join isn't examined again.
    const bool usable = known != plans.end() && std::ranges::none_of(known->second, &Group::gone);
    Plan plan = usable ? known->second : Plan();
    if (!usable) {
        std::map<Look, Group> alike;
        std::vector<const Material*> materials;
        for (size_t i = 0; i < meshes.size(); ++i) {
            if (!can_be_joined(*meshes[i], scena)) continue;
            const Material* material = one_of(materials, meshes[i]->active_material(0).get());
            Group& group = alike[look_of(*meshes[i], material)];
            group.members.push_back(i);
            group.names.push_back(meshes[i]->name);
        }
        for (auto& [_, group] : alike)
            if (group.members.size() > 1) plan.push_back(std::move(group));
    }
    int gone = 0;
    for (size_t number = 0; number < plan.size(); ++number) {
        Group& group = plan[number];
        std::vector<MeshNode*> members;
        for (size_t i = 0; i < group.members.size(); ++i)
            if (const size_t place = group.members[i]; place < meshes.size() && meshes[place]->name == group.names[i])
                members.push_back(meshes[place]);
        // The kept mesh contains the whole group, so it can't stand in for a part of it.
        if (members.size() != group.members.size()) continue;
        // This holds a new mesh until replace gives it to a node; the weak pointers of the group
        // wouldn't.
        const Joined whole = usable ? Joined{group.mesh.lock(), group.skin.lock()} : joined(members);
        group.mesh = whole.mesh;
        group.skin = whole.skin;
        group.skinned = whole.skin != nullptr;
        replace(members, whole, int(number));
        // Five members and one new mesh make four fewer.
        gone += int(members.size()) - 1;
        totali.superfici_create += 1;
    }
    totali.mesh_tolte += gone;
    // Only after the loop, which fills in the pointers.
    if (!usable) plans[chiave] = std::move(plan);
    return gone;
}
