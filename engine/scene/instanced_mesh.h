// One mesh at thousands of places, drawn at once: blades of grass, drops, the particles of an effect.
//
//     InstancedMesh& rain = add(instanced_mesh{.mesh = drop, .material = water});
//     rain.instances.resize(drops.size());                                  // as many as there are now
//     for (size_t i = 0; i < drops.size(); ++i) rain.instances[i].place = ...;  // in every frame, if you like
#pragma once

#include <vector>

#include "engine/scene/instance.h"
#include "engine/scene/mesh.h"
#include "engine/scene/visual3d.h"

struct instanced_mesh {
    VISUAL3D_OPTIONS(InstancedMesh)
    std::shared_ptr<const Mesh> mesh = {};
    std::shared_ptr<Material> material = {};  // in place of the mesh's own
    std::vector<Instance> instances = {};     // their places count from the node's own
    Box box = {};                             // around all of them; empty: drawn wherever one looks
    bool undergrowth = false;                 // a view may show only the first of them, see ViewSettings
};

class InstancedMesh : public LiveVisual3D<instanced_mesh> {
public:
    using LiveVisual3D::LiveVisual3D;

private:
    void add_to(DrawList& list) const override;
};
