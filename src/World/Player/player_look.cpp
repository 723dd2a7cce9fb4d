// What the player's character looks like.
#include <numbers>

#include "src/Services/asset_io.h"
#include "src/Services/asset_registry.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/motion_eventi.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Player/player.h"

Actor::Look Player::look() const {
    constexpr Color SKIN = {0.7f, 0.65f, 0.55f};
    return {.variant = "player", .without_material = SKIN, .instead_of_white = SKIN, .holes = Look::Holes::in_hair};
}

// ---- The body ----

std::unique_ptr<Node3D> Player::body() {
    const int race = std::max(_race, 0);
    if (PCModels::disponibile(race))
        if (auto assembled = PCModels::crea(race, _forma_corpo)) {
            PCModels::aggiungi_capelli(*assembled, race, _indice_capelli);
            return assembled;
        }
    for (const int other : {race, 0}) {
        const std::string path = body_of_race(other);
        if (!AssetIO::exists(path)) log_line("[Player] File GLB non trovato: %s", path);
        else if (auto model = AssetIO::load_scene(path)) return model;
        else log_line("[Player] Errore caricamento GLB: %s", path);
    }
    return nullptr;
}

void Player::build_model() {
    if (_placeholder) _placeholder->free();
    auto model = body();
    if (!model) {
        drop_model();
        log_line("[Player] AVVISO: Nessun modello GLB trovato, uso capsula placeholder");
        return show_placeholder();
    }
    model->name = "Corpo";
    show_model(std::move(model));
    MotionEventi::di(*this).imposta(*modello_3d, std::max(_race, 0), true);
    if (_anim_player) log_line("[Player] %d anim loaded", _anim_player->clips->entries.size());
    play_animation("wait");
    if (_vnum_arma > 0) attach_weapon();
    if (_vnum_capelli > 0) attach_hair();
    apply_sash();
}

void Player::show_placeholder() {
    const auto cyan = make_material(standard_material{.color = {0, 1, 1}});
    const auto yellow = make_material(standard_material{.color = {1, 1, 0}});
    _placeholder = add(
        mesh_node{.position = {0, 0.9f, 0}, .mesh = make_mesh({capsule_surface(0.35f, 1.8f)}), .material = cyan}
    );
    _placeholder->add(mesh_node{
        .name = "DirectionArrow",
        .position = {0, 0, -0.5f},
        .rotation = turn_x(-std::numbers::pi_v<float> / 2),
        .mesh = make_mesh({cone_surface(0.15f, 0, 0.3f)}),
        .material = yellow,
    });
}

void Player::equip_body_vnum(int vnum) {
    const int shape = PCModels::forma_da_vnum(vnum);
    if (shape == _forma_corpo) return;
    _forma_corpo = shape;
    build_model();
}

void Player::equip_costume(const std::string& nome) {
    if (nome == _nome_costume) return;
    _nome_costume = nome;
    build_model();
}

void Player::equip_hair(int parte) {
    const bool assembled = PCModels::disponibile(std::max(_race, 0));
    int& worn = assembled ? _indice_capelli : _vnum_capelli;
    if (parte == worn) return;
    worn = parte;
    if (assembled) build_model();
    else attach_hair();
}

void Player::attach_hair() {
    if (!hang_hair(_vnum_capelli) && _vnum_capelli > 0)
        log_line("[Player] Nessun GLB capelli per VNUM %d", _vnum_capelli);
}

// ---- What it carries ----

void Player::equip_weapon(int vnum, int subtype) {
    if (vnum == _vnum_arma) return;
    _vnum_arma = vnum;
    _weapon_subtype = vnum <= 0 ? -1 : subtype >= 0 ? subtype : PCModels::tipo_arma(vnum);
    choose_motion_mode();
    log_line("[Player] Equipaggiamento arma VNUM: %d (subtype=%d, mode=%d)", vnum, _weapon_subtype, int(_motion_mode));
    attach_weapon();
}

void Player::attach_weapon() {
    take_weapon();
    if (_vnum_arma > 0 && !hang_weapon(_race, _vnum_arma, _weapon_subtype))
        log_line("[Player] Nessun modello GLB per arma VNUM %d", _vnum_arma);
}

void Player::equip_sash(int parte) {
    if (parte == _vnum_sash) return;
    _vnum_sash = parte;
    apply_sash();
}

void Player::apply_sash() {
    if (!modello_3d) return;
    PCModels::togli_stola(*modello_3d);
    if (_vnum_sash <= 0 || !PCModels::stola_permessa(_forma_corpo)) return;
    const bool rides = _vnum_cavalcatura > 0;
    if (Node3D* sash = PCModels::aggiungi_stola(*modello_3d, std::max(_race, 0), u32(_vnum_sash), rides)) dress(*sash);
}

void Player::equip_mount(int vnum) {
    if (vnum == _vnum_cavalcatura && (vnum <= 0 || _mount_node)) return;
    const bool rode = _vnum_cavalcatura > 0;
    _vnum_cavalcatura = vnum;
    choose_motion_mode();
    if (rode != (vnum > 0)) {  // both are held differently
        if (_weapon_subtype == PCModels::VENTAGLIO) attach_weapon();
        apply_sash();
    }
    if (ride(vnum))
        log_line("[Player] Cavalcatura %d: sella a %.2f m", vnum, PCModels::altezza_sella(_mount_node->scene()));
}
