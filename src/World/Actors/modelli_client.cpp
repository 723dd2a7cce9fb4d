/*
 * Answers by vnum what the content tables say of a model: its file, the pictures on its meshes,
 * further names for its clips, and its scale. percorso() gives the path; applica_texture() and
 * applica_motion() then change a scene that was loaded from it, while scala() only returns a
 * value. Repainted materials are shared through a cache in the root's notes, which
 * forget_materials() empties.
 */
#include "src/World/Actors/modelli_client.h"

#include <map>
#include <set>

#include "engine/scene/animation.h"
#include "engine/scene/mesh_node.h"
#include "engine/text/numbers.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/Services/content_table.h"
#include "src/Services/locale.h"
#include "src/World/materiali_kalvo.h"

namespace {

struct ModelTable {
    Json by_vnum;
    std::set<std::string> managed = {};
};
const ModelTable& models() {
    return content_table<ModelTable>([] {
        ModelTable table = {AssetIO::read_json("Assets/Models/modelli_client.json")};
        // The table is ordered by vnum, so the paths are gathered once for gestito(), which asks
        // by path.
        for (const auto& [vnum, entry] : table.by_vnum.entries()) table.managed.insert(entry.get("glb", ""));
        return table;
    });
}

struct ScaleTable {
    Json by_language;
};
const Json& scales() {
    const char* path = "Assets/Data/mob_scale.json";
    const auto read = [=] { return ScaleTable{AssetIO::exists(path) ? AssetIO::read_json(path) : Json()}; };
    return content_table<ScaleTable>(read).by_language;
}

// Pets that grow with their level.
const std::set<int> NUOVI_PET = {
    34036, 34037, 34041, 34042, 34045, 34046, 34047, 34048, 34049, 34050, 34053, 34054,
    34064, 34065, 34073, 34074, 34075, 34076, 34077, 34078, 34080, 34081, 34082, 34083,
};

// All actors of a model share its materials, so one copy for each picture serves them all.
struct Repainted {
    std::map<std::string, WeakCache<const Material*, Material>> by_picture;
};
struct PaintedOver {  // keeps the first one alive, so that no other can take its place in the cache
    std::shared_ptr<const Material> source;
};

// The same source and picture give the same copy while the cache knows it. A missing picture gives
// null and isn't remembered, so the next call tries again. The material must be a
// StandardMaterial, which applica_texture() checks beforehand, as the result of the cast is used
// untested.
std::shared_ptr<Material> repainted(const std::shared_ptr<Material>& material, const std::string& picture) {
    auto& copies = tree().root().notes.get_or_add<Repainted>().by_picture[picture];
    if (const auto known = copies.find(material.get())) return known;
    const auto texture = AssetIO::load_texture(picture);
    if (!texture) return log_warning("[ModelliClient] texture mancante: %s", picture), nullptr;
    const auto copy = std::dynamic_pointer_cast<StandardMaterial>(material->copy());
    copy->texture = texture;
    copy->path = material->path + "|" + picture;  // it is shared as well
    copy->notes.set(PaintedOver{material});
    copies.put(material.get(), copy);
    return copy;
}

// The number in "m12_body" says which of the listed pictures the mesh wears.
std::optional<size_t> picture_number(std::string_view mesh) {
    const size_t end = mesh.find('_');
    // At least one character must stand between "m" and "_": "m12_body" gives 12, "m_body"
    // nothing.
    if (!mesh.starts_with('m') || end == mesh.npos || end < 2) return {};
    return read_number<size_t>(mesh.substr(1, end - 1));
}

}  // namespace

size_t ModelliClient::known_materials() {
    size_t all = 0;
    for (const auto& [picture, copies] : tree().root().notes.get_or_add<Repainted>().by_picture) all += copies.in_use();
    return all;
}
void ModelliClient::forget_materials() { tree().root().notes.get_or_add<Repainted>().by_picture.clear(); }

std::string ModelliClient::percorso(int vnum) { return models().by_vnum[std::to_string(vnum)].get("glb", ""); }

bool ModelliClient::gestito(const std::string& model) { return models().managed.contains(model); }

void ModelliClient::applica_texture(Node3D& scena, int vnum) {
    const Json pictures = models().by_vnum[std::to_string(vnum)]["tex"];
    if (!pictures.is_list()) return;
    for (MeshNode* mesh : scena.descendants<MeshNode>()) {
        const auto number = picture_number(mesh->name);
        const std::string picture = number ? pictures[*number].as("") : "";
        if (picture.empty() || !mesh->mesh) continue;
        for (int surface = 0; surface < int(mesh->mesh->surfaces.size()); ++surface) {
            const auto material = mesh->active_material(surface);
            if (!std::dynamic_pointer_cast<StandardMaterial>(material)) continue;
            // Without a copy the mesh keeps the material it had.
            if (const auto copy = repainted(material, picture)) mesh->set_surface_material(surface, copy);
        }
    }
}

void ModelliClient::applica_motion(Node3D& scena, int vnum) {
    const AnimationPlayer* player = scena.descendant<AnimationPlayer>();
    if (!player) return;
    ClipLibrary& clips = *player->clips;
    for (const auto& [alias, source] : models().by_vnum[std::to_string(vnum)]["mot"].entries()) {
        const AnimationClip* clip = clips.find(source.as(""));
        // A name that the model already has is left alone. The alias gets a clip of its own, so
        // that when play_death() stops one from looping, the other still does.
        if (clip && !clips.find(alias)) clips.add(alias, std::make_shared<AnimationClip>(*clip));
    }
}

Vec3 ModelliClient::scala(int vnum, int char_type, int livello) {
    enum { PLAYER = 6, PLAYER_TOO = 7, PET = 10 };
    if (char_type == PLAYER || char_type == PLAYER_TOO) return Vec3(1);
    // Level 30 gives 0.8 and level 55 gives 1.
    if (char_type == PET && NUOVI_PET.contains(vnum)) return Vec3(float(livello + 70) * 0.8f / 100);
    const auto* locale = service<Locale>();
    Json table = scales()[locale ? locale->get_locale() : "it"];
    // Only a language missing as a whole falls back to "it"; a vnum missing from its language's
    // table gets the scale 1.
    if (table.is_null()) table = scales()["it"];
    const Json entry = table[std::to_string(vnum)];
    if (entry.size() < 3) return Vec3(1);
    // An entry of 1, 2, 3 becomes x 1, y 3, z 2.
    return {entry[size_t(0)].as(1.0f), entry[size_t(2)].as(1.0f), entry[size_t(1)].as(1.0f)};  // its z points upwards
}
