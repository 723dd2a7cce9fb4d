/*
 * Runs an actor from frame to frame: its state, its walk, its hit points and its end. In update()
 * the clip is moved on and its events are told before travel() goes a step toward the target that
 * move_to() has set; is_moving decides whether it walks or stands. Changes of state pass through
 * set_state(), which may refuse them. Standing up and stun are tasks that wait, so they look at
 * the state again afterwards, as something else may have changed it.
 */
#include "src/World/Actors/entity.h"

#include <glm/geometric.hpp>

#include "src/World/Effects/effetti_attore.h"
#include "src/World/Ground/ground_heights.h"
#include "src/World/Objects/gruppi_statici.h"

Entity::Entity(u32 vid)
    : Actor(character_body{.name = "Entity_" + std::to_string(vid), .layers = LAYER}), entity_id(vid) {}

// Marks and measures are chosen here from entity_type, so it must be set before the actor enters
// the world.
void Entity::entered() {
    choose_flags();
    load_or_wait();
    make_marks();
    EffettiAttore::di(*this);
    if (entity_type == EntityType::ITEM) radius = 0.15f, height = 0.3f;
    if (entity_type == EntityType::MONSTER) radius = 0.4f, height = 1.6f;
}

void Entity::update(double delta) {
    load_in_time();
    advance_clip(delta);
    if (!_dissolving) follow_sun(delta);
    show_marks(delta);
    tell_motion_events();
    // Comes before travel(), whose stand_still() would otherwise find the ended clip first and
    // begin a standing one, while the queue went on waiting.
    play_queued_motion();
    log_way(delta);
    travel(delta);
}

// ---- State ----

bool Entity::set_state(EntityState new_state) {
    using enum EntityState;
    // From DEAD only STANDUP is accepted, so a late order to walk or wait can't rouse a corpse.
    if (_state == DEAD && new_state != STANDUP) return false;
    if (_state == STUN && (new_state == MOVING || new_state == ATTACKING)) return false;
    _state = new_state;
    return true;
}

bool Entity::can_move() const {
    using enum EntityState;
    return _state != DEAD && _state != STUN && _state != ATTACKING && _state != FISHING;
}
bool Entity::can_attack() const { return _state != EntityState::DEAD && _state != EntityState::STUN; }

// ---- Walking ----

void Entity::move_to(float x, float z, int duration_ms) {
    if (!can_move()) return;
    go_on_from_here();
    target_position = {x, 0, z};
    // The old action belonged to the old destination. A caller therefore sets a new one after
    // move_to(), not before.
    azione_dopo_arrivo = nullptr;
    is_moving = true;
    set_state(EntityState::MOVING);
    const float way = glm::distance(from_above(position), Vec2(x, z)), seconds = float(duration_ms) / 1000;
    // Five metres in 500 ms make 10 metres a second. A tiny way or time, such as the default of 0,
    // leaves the speed as it was.
    if (way > 0.1f && seconds > 0.01f) move_speed = way / seconds;

    // The ground is no obstacle: its height is looked up instead.
    _ground = ancestor<GroundHeights>();
    exceptions = {_ground ? _ground->ground_body() : nullptr};
}

void Entity::travel(double delta) {
    constexpr float THERE = 0.3f;
    if (!is_moving || target_position == Vec3(0)) return stand_still(), settle(delta);
    const Vec3 way = levelled(target_position - position);
    const float length = glm::length(way);
    if (length <= THERE) return arrive();

    // With 0.35 metres left, a speed of 10 and a frame of 0.05 seconds, the step is 0.35 instead
    // of 0.5, and the velocity becomes 7.
    const float step = std::min(move_speed * float(delta), length);  // never beyond it
    velocity = delta > 0 ? way / length * (step / float(delta)) : Vec3(0);
    turn_to(way);
    slide(delta);
    if (_ground) position.y = _ground->calcola_altezza_terreno(position.x, position.z);
    _riproduci_animazione(is_running ? "run" : "walk");
    if (_mount_node) _mount_node->play("run");
}

void Entity::arrive() {
    halt();
    settle_at(target_position, move_speed);
    stand();
    // The action is taken out before it is called, so it runs once and may itself start another
    // walk with an action of its own.
    if (const auto action = std::exchange(azione_dopo_arrivo, nullptr)) action();
}

void Entity::halt() {
    is_moving = false;
    velocity = {};
    if (_mount_node) _mount_node->play("wait");
}

