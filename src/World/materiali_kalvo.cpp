/*
 * Changes shared materials in place, or makes shader materials from standard ones and hands the
 * same one to each caller that asks with the same source. Scenery materials enter a list of weak
 * pointers, and a new scenery colour is painted over those still in use. Made materials sit in
 * weak caches under the address of their source, which they keep alive themselves. Character
 * materials can then be split into a pair, one for sun and one for shadow, that find each other
 * through notes.
 */
#include "src/World/materiali_kalvo.h"

#include "engine/platform/platform.h"
#include "engine/render/light_amounts.h"
#include "engine/scene/mesh_node.h"

namespace {

// A material that was made from another keeps that one alive, so no other can take its place in the caches.
struct Source {
    std::shared_ptr<const Material> material;
};
// Noted on materials and on nodes alike. A material without the note gets 0 at the first question,
// so it counts as standing in the sun.
struct InShadow {
    float value = 0;
};
// Weak on both sides, since two materials that owned each other would never be freed.
struct Twin {
    std::weak_ptr<Material> material;
};

Vec3 light_of_scenery = Vec3(1);
// Weak, so following the colour keeps no material alive. Entries of dead materials stay until the
// next change of colour, or until a new material at the same address overwrites them.
std::unordered_map<const Material*, std::weak_ptr<Material>> scenery;

void paint(Material& material) {
    // Shaders get the light as it is, while a standard material gets it through seen_color, with
    // its own alpha kept.
    if (auto* own = dynamic_cast<ShaderMaterial*>(&material)) own->parameters["luce"] = light_of_scenery;
    if (auto* standard = dynamic_cast<StandardMaterial*>(&material))
        standard->color = seen_color(Vec4(light_of_scenery, standard->color.a));
}

void follow_scenery(const std::shared_ptr<Material>& material) {
    paint(*material);
    scenery[material.get()] = material;
}

std::shared_ptr<ShaderMaterial> made_from(const std::shared_ptr<StandardMaterial>& source, const std::string& shader) {
    auto made = make_material(shader_material{
        .alpha = source->alpha,
        .two_sided = source->two_sided,
        .reads_depth = source->reads_depth,
        .depth_first = source->depth_first,
        .priority = source->priority,
        .shader = shader,
        .throws_its_shape = true,
    });
    made->name = source->name;
    made->parameters["tex"] = source->texture;
    // A source that isn't cut out passes -1 as its threshold, below every possible alpha.
    made->parameters["ritaglio"] = source->alpha == Alpha::cut_out ? source->cut_at : -1.0f;
    // The caches know a source only by its address. Holding it here means that the address can't
    // pass to another material while the made one lives.
    made->notes.set(Source{source});
    return made;
}

}  // namespace

// ---- Changing a material ----

void AmbienteKalvo::materiale_kalvo(const std::shared_ptr<StandardMaterial>& material) {
    if (!material) return;
    material->lit = true;
    material->metallic = 0;
    material->roughness = 1;
}

void AmbienteKalvo::materiale_sfondo(const std::shared_ptr<StandardMaterial>& material) {
    if (!material) return;
    material->lit = false;
    follow_scenery(material);
}

void AmbienteKalvo::registra_luce_sfondo(const std::shared_ptr<ShaderMaterial>& material) {
    if (material) follow_scenery(material);
}

void AmbienteKalvo::imposta_colore_sfondo(Vec3 light) {
    light_of_scenery = light;
    std::erase_if(scenery, [](const auto& known) { return known.second.expired(); });
    for (const auto& [_, known] : scenery)
        if (const auto material = known.lock()) paint(*material);
}

Vec3 AmbienteKalvo::colore_sfondo() { return light_of_scenery; }

// ---- Making another one ----

std::shared_ptr<Material> AmbienteKalvo::shader_oggetto(const std::shared_ptr<Material>& material, bool two_sided) {
    const auto source = std::dynamic_pointer_cast<StandardMaterial>(material);
    // Relies on the order of Alpha: blended and whatever follows it are given back unchanged.
    if (!source || !source->texture || source->alpha >= Alpha::blended) return material;
    auto& known = object_materials[two_sided];
    if (const auto made = known.find(material.get())) return made;
    const bool flat = platform.mobile || platform.has_argument("--terreno-piatto");
    const auto made = made_from(source, flat ? "oggetto_kalvo" : "oggetto_kalvo_ombre");
    // Replaces what made_from took from the source, because the caller's wish decides and also
    // picks the cache.
    made->two_sided = two_sided;
    // The cache doesn't own it; once the last user lets go, the next call makes a new one.
    known.put(material.get(), made);
    return made;
}

std::shared_ptr<Material> AmbienteKalvo::shader_personaggio(const std::shared_ptr<Material>& material) {
    const auto source = std::dynamic_pointer_cast<StandardMaterial>(material);
    if (!source || !source->texture) return material;
    if (const auto made = character_materials.find(material.get())) return made;
    const auto made = made_from(source, SHADER_PERSONAGGIO);
    made->parameters["colore"] = Vec4(light_seen_as(source->color), source->color.a);
    // Unlike shader_oggetto, blended sources are accepted here and drawn with an extra switch.
    if (source->alpha >= Alpha::blended) made->switches.push_back("SEE_THROUGH");
    character_materials.put(material.get(), made);
    return made;
}

std::shared_ptr<Material> AmbienteKalvo::variante_ombra(const std::shared_ptr<Material>& material, float in_shadow) {
    const auto own = std::dynamic_pointer_cast<ShaderMaterial>(material);
    if (!own || own->shader != SHADER_PERSONAGGIO) return material;
    // Asking for 0 on a fresh character material ends here and copies nothing.
    if (own->notes.get_or_add<InShadow>().value == in_shadow) return material;
    if (const auto twin = own->notes.get_or_add<Twin>().material.lock()) return twin;
    const auto twin = std::dynamic_pointer_cast<ShaderMaterial>(own->copy());
    twin->parameters["in_ombra"] = in_shadow;
    twin->notes.set(InShadow{in_shadow});
    twin->notes.set(Twin{own});
    // The pair always holds opposite values: asked for 1, the twin notes 1 and this one 0. That
    // works only while in_shadow is 0 or 1.
    own->notes.set(InShadow{1 - in_shadow});
    own->notes.set(Twin{twin});
    return twin;
}

// Nobody stands in a shadow as a whole: the shader finds the sun's shadows point by point.
void AmbienteKalvo::aggiorna_ombra_sole(Node3D* actor, Node3D* model) {
    if (!actor || !model || !actor->in_tree()) return;
    const auto known = [](Node3D* node) {
        return node->notes.get<InShadow>() && node->notes.get<InShadow>()->value == 0;
    };
    // Both must be marked, because an actor that is given a new model still has its own mark while
    // the new model has none.
    if (known(actor) && known(model)) return;
    actor->notes.set(InShadow{0});
    model->notes.set(InShadow{0});
    for (MeshNode* mesh : model->descendants<MeshNode>())
        for (std::shared_ptr<Material>& material : mesh->surface_materials)
            if (material) material = variante_ombra(material, 0);
}
