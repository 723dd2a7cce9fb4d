/*
 * Builds a tree of new nodes from a model's parts, which share its meshes, skins, bones and clips.
 */
#include "engine/scene/model.h"

#include <filesystem>

std::unique_ptr<Node3D> Model::instance() const {
    auto whole = node3d{.name = std::filesystem::path(path).stem().string()}();
    std::vector<Node3D*> made;
    Ref<Skeleton> moved_by;
    for (const Part& part : parts) {
        std::unique_ptr<Node3D> node;
        switch (part.kind) {
            case Part::Kind::plain: node = node3d{.name = part.name}(); break;
            case Part::Kind::mesh: node = mesh_node{.name = part.name, .mesh = meshes[part.mesh]}(); break;
            case Part::Kind::skeleton: node = moved_by = skeleton{.name = part.name, .bones = bones}; break;
            case Part::Kind::attachment: node = bone_attachment{.name = part.name, .bone = part.bone}(); break;
        }
        node->set_transform(part.transform);
        // A parent has a lower number than its children, so it has been made already.
        made.push_back(&(part.parent < 0 ? *whole : *made[part.parent]).add(std::move(node)));
    }
    // A second round, because a mesh may come before the skeleton in the list. The cast relies on
    // only mesh parts having a skin, as the reader sees to.
    for (size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].skin < 0) continue;
        auto& mesh = static_cast<MeshNode&>(*made[i]);
        mesh.skin = skins[parts[i].skin];
        mesh.skeleton = moved_by;
    }
    if (clips) whole->add<AnimationPlayer>(clips);
    return whole;
}
