// What the player's character looks like.
#include <numbers>

#include "src/Services/asset_io.h"
#include "src/Services/scene_cache.h"
#include "src/World/Actors/motion_eventi.h"
#include "src/World/Player/player.h"

Actor::Look Player::look() const {
    constexpr Color SKIN = {0.7f, 0.65f, 0.55f};
    return {.variant = "player", .without_material = SKIN, .instead_of_white = SKIN, .holes = Look::Holes::in_hair};
}

std::unique_ptr<Node3D> Player::body() const {
    if (auto assembled = assembled_body()) return assembled;
    // Race 5 tries its own model and then that of race 0. A race that isn't known yet counts as 0.
    // If no model loads, the caller gets null and shows the capsule.
    for (const int other : {std::max(_race, 0), 0}) {
        const std::string path = body_of_race(other);
        if (!AssetIO::exists(path)) log_line("[Player] File GLB non trovato: %s", path);
        else if (auto model = AssetIO::load_scene(path)) return model;
        else log_line("[Player] Errore caricamento GLB: %s", path);
    }
    return nullptr;
}

bool Player::load_model() {
    // A capsule from an earlier failed load has to go, or it would stand inside the new body or
    // beside a second capsule.
    if (_placeholder) _placeholder->free();
    auto model = body();
    if (!model) {
        drop_model();
        log_line("[Player] AVVISO: Nessun modello GLB trovato, uso capsula placeholder");
        show_placeholder();
        return false;
    }
    model->name = "Corpo";
    show_model(std::move(model));
    // After show_model, since modello_3d is dereferenced here.
    MotionEventi::di(*this).imposta(*modello_3d, std::max(_race, 0), true);
    if (_anim_player) log_line("[Player] %d anim loaded", _anim_player->clips->entries.size());
    _riproduci_animazione("wait");
    put_on();
    return true;
}

void Player::show_placeholder() {
    const auto cyan = make_material(standard_material{.color = {0, 1, 1}});
    const auto yellow = make_material(standard_material{.color = {1, 1, 0}});
    // Raised by half of its 1.8 m, so that it stands on the ground instead of sinking in. Its
    // radius is that of the character's body.
    _placeholder = add(
        mesh_node{.position = {0, 0.9f, 0}, .mesh = make_mesh({capsule_surface(0.35f, 1.8f)}), .material = cyan}
    );
    // Turned to point along -Z, the way get_facing_vector looks. At 0.3 m long and centred 0.5 m
    // ahead, it begins at the capsule's surface.
    _placeholder->add(mesh_node{
        .name = "DirectionArrow",
        .position = {0, 0, -0.5f},
        .rotation = turn_x(-std::numbers::pi_v<float> / 2),
        .mesh = make_mesh({cone_surface(0.15f, 0, 0.3f)}),
        .material = yellow,
    });
}
