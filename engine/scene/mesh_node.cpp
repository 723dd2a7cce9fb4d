/*
 * Puts a mesh into the list of what is to be drawn, if it can be seen from there. add_to() finds
 * the ball around the mesh, drops what is out of sight or faded away, passes over to the simpler
 * mesh in the distance, and adds the surfaces that remain with their materials. A mesh with a skin
 * takes its place from the skeleton, not from its own node. The functions at the end collect
 * meshes below a node and measure them by the same rule.
 */
#include "engine/scene/mesh_node.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/render/draw_list.h"
#include "engine/render/quality.h"
#include "engine/render/surface_buffers.h"
#include "engine/scene/affine.h"

namespace {

// Arms and weapons reach further than they do at rest.
constexpr float ROOM_TO_MOVE = 1.5f;

// Part of the way to where only the simpler mesh is left.
constexpr float PASSING = 0.2f;

// The mesh from afar keeps its own materials; those set on the node don't apply to it.
const Material& look_of(const Mesh& mesh, size_t surface) {
    const auto& own = mesh.surfaces[surface].material;
    return own ? *own : plain_material();
}

// The columns' lengths are the scales along the axes. The largest one makes the ball wide enough
// for a mesh that is stretched unevenly.
float largest_scale(const Mat4& place) {
    return std::max({glm::length(Vec3(place[0])), glm::length(Vec3(place[1])), glm::length(Vec3(place[2]))});
}

}  // namespace

std::shared_ptr<Material> MeshNode::active_material(int surface) const {
    // A negative number becomes a huge one here, and so fails both comparisons of size below.
    const size_t place = surface;
    if (material) return material;
    if (place < surface_materials.size() && surface_materials[place]) return surface_materials[place];
    return mesh && place < mesh->surfaces.size() ? mesh->surfaces[place].material : nullptr;
}

void MeshNode::set_surface_material(int surface, std::shared_ptr<Material> new_material) {
    // Places that this opens up in between stay null, and there the mesh's own materials go on
    // being used.
    if (surface_materials.size() <= size_t(surface)) surface_materials.resize(surface + 1);
    surface_materials[surface] = std::move(new_material);
}

const MeshNode::Around& MeshNode::around_in(const DrawList& list, const Skeleton* moved_by, const Mat4& place) const {
    // The first list of a picture does the work, and the others of that picture reuse the ball.
    if (_around.picture == list.picture()) return _around;
    const Mat4 at_rest = moved_by ? affine_product(place, moved_by->bound(skin).rest) : place;
    const float scale = largest_scale(at_rest), room = moved_by ? ROOM_TO_MOVE : 1;
    const Vec3 centre = at_rest * Vec4(mesh->box.centre(), 1);
    _around = {list.picture(), centre, mesh->box.radius() * scale * room + cull_margin, scale};
    return _around;
}

void MeshNode::add_to(DrawList& list) const {
    if (!mesh || mesh->box.empty()) return;
    const Skeleton* moved_by = skin ? static_cast<Skeleton*>(skeleton) : nullptr;
    Instance instance = {.place = list.place_of(moved_by ? static_cast<const Node3D&>(*moved_by) : *this)};
    const auto& [_, centre, radius, scale] = around_in(list, moved_by, instance.place);
    if (!list.sees(centre, radius)) return;
    const float distance = glm::distance(list.sight.eye, centre) / quality.sight;
    // With keeps_shadow the shadow stays whole at a distance where the mesh itself fades.
    instance.color.a = list.sight.casting && keeps_shadow ? 1 : opacity_from(distance);
    if (instance.color.a <= 0) return;
    if (from_afar.mesh) {
        // First the one appears, and then the other goes: so nothing shines through both.
        const float end = from_afar.distance / list.sight.coarse, begin = end * (1 - PASSING);
        // With a distance of 100 and coarse at 1, passing runs from 80 to 100. At 85 the simple
        // mesh has half its opacity and the full one all of it; at 90 both are whole; at 95 the
        // full one is down to half.
        float passed = std::max(0.0f, (distance - begin) / (end - begin));
        // Shadows don't fade: they change over at once, halfway.
        if (list.sight.casting) passed = passed > 0.5f ? 1 : 0;
        if (passed > 0) add_from_afar(list, instance, std::min(1.0f, 2 * passed));
        if (passed >= 1) return;
        instance.color.a *= std::min(1.0f, 2 - 2 * passed);
    }

    // Only now, so that no bones are added for a mesh that is left out. The simple mesh above was
    // given the instance without them.
    if (moved_by) instance.first_bone = list.add_bones(*moved_by, skin);
    // Divided by the scale, the error allowed in the world becomes one in the mesh's own units.
    // The lower bound keeps a mesh shrunk to nothing from dividing by zero.
    const float error = list.sight.unseen_error(centre) / quality.sight / std::max(scale, 1e-6f);
    for (size_t surface = 0; surface < mesh->surfaces.size(); ++surface) {
        const std::shared_ptr<Material> active = active_material(static_cast<int>(surface));
        const int triangles = moved_by ? mesh->buffers(surface).list_within(error) : 0;
        list.add(*mesh, surface, active ? *active : plain_material(), instance, triangles);
        if (overlay) list.add(*mesh, surface, *overlay, instance, triangles);
    }
}

void MeshNode::add_from_afar(DrawList& list, Instance instance, float opacity) const {
    instance.color.a *= opacity;
    for (size_t surface = 0; surface < from_afar.mesh->surfaces.size(); ++surface)
        list.add(*from_afar.mesh, surface, look_of(*from_afar.mesh, surface), instance);
}

std::vector<MeshNode*> meshes_of(const Node& node) {
    std::vector<MeshNode*> meshes = node.descendants<MeshNode>();
    if (const auto* own = dynamic_cast<const MeshNode*>(&node)) meshes.push_back(const_cast<MeshNode*>(own));
    return meshes;
}

Box box_of_meshes(const Node3D& node) {
    Box box;
    const Mat4 to_node = glm::inverse(node.world_transform());
    for (const MeshNode* mesh : meshes_of(node)) {
        if (!mesh->mesh) continue;
        const Skeleton* moved_by = mesh->skin ? static_cast<Skeleton*>(mesh->skeleton) : nullptr;
        // Measured in the pose of rest; how a clip bends the mesh at the moment doesn't count.
        const Mat4 place = moved_by ? moved_by->world_transform() * moved_by->bound(mesh->skin).rest
                                    : mesh->world_transform();
        box.add(mesh->mesh->box.moved(to_node * place));
    }
    return box;
}