void Entity::stand_still() {
    // This runs in each frame without a walk, so a clip that still plays is left to end, unless
    // the one wanted is "guard".
    if (_anim_player && (!_anim_player->playing() || wanted_clip() == "guard")) stand();
    if (_mount_node && _mount_node->waits_for_clip()) _mount_node->play("wait");
}

void Entity::stop_moving() {
    halt();
    if (_state == EntityState::MOVING) set_state(EntityState::WAITING);
    stand();
}

void Entity::ride(int vnum) {
    constexpr int NEVER_SHOWS_ONE = 8;  // kind of character
    if (char_type_server == NEVER_SHOWS_ONE) return;
    Actor::ride(vnum);
    if (_mount_node) log_line("[Entity] Mount equipaggiato su %s (horse=%d)", entity_name, vnum);
    // If a mount was asked for but none is there, the state stays as it is; only a number of 0 or
    // less leads back to WAITING.
    if (_mount_node || vnum <= 0) set_state(_mount_node ? EntityState::RIDING : EntityState::WAITING);
    _anim_richiesta.clear();
    if (!is_moving) stand();
}

void Entity::teleport_to(float x, float z) {
    stop_moving();
    target_position = {x, 0, z};
    put_at(target_position);
}

void Entity::aggiorna_velocita(int move, int attack) {
    constexpr float METRES = 4;  // a second, at a speed of 100
    server_move_speed = move;
    server_attack_speed = attack;
    move_speed = float(move) / 100 * METRES;
}

// ---- Hit points ----

// It may live on without any: only its death tells how much it had.
void Entity::take_damage(int amount, int) {
    hp = std::max(0, hp - amount);
    if (hp == 0 && !_targeted) hp_told = false;  // nobody tells us how others recover
    play_damage();
}
void Entity::show_critical(int amount) { take_damage(amount); }
void Entity::heal(int amount) { hp += std::min(amount, max_hp - hp); }
void Entity::set_hp_percent(float percent) {
    hp = int(double(max_hp) * std::clamp(percent, 0.0f, 100.0f) / 100);
    hp_told = true;
}
float Entity::get_hp_percent() const {
    if (is_alive && !hp_told) return 100;
    return max_hp <= 0 ? 0 : float(hp) / float(max_hp) * 100;
}

// ---- Life and death ----

void Entity::die() {
    is_alive = false;
    halt();
    hp = 0;
    set_targeted(false);
    play_death();
}

void Entity::fine_morte() {
    constexpr double LONG_AGO = 1000;
    die();
    if (_anim_player) _anim_player->advance(LONG_AGO);
}

Task Entity::standup() {
    if (_state != EntityState::DEAD) co_return;
    is_alive = true;
    hp = std::max(1, max_hp / 10);
    set_state(EntityState::STANDUP);
    if (_anim_player) {
        _riproduci_animazione("standup");
        co_await seconds(1);
        // Within that second it may have died again or walked off, and the "wait" clip would cut
        // into its new motion.
        if (_state != EntityState::STANDUP) co_return;
    }
    set_state(EntityState::WAITING);
    _riproduci_animazione("wait");
}

Task Entity::apply_stun(double duration_sec) {
    if (_state == EntityState::DEAD) co_return;
    // STUN forbids only new walks. One under way must be halted here, since travel() goes by
    // is_moving and not by the state.
    stop_moving();
    set_state(EntityState::STUN);
    co_await seconds(duration_sec);
    if (_state == EntityState::STUN) set_state(EntityState::WAITING);
}

Task Entity::dissolvi_e_rimuovi() {
    constexpr double DURATION = 1 / 1.5;
    if (_dissolving) co_return;
    _dissolving = true;
    is_alive = false;
    GruppiStatici::sgancia(*this);
    free_marks();
    for (Visual3D* part : descendants<Visual3D>()) {
        const bool is_sign = dynamic_cast<Label3D*>(part) || dynamic_cast<Sprite3D*>(part);
        if (is_sign) part->visible = false;
    }
    // The parts are looked up anew at each step, as some may come or go during these two thirds of
    // a second.
    const auto fade = [this](double gone) {
        for (Visual3D* part : descendants<Visual3D>()) {
            part->transparency = float(gone);
            if (gone > 0.5) part->casts_shadow = false;  // shadows can't fade
        }
    };
    co_await ::slide(0, 1, DURATION, fade);
    free();
}
