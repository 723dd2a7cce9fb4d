/*
 * Draws a mesh at all its instances' places, unless the box around them is out of sight or the
 * node has faded out. Each surface of the mesh is added to the list with the same instances.
 */
#include "engine/scene/instanced_mesh.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/render/draw_list.h"
#include "engine/scene/affine.h"

void InstancedMesh::add_to(DrawList& list) const {
    if (!mesh || instances.empty()) return;
    const Mat4& place = list.place_of(*this);
    const Box around = box.moved(place);
    if (!box.empty() && !list.sight.frustum.sees(around.centre(), around.radius() + cull_margin)) return;
    const Vec3 middle = box.empty() ? Vec3(place[3]) : around.centre();
    const float opacity = opacity_from(glm::distance(list.sight.eye, middle));
    if (opacity <= 0) return;

    std::span<const Instance> shown = instances;
    // With 1000 instances and a setting of 0.25, the first 250 are drawn.
    if (undergrowth) shown = shown.first(size_t(float(shown.size()) * std::clamp(list.sight.undergrowth, 0.0f, 1.0f)));
    std::vector<Instance> moved;
    // The instances are copied only if the node's place or opacity changes them; the node's own
    // stay as they are.
    if (place != Mat4(1) || opacity < 1) {
        moved.assign(shown.begin(), shown.end());
        for (Instance& instance : moved) {
            instance.place = affine_product(place, instance.place);
            instance.color.a *= opacity;
        }
        shown = moved;
    }
    for (size_t surface = 0; surface < mesh->surfaces.size(); ++surface) {
        const Material* look = material ? material.get() : mesh->surfaces[surface].material.get();
        list.add(*mesh, surface, look ? *look : plain_material(), shown, middle);
    }
}
