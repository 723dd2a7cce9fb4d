/*
 * Copies a node with the Node3Ds and animation players below it, and leaves other children out. On
 * the way down copy() notes which copy belongs to which original, and afterwards it turns the
 * meshes to the copied skeletons; that needs the finished map, since a skeleton may come after its
 * mesh.
 */
#include <unordered_map>

#include "engine/core/find.h"
#include "engine/scene/animation.h"
#include "engine/scene/mesh_node.h"

namespace {

using Copies = std::unordered_map<const Node*, Node3D*>;

void copy_below(const Node3D& node, Node3D& copy, Copies& copies) {
    for (const Node* child : node.children()) {
        if (const auto* node3d = dynamic_cast<const Node3D*>(child)) {
            Node3D& added = copy.add(node3d->copy_alone());
            copies[node3d] = &added;
            copy_below(*node3d, added, copies);
        } else if (const auto* player = dynamic_cast<const AnimationPlayer*>(child)) {
            // Takes over these four values alone; what hangs below a player isn't visited.
            auto& added = copy.add<AnimationPlayer>(player->clips);
            added.name = player->name;
            added.speed = player->speed;
            added.updating = player->updating;
        }
    }
}

}  // namespace

std::unique_ptr<Node3D> Node3D::copy_alone() const {
    std::unique_ptr<Node3D> copy = copy_options();
    copy->name = name;
    copy->notes = notes;
    copy->position = position;
    copy->rotation = rotation;
    copy->scale = scale;
    copy->slant = slant;
    copy->visible = visible;
    copy->follows_parent = follows_parent;
    return copy;
}

std::unique_ptr<Node3D> Node3D::copy() const {
    std::unique_ptr<Node3D> whole = copy_alone();
    Copies copies = {{this, whole.get()}};
    copy_below(*this, *whole, copies);
    for (const auto& [_, copy] : copies) {
        auto* const mesh = dynamic_cast<MeshNode*>(copy);
        if (!mesh) continue;
        // A skeleton outside the copied part isn't found, and the mesh keeps the one it has.
        Node3D* moved_by = value_in(copies, static_cast<Skeleton*>(mesh->skeleton));
        if (moved_by) mesh->skeleton = static_cast<Skeleton*>(moved_by);
    }
    return whole;
}
