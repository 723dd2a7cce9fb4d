/*
 * Brings the player's character into the world and keeps it going from frame to frame. Entering
 * loads the body and makes the name label; after that, update runs the skill, the name, the blows
 * and the base motion in a fixed order. Hits, falls, death and revival come from outside and start
 * their clips at once. They share morto, is_attacking and _staggers_until with the blows and the
 * base motion, and these decide which clip may show.
 */
#include "src/World/Player/player.h"

#include "engine/data/rgb.h"
#include "src/Services/touch_ui.h"
#include "src/World/Actors/etichetta_nome.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Effects/effetti_attore.h"

Player::Player() : Actor(character_body{.name = "Player", .layers = LAYER, .radius = 0.35f}) {}

void Player::entered() {
    // Clothes choose the parts of a body, and the server tells of them within this frame.
    if (is_assembled()) at_frame_end([this] { load_model(); });
    else load_model();
    EffettiAttore::di(*this);
    // The label outlives a second entry, so it is made once.
    if (name_label) return;
    name_label = add(label3d{
        .name = "NameLabel",
        .position = {0, 2.3f, 0},
        .text = player_name,
        .font = {.size = 28},
        .look = {.color = rgb(255, 215, 76), .outline = 4, .outline_color = {0, 0, 0}},
        .sign = {.reads_depth = false},
    });
    if (is_touch_ui()) stile_nome_touch(*name_label);
}

void Player::update(double delta) {
    repeat_skill_part();
    follow_sun(delta);
    show_name(delta);
    settle(delta);
    // Before play_base_motion, because it clears is_attacking when a chain is over: the waiting or
    // walking clip can then start in the same frame.
    go_on_with_combo();
    play_base_motion();
}

void Player::show_name(double delta) {
    constexpr double LEVEL_EVERY = 0.5;
    RegoleNomi::sguardo().posizione_player = position;
    if (!name_label) return;
    name_label->visible = RegoleNomi::mostra_tutti();
    _to_level -= delta;
    if (_to_level > 0 || !is_touch_ui()) return;
    _to_level = LEVEL_EVERY;
    nome_con_livello(
        *name_label,
        player_name.empty() ? "Player" : player_name,
        level() > 0 ? fill_text("Lv %d", level()) : ""
    );
}

void Player::set_player_data(const AvatarData& data) {
    player_name = data.name.value_or(player_name);
    if (name_label) name_label->text = player_name;
    const int before = std::exchange(_race, data.race.value_or(_race));
    // Without a body the race is just stored, and the first load_model reads it.
    if (_race != before && has_body()) load_model();
}

Vec3 Player::get_facing_vector() const { return -Vec3(world_transform()[2]); }

std::string Player::_detect_terrain_type() const {
    constexpr float DEEP = 0.2f;  // metres
    const auto* water = parent() ? parent()->child<Node3D>("Acqua") : nullptr;
    // With the water at height 10, he wades at 9.7 but not yet at 9.9.
    return water && position.y < water->position.y - DEEP ? "water" : "default";
}

// ---- Life and death ----

void Player::play_damage(bool da_dietro) {
    if (!_is_fishing && !_is_wedding) be_on_guard();
    const std::string clip = da_dietro ? "back_damage" : "damage_1";
    if (!is_attacking && !morto && !walks() && can_flinch(clip)) stagger(clip);  // who walks walks on
}

Task Player::play_knockdown(bool da_dietro) {
    stagger(da_dietro ? "back_damage_flying" : "damage_flying");
    // This moment doubles as a mark. If another hit, a blow, a step or death changes
    // _staggers_until during the wait, the comparison below fails and he doesn't play the standing
    // up.
    const double lies_at = _staggers_until;
    co_await seconds(lies_at - now());
    if (_staggers_until == lies_at) stagger(da_dietro ? "back_standup" : "standup");
}

void Player::play_dead(bool da_dietro) {
    start_clip(da_dietro ? "back_dead" : "dead");
    // Looked up by the clip that really plays, since find_clip may have picked one with a longer
    // name than "dead".
    AnimationClip* clip = _anim_player ? _anim_player->clips->find(_anim_corrente) : nullptr;
    if (clip) clip->loops = false;  // it stays down
    morto = true;
    _staggers_until = 0;
}

void Player::rinasci() {
    if (!morto) return;
    morto = false;
    _anim_richiesta.clear();
    _riproduci_animazione("wait");
}
