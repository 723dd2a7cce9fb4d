/*
 * Gives out material copies and textures that are shared for as long as somebody uses them. The
 * tables hang as notes on the root of the tree and hold weak pointers, so the users are the owners
 * and an unused entry merely expires. A material counts as shared when it has a path and lacks the
 * MaterialeProprio note; that test decides whether it is copied or changed in place.
 */
#include "src/Services/asset_materials.h"

#include <map>

#include "engine/core/tree.h"
#include "src/Services/asset_io.h"

namespace {

struct MaterialeProprio {};  // the note of one that belongs to a single mesh

using ConfiguredCopies = std::map<std::pair<std::string, std::string>, std::weak_ptr<Material>>;
using Textures = std::map<std::pair<std::string, bool>, std::weak_ptr<MaterialTexture>>;

}  // namespace

bool AssetIO::materiale_condiviso(const Material* material) {
    return material && !material->path.empty() && !material->notes.get<MaterialeProprio>();
}

std::shared_ptr<Material> AssetIO::materiale_configurato(
    const std::shared_ptr<Material>& material, const std::string& variant, const Configure& configure
) {
    if (!material) return nullptr;
    if (!materiale_condiviso(material.get())) {
        configure(*material);
        return material;
    }
    auto& copies = tree().root().notes.get_or_add<ConfiguredCopies>();
    // A new entry and an expired one look alike here: neither can be locked, so both lead to a
    // fresh copy.
    std::weak_ptr<Material>& known = copies[{material->path, variant}];
    if (auto copy = known.lock()) return copy;
    const auto copy = material->copy();
    configure(*copy);
    known = copy;
    return copy;
}

void AssetIO::configura_materiali(Node& node, const std::string& variant, const Configure& configure) {
    for (MeshNode* mesh : meshes_of(node)) {
        const int surfaces = mesh->mesh ? int(mesh->mesh->surfaces.size()) : 0;
        for (int surface = 0; surface < surfaces; ++surface) {
            const auto material = mesh->active_material(surface);
            const auto configured = materiale_configurato(material, variant, configure);
            // An unshared material was changed in place and comes back as the same pointer, so the
            // surface needs no new one.
            if (configured != material) mesh->set_surface_material(surface, configured);
        }
    }
}

std::shared_ptr<Material> AssetIO::materiale_proprio(MeshNode& mesh, int surface) {
    const auto material = mesh.active_material(surface);
    if (!material || material->notes.get<MaterialeProprio>()) return material;
    const auto own = material->copy();
    // With this note materiale_condiviso says no whatever the path, and a second call returns this
    // copy with its changes.
    own->notes.set(MaterialeProprio{});
    mesh.set_surface_material(surface, own);
    return own;
}

std::shared_ptr<MaterialTexture> AssetIO::load_texture(const std::string& path, bool repeats) {
    std::weak_ptr<MaterialTexture>& known = tree().root().notes.get_or_add<Textures>()[{path, repeats}];
    if (auto texture = known.lock()) return texture;
    Image image = load_image(path);
    // A failure isn't remembered: the entry stays empty and the next call tries to load again.
    if (image.empty()) return nullptr;
    const TextureLook look = {.srgb = true, .mipmaps = true, .repeats = repeats};
    const auto texture = std::make_shared<MaterialTexture>(std::move(image), look);
    texture->path = path;
    known = texture;
    return texture;
}
