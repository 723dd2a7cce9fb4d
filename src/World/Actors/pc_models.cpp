/*
 * Builds a player's character from JSON tables and model files. A body is loaded for a race and
 * shape, takes over its race's clips and has pictures put on its meshes. Hair is added afterwards:
 * its meshes are bound anew to the body's bones and moved under the body's skeleton, so the body's
 * clips move them too. The tables, the clips found so far and the reported errors are shared
 * through a note on the tree's root.
 */
#include "src/World/Actors/pc_models.h"

#include <algorithm>

#include "engine/scene/mesh_node.h"
#include "engine/text/numbers.h"
#include "src/Services/asset_io.h"
#include "src/Services/asset_materials.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/pc_tables.h"
#include "src/World/Actors/stola_pc.h"

namespace PCModels {

namespace {

constexpr const char* HEAD = "Bip01 Head";

// The number in "m12_body" says which of the listed pictures a mesh wears; -1: none.
int picture_number(std::string_view mesh_name) {
    // In "m12_body" the underscore is at 3, so the two characters from 1 on are read and give 12.
    // A name without the 'm', the underscore or a number between them gives -1, and its mesh keeps
    // the materials it came with.
    if (!mesh_name.starts_with('m')) return -1;
    const size_t end = mesh_name.find('_');
    return end == mesh_name.npos ? -1 : read_number<int>(mesh_name.substr(1, end - 1)).value_or(-1);
}

void apply_pictures(const Node3D& model, const Json& pictures) {
    for (MeshNode* mesh : meshes_of(model)) {
        const int number = picture_number(mesh->name);
        const std::string path = number < 0 ? "" : pictures[size_t(number)].as("");
        if (path.empty() || !mesh->mesh) continue;
        const auto picture = AssetIO::load_texture(path);
        if (!picture) {
            report("texture non caricata: %s", path);
            continue;
        }
        for (int surface = 0; surface < int(mesh->mesh->surfaces.size()); ++surface) {
            // The picture goes on a copy set for this mesh alone, so that nothing else using the
            // same material object changes its look.
            const auto own = std::dynamic_pointer_cast<StandardMaterial>(
                mesh->active_material(surface) ? mesh->active_material(surface)->copy() : nullptr
            );
            if (!own) continue;
            own->texture = picture;
            mesh->set_surface_material(surface, own);
        }
    }
}

// All bodies of a race move by the same clips: those of its reference model.
std::shared_ptr<ClipLibrary> clips_of_race(int race) {
    // The entry is made before the model is read. A race whose reference model is missing or has
    // no player therefore stays listed with null, and isn't loaded again for each new character.
    const auto [known, is_new] = tables().clips.try_emplace(race);
    if (is_new) {
        const auto reference = AssetIO::load_scene(tables().race(race).get("body", ""));
        const AnimationPlayer* player = reference ? player_of(*reference) : nullptr;
        if (player) known->second = player->clips;
    }
    return known->second;
}

}  // namespace

Tables::Tables() {
    // A file that is missing, or holds something other than an object, becomes an empty object, so
    // lookups find nothing and fall back to their defaults.
    const auto read = [](const char* path) {
        const Json table = AssetIO::exists(path) ? AssetIO::read_json(path) : Json();
        return table.is_object() ? table : Json::object();
    };
    races = read("Assets/Models/PC/pc_models.json");
    armour = read("Assets/Data/armor_vnum_to_shape.json");
    weapons = read("Assets/Models/PCWeapons/weapon_models.json");
    loose_hair = read("Assets/Data/capelli_rigidi.json");
    sashes = read("Assets/Data/stole_client.json");
}

std::vector<std::string>& ultimi_errori() { return tables().errors; }

// ---- Body ----

bool disponibile(int razza) { return !tables().race(razza).get("body", "").empty(); }

// Negative numbers become shape 0. From 2 on the table decides, and an armour it doesn't list is
// taken as a shape with the same number.
int forma_da_vnum(int vnum) { return vnum <= 1 ? std::max(vnum, 0) : tables().armour.get(std::to_string(vnum), vnum); }

std::unique_ptr<Node3D> crea(int razza, int forma) {
    const Json race = tables().race(razza);
    if (!race.is_object()) return nullptr;
    forma = std::max(forma, 0);
    std::string path = race.get("base", "");
    Json pictures;
    bool visible = true;
    // Three cases: a shape that isn't listed shows the base model; a listed one whose file exists
    // brings its own path and pictures; a listed one whose file is absent loads the base model but
    // hides its meshes, which still leaves a skeleton and a player to work with.
    if (const Json shape = race["forme"][std::to_string(forma)]; !shape.is_null()) {
        visible = AssetIO::exists(shape.get("glb", ""));
        if (visible) path = shape.get("glb", ""), pictures = shape["tex"];
    }
    auto body = AssetIO::load_scene(path);
    if (!body) {
        report("razza %d forma %d: GLB non caricato (%s)", razza, forma, path);
        return nullptr;
    }
    body->notes.set(Corpo{.glb = path, .forma = forma});
    // The race's clips replace those of the loaded model; a model without a player gets one. If
    // the race has none, the model keeps what it came with.
    if (const auto clips = clips_of_race(razza)) {
        AnimationPlayer* player = player_of(*body);
        if (player) player->clips = clips;
        else body->add<AnimationPlayer>(clips);
    }
    apply_pictures(*body, pictures);
    if (!visible)
        for (MeshNode* mesh : meshes_of(*body)) mesh->visible = false;
    return body;
}

Skeleton* skeleton_of(const Node3D& modello) {
    if (const auto* itself = dynamic_cast<const Skeleton*>(&modello)) return const_cast<Skeleton*>(itself);
    return modello.descendant<Skeleton>();
}

AnimationPlayer* player_of(const Node3D& modello) {
    // A sash hangs beneath the body and may have a player too, so players below a StolaPC are
    // passed over.
    for (AnimationPlayer* player : modello.descendants<AnimationPlayer>())
        if (!player->ancestor<StolaPC>()) return player;
    return nullptr;
}

// ---- Hair ----

namespace {

struct Hair {
    const Skeleton* own;  // null: it has none
    const Skeleton& body;
    std::string path;
    std::string who;  // for reports
};

// Each of the hair's bones hands its part over to the nearest one above it that the body has too. The hair keeps its
// place at rest.
std::shared_ptr<const Skin> skin_on_body(const Skin& skin, const Hair& hair) {
    // Gives one bind for each old one, in the same order, because the vertices refer to binds by
    // their position in this list.
    const Bones& body = *hair.body.bones;
    auto made = std::make_shared<Skin>();
    for (const Skin::Bind& bind : skin.binds) {
        const int own = hair.own ? hair.own->bone(bind.bone) : -1;
        int target = -1;
        // Climbs from the bind's bone through its parents until the body knows a name. If it knows
        // none of them, its first bone serves.
        for (int bone = own; bone >= 0 && target < 0; bone = hair.own->bones->list[size_t(bone)].parent)
            target = body.find(hair.own->bones->list[size_t(bone)].name);
        if (target < 0 && !body.list.empty()) target = 0;
        if (target < 0) {
            report("%s: osso '%s' senza corrispondenza nel corpo", hair.who, bind.bone);
            made->binds.push_back(bind);
            continue;
        }
        // At rest the body's bone cancels the inverse in front, which leaves the hair bone's rest
        // times the old bind pose: the place the hair had in its own model. The rest is that of
        // the bind's own bone even if an ancestor was matched, or the offset between the two would
        // be lost.
        const Mat4 moved = own < 0 ? Mat4(1)
                                   : glm::inverse(body.rests[size_t(target)]) * hair.own->bones->rests[size_t(own)];
        made->binds.push_back({body.list[size_t(target)].name, moved * bind.pose});
    }
    return made;
}

// Where hair without bones is fastened: as the table says, or to what it hangs from in its own model.
int bone_for_loose_hair(const MeshNode& mesh, const Node3D& model, const Hair& hair) {
    // Needs a body with at least one bone, which the caller checks, since the last resort is bone
    // 0. A table entry wins over the head; only a substitute for the wanted bone is reported.
    const Bones& body = *hair.body.bones;
    const std::string wanted = tables().loose_hair[hair.path].get(mesh.name, HEAD);
    int bone = body.find(wanted);
    if (bone >= 0) return bone;
    for (const Node* node = model.descendant(wanted); node && node != &model && bone < 0; node = node->parent())
        bone = body.find(node->name);
    if (bone < 0) bone = std::max(0, body.find(HEAD));
    report("%s: osso '%s' assente nel corpo, uso '%s'", hair.who, wanted, body.list[size_t(bone)].name);
    return bone;
}

std::shared_ptr<const Skin> rigid_skin(const Mesh& mesh, const Bones& body, int bone) {
    // Every joint number in the mesh must find a bind. If the highest is 3, four equal binds are
    // made, so whichever joints a vertex names, it follows the one bone.
    int most = 0;
    for (const Surface& surface : mesh.surfaces)
        for (const u16 joint : surface.bones) most = std::max<int>(most, joint);
    const Skin::Bind bind = {body.list[size_t(bone)].name, glm::inverse(body.rests[size_t(bone)])};
    return std::make_shared<Skin>(Skin{.binds = std::vector(size_t(most) + 1, bind)});
}

bool has_joints(const MeshNode& mesh) {
    return mesh.mesh && std::ranges::any_of(mesh.mesh->surfaces, [](const Surface& s) { return !s.bones.empty(); });
}

}  // namespace

void aggiungi_capelli(Node3D& corpo, int razza, int indice) {
    const Json entry = tables().race(razza)["capelli"][std::to_string(indice)];
    const std::string path = entry.get("glb", "");
    // No entry, or one without a path, means there is nothing to add and isn't an error. A path
    // that can't be loaded is reported.
    if (path.empty()) return;
    const std::string who = fill_text("razza %d capelli %d", razza, indice);
    Skeleton* skeleton = skeleton_of(corpo);
    const auto model = AssetIO::load_scene(path);
    if (!skeleton || !model) return report("%s: GLB non caricato", who);
    // Must come before the meshes are renamed below: picture numbers are read from names that
    // begin with 'm'.
    apply_pictures(*model, entry["tex"]);

    const Hair hair = {skeleton_of(*model), *skeleton, path, who};
    for (MeshNode* mesh : meshes_of(*model)) {
        // Meshes with a skin are rebound bone by bone. Those with joints but no skin get a rigid
        // one, looked up by the mesh's name, so this too has to precede the renaming.
        if (mesh->skin) mesh->skin = skin_on_body(*mesh->skin, hair);
        else if (has_joints(*mesh) && !skeleton->bones->list.empty())
            mesh->skin = rigid_skin(*mesh->mesh, *skeleton->bones, bone_for_loose_hair(*mesh, *model, hair));
        mesh->skeleton = skeleton;
        mesh->name = "Capelli_" + mesh->name;
        // The mesh leaves the hair's model for the body's skeleton, and so outlives that model,
        // which is dropped when the function ends.
        mesh->move_to(*skeleton);
    }
    if (Corpo* note = corpo.notes.get<Corpo>()) note->capelli = indice;
}

}  // namespace PCModels
