// A mesh that stands in the world.
//
//     add(mesh_node{.position = {0, 1, 0}, .mesh = make_mesh({sphere_surface(1)}), .material = gold});
#pragma once

#include "engine/scene/instance.h"
#include "engine/scene/mesh.h"
#include "engine/scene/skeleton.h"
#include "engine/scene/visual3d.h"

struct mesh_node {
    VISUAL3D_OPTIONS(MeshNode)
    std::shared_ptr<const Mesh> mesh = {};
    std::shared_ptr<Material> material = {};                        // in place of all others
    std::vector<std::shared_ptr<Material>> surface_materials = {};  // in place of the mesh's own, where there is one
    std::shared_ptr<Material> overlay = {};                         // drawn once more on top, with this
    // Drawn in place of the mesh and its materials from so many metres on. Shortly before, one passes into the other.
    struct FromAfar {
        std::shared_ptr<const Mesh> mesh = {};
        float distance = 0;
    } from_afar = {};
    // Both or none: the mesh then moves with the bones, wherever its own node stands.
    std::shared_ptr<const Skin> skin = {};
    Ref<Skeleton> skeleton = {};
};

class MeshNode : public LiveVisual3D<mesh_node> {
public:
    using LiveVisual3D::LiveVisual3D;

    std::shared_ptr<Material> active_material(int surface) const;  // what it is drawn with; may be null
    void set_surface_material(int surface, std::shared_ptr<Material> material);

private:
    void add_to(DrawList& list) const override;
    void add_from_afar(DrawList& list, Instance instance, float opacity) const;

    struct Around {  // the ball that it fills; the same for all lists of a picture
        u64 picture = 0;
        Vec3 centre = {};
        float radius = 0, scale = 1;
    };
    const Around& around_in(const DrawList& list, const Skeleton* moved_by, const Mat4& place) const;
    mutable Around _around;
};

std::vector<MeshNode*> meshes_of(const Node& node);  // the node itself, if it is one, and all below it

// The box around all meshes below a node, in that node's space; empty if there are none.
Box box_of_meshes(const Node3D& node);
