// What players' characters carry and ride.
#include <algorithm>

#include "src/Services/asset_io.h"
#include "src/Services/asset_registry.h"
#include "src/Services/metre.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/pc_tables.h"
#include "src/World/Actors/sella_pc.h"
#include "src/World/Actors/stola_pc.h"

namespace PCModels {

// ---- Weapons ----

std::string arma_da_vnum(int vnum) { return tables().weapons.get(std::to_string(vnum), ""); }

namespace {

// The position is the weapon's type: tipo_arma returns it, and WEAPON_MODES in
// motion_constants.cpp is indexed by it. New subtypes belong at the end, since one put in between
// would shift all that follow.
constexpr std::string_view SUBTYPES[] = {
    "WEAPON_SWORD",
    "WEAPON_DAGGER",
    "WEAPON_BOW",
    "WEAPON_TWO_HANDED",
    "WEAPON_BELL",
    "WEAPON_FAN",
    "WEAPON_ARROW",
    "WEAPON_MOUNT_SPEAR",
    "WEAPON_CLAW",
    "WEAPON_QUIVER",
};

}  // namespace

// Expects an index into SUBTYPES, 0 to 9; it isn't checked here.
std::string_view sottotipo_arma(int tipo) { return SUBTYPES[tipo]; }

int tipo_arma(int vnum) {
    const auto* registry = service<AssetRegistry>();
    if (!registry) return SPADA;
    const ItemProtoEntry item = registry->get_item_info(vnum);
    // A costume has no stance of its own, so its fourth value says which type it counts as.
    if (item.subtype == "COSTUME_WEAPON") return item.values[3];
    const auto* found = std::ranges::find(SUBTYPES, item.subtype);
    // Whatever isn't listed counts as a sword, as it does when there is no registry.
    return found == std::end(SUBTYPES) ? SPADA : int(found - SUBTYPES);
}

std::vector<std::string> ossa_arma(int razza, int tipo, bool a_cavallo) {
    const Json bones = tables().race(razza)["armi"];
    const std::string right = bones[size_t(0)].as("equip_right_hand"), left = bones[size_t(1)].as("");
    // A bow is held in the left hand alone, daggers in both, and a fan in both only on a mount.
    // The right bone comes first in the result, and aggiungi_arma names the attachments by that
    // order.
    const bool in_left = tipo == PUGNALE || tipo == ARCO || (tipo == VENTAGLIO && a_cavallo);
    std::vector<std::string> found;
    if (tipo != ARCO) found.push_back(right);
    if (in_left && !left.empty()) found.push_back(left);
    return found;
}

std::vector<Node3D*> aggiungi_arma(Node3D& corpo, const std::string& glb, const std::vector<std::string>& ossa) {
    std::vector<Node3D*> weapons;
    Skeleton* skeleton = skeleton_of(corpo);
    for (const std::string& bone : ossa) {
        if (!skeleton || skeleton->bone(bone) < 0) {
            log_warning("[Player] osso di aggancio '%s' assente nello scheletro", bone);
            // One missing bone doesn't stop the other hand from getting its weapon.
            continue;
        }
        auto model = AssetIO::load_scene(glb);
        // The next bone would need the same file, so there is no point in trying again.
        if (!model) break;
        // Named by order, not by hand: a bow, which hangs on the left bone alone, is still
        // "AgganciArma".
        const char* name = weapons.empty() ? "AgganciArma" : "AgganciArmaSx";
        Node3D& hold = skeleton->add(bone_attachment{.name = name, .bone = bone});
        // The caller gets this node between bone and model, which holds the weapon's turn; the
        // model keeps its own transform below it.
        weapons.push_back(&hold.add(node3d{.name = "Arma", .rotation = turn_x(ROTAZIONE_ARMA_X)}));
        weapons.back()->add(std::move(model));
    }
    return weapons;
}

// ---- Mounts ----

std::string modello_cavalcatura(int vnum) {
    const auto* registry = service<AssetRegistry>();
    const std::string path = registry ? registry->get_modello_mob(vnum) : "";
    // Falls back to the pony when there is no registry or the file it names doesn't exist.
    return AssetIO::exists(path) ? path : "Assets/Models/Monsters/pony.glb";
}

float altezza_sella(const Node3D& cavalcatura) {
    constexpr float WITHOUT_BONES = 0.51f, RIDER_ABOVE = 0.99f;
    const Skeleton* skeleton = skeleton_of(cavalcatura);
    if (!skeleton) return WITHOUT_BONES;
    const Bones& bones = *skeleton->bones;
    const int saddle = bones.find_if(is_saddle);
    // A saddle bone that rests at 150 centimetres gives 1.5 - 0.99 = 0.51. A skeleton without a
    // saddle gives 0, while a model without any skeleton gets the fixed height.
    return saddle < 0 ? 0 : bones.rests[size_t(saddle)][3].y * CENTIMETRE - RIDER_ABOVE;
}

// ---- Sashes ----

namespace {

u32 model_of_sash(u32 parte) {
    const u32 number = parte + 85000;
    // These two ranges borrow the model 500 below: part 600 becomes 85600 and then 85100, part
    // 1600 becomes 86600 and then 86100.
    const bool second_look = (number >= 85500 && number <= 85999) || (number >= 86500 && number <= 86999);
    return second_look ? number - 500 : number;
}

int scale_of_race(int race) {
    const bool female = race == 1 || race == 3 || race == 4 || race == 6;
    // Races 0 to 7 give 1 to 4 for men and 6 to 9 for women: race 0 gives 1, race 5 gives 2, race
    // 4 gives 6 and race 3 gives 9. Nothing gives 5.
    return race % 4 + 1 + (female ? 5 : 0);
}

// How the sash's own model lies in its space: the columns of a turn, then a place.
Mat4 own_transform(const Json& model) {
    std::vector<float> r = model["radice"].as(std::vector<float>());
    // Without exactly twelve numbers the model gets a quarter turn around x, which takes its y to
    // z, and stays at the origin.
    if (r.size() != 12) r = {1, 0, 0, 0, 0, 1, 0, -1, 0, 0, 0, 0};
    return {{r[0], r[1], r[2], 0}, {r[3], r[4], r[5], 0}, {r[6], r[7], r[8], 0}, {r[9], r[10], r[11], 1}};
}

}  // namespace

bool stola_permessa(int forma) { return !((forma >= 100 && forma <= 103) || forma == 201); }

void togli_stola(Node3D& corpo) {
    for (StolaPC* sash : corpo.descendants<StolaPC>()) sash->free();
}

Node3D* aggiungi_stola(Node3D& corpo, int razza, u32 parte, bool a_cavallo) {
    constexpr float HIGHER_ON_A_MOUNT = 10;
    // The old sash goes first, so each return of null below leaves the body without one.
    togli_stola(corpo);
    if (parte == 0) return nullptr;
    const std::string number = std::to_string(model_of_sash(parte));
    const Json model = tables().sashes["modelli"][number];
    const auto s = tables().sashes["scale"][number][std::to_string(scale_of_race(razza))].as(std::vector<float>());
    // The table needs six numbers, three for the size and three for the place. A size of 0 in any
    // direction means that this race has no such sash.
    if (model.is_null() || s.size() < 6 || s[0] == 0 || s[1] == 0 || s[2] == 0) return nullptr;

    Skeleton* skeleton = skeleton_of(corpo);
    if (!skeleton) return nullptr;
    const std::string bone_name = tables().sashes.get("osso", "Bip01 Spine2");
    const int bone = skeleton->bone(bone_name);
    if (bone < 0) return report("razza %d stola %s: osso %s assente", razza, number, bone_name), nullptr;

    const std::string path = model.get("glb", "");
    if (!AssetIO::exists(path)) return nullptr;
    // Loaded before the node is added to the skeleton, so that a failure leaves no empty sash
    // behind.
    auto scene = AssetIO::load_scene(path);
    if (!scene) return report("stola %s: GLB non caricato (%s)", number, path), nullptr;

    // The table's z points upwards.
    const Vec3 offset = {s[3], s[5] + (a_cavallo ? HIGHER_ON_A_MOUNT : 0), -s[4]};
    // Size and place both change from z upwards to y upwards: the second and third sizes swap, the
    // table's height s[5] becomes y, and s[4] becomes -z. On a mount the sash sits 10 of the
    // table's units higher.
    auto& sash = skeleton->add<StolaPC>(*skeleton, bone, placement(offset, Quat(), {s[0], s[2], s[1]}));
    sash.notes.set(Stola{.vnum = number, .glb = path, .scala = s});
    scene->set_transform(own_transform(model));
    Node3D& shown = sash.add(std::move(scene));
    if (auto* player = shown.descendant<AnimationPlayer>()) {
        const auto& clips = player->clips->entries;
        // The first clip that isn't "RESET" is taken and looped; a model that has only that one
        // stays still.
        const auto moving = std::ranges::find_if(clips, [](const auto& entry) { return entry.name != "RESET"; });
        if (moving != clips.end()) {
            moving->clip->loops = true;
            player->play(moving->name);
        }
    }
    return &sash;
}

}  // namespace PCModels
