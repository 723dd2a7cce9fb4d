// How somebody is dressed, armed and mounted. What has no model is left out.
#include <algorithm>
#include <glm/trigonometric.hpp>
#include <utility>

#include "src/Services/asset_io.h"
#include "src/Services/asset_registry.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/actor.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/sella_pc.h"

void Actor::wear(const EquipmentParts& now) {
    // Body and hair are stored before load_model(), since assembled_body() reads them from worn.
    // Of an armour only its shape counts: two with the same one keep the model.
    const int shape = PCModels::forma_da_vnum(std::exchange(worn.body, now.body));
    const bool other_hair = std::exchange(worn.hair, now.hair) != now.hair;
    const bool other_body = other_hair || PCModels::forma_da_vnum(now.body) != shape;
    if (has_body() && other_body && is_assembled()) load_model();
    else if (other_hair) hang_hair();
    // These three compare with worn themselves, so nothing may store the new numbers there before
    // they run.
    equip_weapon(now.weapon);
    equip_sash(now.sash);
    equip_mount(now.mount);
}

void Actor::put_on() {
    if (worn.weapon > 0) hang_weapon();
    // An assembled body has got its hair in assembled_body().
    if (worn.hair > 0 && !is_assembled()) hang_hair();
    if (worn.sash > 0) hang_sash();
}

// ---- Body and hair ----

bool Actor::is_assembled() const { return is_player() && PCModels::disponibile(std::max(race(), 0)); }

std::unique_ptr<Node3D> Actor::assembled_body() const {
    // A race not known yet, -1, is built as race 0.
    const int its_race = std::max(race(), 0);
    auto body = is_assembled() ? PCModels::crea(its_race, PCModels::forma_da_vnum(worn.body)) : nullptr;
    if (body) PCModels::aggiungi_capelli(*body, its_race, worn.hair);
    return body;
}

// Onto a body that isn't put together from parts.
void Actor::hang_hair() {
    if (!modello_3d) return;
    // The name is how the next call finds this hair again. The earlier one goes first, so without
    // a model for the new number none hangs there.
    if (auto* earlier = modello_3d->child<Node3D>("Capelli")) earlier->free();
    const auto* registry = service<AssetRegistry>();
    const std::string path = worn.hair > 0 && registry ? registry->get_modello_capelli(worn.hair) : "";
    auto hair = AssetIO::exists(path) ? AssetIO::load_scene(path) : nullptr;
    if (!hair) return;
    hair->name = "Capelli";
    dress(modello_3d->add(std::move(hair)));
}

// ---- Its weapon ----

void Actor::equip_weapon(int vnum, int subtype) {
    if (vnum == worn.weapon) return;
    worn.weapon = vnum;
    // No weapon gives -1, a subtype from 0 up is taken as it is, and otherwise the item's number
    // tells. hang_weapon() picks the bones by it, so it must be set before.
    _weapon_subtype = vnum <= 0 ? -1 : subtype >= 0 ? subtype : PCModels::tipo_arma(vnum);
    choose_motion_mode();
    hang_weapon();
}

void Actor::hang_weapon() {
    if (!modello_3d) return;
    // A part may have gone together with one above it that was freed earlier in this loop, and the
    // list still holds it.
    for (Node3D* part : modello_3d->descendants<Node3D>())
        if (!part->freed() && (part->name == "Arma" || part->name.starts_with("AgganciArma"))) part->free();
    const bool has_bones = PCModels::skeleton_of(*modello_3d);
    if (worn.weapon <= 0 || (has_bones && !is_player())) return;
    std::string path = PCModels::arma_da_vnum(worn.weapon);
    if (const auto* registry = service<AssetRegistry>(); path.empty() && registry)
        path = registry->get_modello_arma(worn.weapon);
    if (path.empty()) return log_line("[%s] Nessun modello GLB per arma VNUM %d", name, worn.weapon);
    if (has_bones) {
        const auto bones = PCModels::ossa_arma(std::max(race(), 0), _weapon_subtype, worn.mount > 0);
        for (Node3D* weapon : PCModels::aggiungi_arma(*modello_3d, path, bones)) dress(*weapon);
    } else if (auto model = AssetIO::load_scene(path)) {
        // These are the model's centimetres, which its holder scales: 30 to the side and 80 up
        // come out as 0.3 and 0.8 metres.
        const node3d beside = {.name = "Arma", .position = {30, 80, -10}, .rotation = turn_z(glm::radians(-15.0f))};
        Node3D& weapon = modello_3d->add(beside);
        weapon.add(std::move(model));
        dress(weapon);
    }
}

// ---- Its sash ----

void Actor::equip_sash(int vnum) {
    if (std::exchange(worn.sash, vnum) != vnum) hang_sash();
}

void Actor::hang_sash() {
    if (!modello_3d) return;
    const bool fits = is_player() && worn.sash > 0 && PCModels::stola_permessa(PCModels::forma_da_vnum(worn.body));
    const u32 part = fits ? u32(worn.sash) : 0;
    if (Node3D* sash = PCModels::aggiungi_stola(*modello_3d, std::max(race(), 0), part, worn.mount > 0)) dress(*sash);
}

// ---- Riding ----

void Actor::equip_mount(int vnum) {
    // The same mount is made again if its node is missing. worn.mount changes before the rehanging
    // below, because hang_weapon() and hang_sash() read it.
    if (vnum == worn.mount && (vnum <= 0 || _mount_node)) return;
    const bool rode = std::exchange(worn.mount, vnum) > 0;
    choose_motion_mode();
    if (rode != (vnum > 0)) {  // both are held differently
        if (_weapon_subtype == PCModels::VENTAGLIO) hang_weapon();
        hang_sash();
    }
    ride(vnum);
}

void Actor::ride(int vnum) {
    SellaPC::stacca(*this);
    if (_mount_node) _mount_node->free();
    auto mount = vnum > 0 ? Mount::make(vnum) : nullptr;
    const float saddle = mount ? PCModels::altezza_sella(mount->scene()) : 0;
    if (modello_3d) modello_3d->position.y = saddle;
    // The model is set to the saddle's height, but the label is moved by the difference, which
    // keeps its own height: from a saddle of 1.2 to one of 1.5 it rises by 0.3, and without a
    // mount it comes down by 1.5.
    if (name_label) name_label->position.y += saddle - std::exchange(_raised, saddle);
    if (!mount) return;
    _mount_node = add(std::move(mount));
    dress(*_mount_node);
    SellaPC::aggancia(*this);
}
