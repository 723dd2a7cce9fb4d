// What other players are seen to wear, carry and ride.
#include "src/World/Actors/entity.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Actors/stola_pc.h"

void Entity::equip_weapon(int vnum, bool forza) {
    const bool same = vnum == _vnum_arma_pc;
    // Noted even while there is no model, so that the weapon is known to whoever builds the body
    // later. The same weapon is hung again only if it is missing or forza asks for it.
    _vnum_arma_pc = vnum;
    if (!modello_3d || (same && !forza && vnum > 0 && modello_3d->descendant<Node3D>("Arma"))) return;
    take_weapon();
    if (vnum <= 0 || (entity_type != EntityType::PLAYER && PCModels::skeleton_of(*modello_3d))) return;
    if (hang_weapon(entity_vnum, vnum, PCModels::tipo_arma(vnum)))
        log_line("[Entity] Arma VNUM %d caricata su %s", vnum, entity_name);
}

// Another armour or other hair takes another body; what it carried, it carries again.
void Entity::reload_body() {
    if (!in_tree()) return;
    load_model();
    // The number hasn't changed, so forza is needed to get past the test for the same weapon.
    if (_vnum_arma_pc > 0) equip_weapon(_vnum_arma_pc, true);
}

void Entity::equip_body_vnum(int vnum) {
    if (!is_assembled()) return;
    const int shape = PCModels::forma_da_vnum(vnum);
    // With -1 noted, a first armour of shape 0 changes nothing and spares a reload, while one of
    // shape 2 brings a new body.
    const int worn = std::max(0, std::exchange(_forma_corpo, shape));  // who wears nothing yet looks like shape 0
    if (shape != worn) reload_body();
}

void Entity::equip_hair(int vnum) {
    if (vnum == _indice_capelli) return;
    _indice_capelli = vnum;
    if (is_assembled()) reload_body();
    else hang_hair(vnum);
}

void Entity::equip_sash(int vnum) {
    // The same sash is put on again only if it should hang there and doesn't.
    if (vnum == _parte_stola && (vnum <= 0 || (modello_3d && modello_3d->descendant<StolaPC>()))) return;
    _parte_stola = vnum;
    apply_sash();
}

void Entity::apply_sash() {
    if (!modello_3d) return;
    PCModels::togli_stola(*modello_3d);
    if (entity_type != EntityType::PLAYER || _parte_stola <= 0 || !PCModels::stola_permessa(_forma_corpo)) return;
    const bool rides = _vnum_cavalcatura > 0;
    if (Node3D* sash = PCModels::aggiungi_stola(*modello_3d, entity_vnum, u32(_parte_stola), rides)) dress(*sash);
}

void Entity::equip_mount(int horse_vnum) {
    constexpr int NEVER_SHOWS_ONE = 8;  // kind of character
    if (horse_vnum == _vnum_cavalcatura && (horse_vnum <= 0 || _mount_node)) return;
    const bool rode = _vnum_cavalcatura > 0;
    _vnum_cavalcatura = horse_vnum;
    // Only getting on or off counts here, not a change from one mount to another. The new number
    // is already noted, because apply_sash() reads it to learn whether somebody rides.
    if (rode != (horse_vnum > 0)) {  // both are held differently
        apply_sash();
        if (_vnum_arma_pc > 0 && PCModels::tipo_arma(_vnum_arma_pc) == PCModels::VENTAGLIO)
            equip_weapon(_vnum_arma_pc, true);
    }
    if (char_type_server == NEVER_SHOWS_ONE) return;
    // A mount that was wanted but didn't come leaves the state untouched.
    if (ride(horse_vnum)) {
        set_state(EntityState::RIDING);
        log_line("[Entity] Mount equipaggiato su %s (horse=%d)", entity_name, horse_vnum);
    } else if (horse_vnum <= 0) {
        set_state(EntityState::WAITING);
    }
}
