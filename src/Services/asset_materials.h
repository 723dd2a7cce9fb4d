// How a model gets other looks than its file gives it. All instances of a model share its materials, so these are
// never changed in place:
//
//     mesh.set_surface_material(0, AssetIO::materiale_configurato(mesh.active_material(0), "player", make_shiny));
//     AssetIO::configura_materiali(*house, "building", make_two_sided);      // all of them
//     AssetIO::materiale_proprio(mesh, 0)->priority = 1;                     // of this one mesh alone
//
// For the main thread only.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/mesh_node.h"

namespace AssetIO {

using Configure = std::function<void(Material& material)>;

// A copy that all share who ask for the same material and variant; so the variant must name everything that
// `configure` depends on. A material that was made by code, or belongs to one mesh, is changed itself.
std::shared_ptr<Material> materiale_configurato(
    const std::shared_ptr<Material>& material, const std::string& variant, const Configure& configure
);
void configura_materiali(Node& node, const std::string& variant, const Configure& configure);  // of all meshes below

// A picture for a material; everybody who asks while it is in use gets the same. Null: there is none. Pictures of the
// interface are named by their path, see engine/ui/picture.h. One that doesn't repeat ends at its edges: from afar the
// feet of plants would shine over their tips.
std::shared_ptr<MaterialTexture> load_texture(const std::string& path, bool repeats = true);

std::shared_ptr<Material> materiale_proprio(MeshNode& mesh, int surface);  // null: it has none there
bool materiale_condiviso(const Material* material);

}  // namespace AssetIO
