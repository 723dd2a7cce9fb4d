/*
 * Carries the server's news about targets and actors on to the world's actors, the target
 * selection and the HUD. Actors are looked up by VID, and the handlers get by without one, since a
 * packet may name somebody the world doesn't hold. Creating a target and telling its health both
 * end in choose(), so either can change whom the player has targeted. Some other packets are just
 * logged.
 */
#include "src/Packets/target_packets.h"

#include <limits>

#include "src/Client/game_client.h"
#include "src/Client/targeting.h"
#include "src/Packets/actor_packets.h"
#include "src/Services/audio_manager.h"
#include "src/Services/logger.h"
#include "src/UI/Display/game_hud.h"
#include "src/World/world_manager.h"

namespace {

// ---- The target ----

Entity* actor_of(GameClient& gc, u32 vid) { return gc.world_manager ? gc.world_manager->get_entity(vid) : nullptr; }

// Prefers the actor's own name, then the one given, then a made-up one: VID 7 with neither becomes
// "Target_7".
std::string name_of(const Entity* actor, u32 vid, const std::string& otherwise = "") {
    if (actor && !actor->entity_name.empty()) return actor->entity_name;
    return otherwise.empty() ? fill_text("Target_%d", vid) : otherwise;
}

// Caps at 2,147,483,647, as a larger u32 from the packet would turn negative in an int.
int health(u64 points) { return int(std::min<u64>(points, std::numeric_limits<int>::max())); }

void choose(GameClient& gc, u32 vid) {
    // Compared before select(), which may change the target. The menu is refreshed for another
    // target, not for repeated health packets about the same one.
    const bool is_new = gc._target_entity_id != vid;
    gc.targets.select(vid);
    if (is_new) gc.targets.aggiorna_menu_bersaglio();
}

constexpr int LAST_POTION = 4;  // of the special effects

}  // namespace

void _handle_target_create(GameClient& gc, const TargetCreate& p) {
    if (p.vid == 0) return;
    const Entity* actor = actor_of(gc, p.vid);
    const std::string name = name_of(actor, p.vid, p.name);
    Logger::quest("Target create: %s VID=%d", name, p.vid);
    if (gc.game_hud) gc.game_hud->show_target(name, actor ? actor->get_hp_percent() : 100, actor ? actor->level : 0);
    choose(gc, p.vid);
}

void _handle_target_delete(GameClient& gc, const TargetDelete&) { gc.targets.forget(); }

void _handle_target_hp(GameClient& gc, const TargetHp& p) {
    if (p.vid == 0) return gc.targets.forget();
    // A late packet about a target the player has just dropped would otherwise select it again
    // through choose().
    if (gc.targets.was_just_left(p.vid)) return;
    Entity* actor = actor_of(gc, p.vid);
    if (actor && p.max_hp > 0) {
        // Without points the share counts: 50 percent of 100,000,000 is 50,000,000. The product on
        // the way, 5,000,000,000, needs the u64.
        actor->hp = health(p.hp > 0 ? p.hp : u64(p.percent) * p.max_hp / 100);
        actor->max_hp = health(p.max_hp);
    }
    const std::string name = name_of(actor, p.vid);
    if (gc.game_hud)
        gc.game_hud->show_target(name, p.percent, actor ? actor->level : 0, health(p.hp), health(p.max_hp));
    choose(gc, p.vid);
}

void _handle_target_update(GameClient&, const TargetUpdate& p) {
    Logger::quest("Target update: %d at %d, %d", p.id, p.x, p.y);
}

void _handle_target_info(GameClient&, const TargetInfo& p) {
    log_line("[Target] VID=%d race=%d level=%d skill=%d", p.vid, p.race, p.level, p.skill_level);
}

// ---- Actors ----

void _handle_change_speed(GameClient& gc, const ChangeSpeed& p) {
    Entity* actor = actor_of(gc, p.vid);
    if (!actor) return;
    actor->server_move_speed = p.move_speed;
    actor->server_attack_speed = p.attack_speed;
}

void _handle_special_effect(GameClient& gc, const SpecialEffect& p) {
    const EffectOnActor* effect = effects::special_effect(p.number);
    if (!effect || !get_visual_node(gc, p.vid)) return;
    gc.effect_on_actor.emit(p.vid, *effect);
    auto* audio = service<AudioManager>();
    // Numbers 0 to 4 sound, and just for the player himself; on others the effect is shown in
    // silence.
    if (audio && p.number <= LAST_POTION && p.vid == gc.game_manager.player_id)
        audio->suona_2d("sound/ui/eat_potion.wav", "pozione");
}

void _handle_support_skill(GameClient&, const SupportSkill& p) {
    log_line("[Skill] support skill %d of VID=%d, level %d", p.skill, p.vid, p.level);
}

// ---- The player, and the time ----

void _handle_kill_log(GameClient& gc, const KillLog& p) { gc._kill_log = p.counters(); }

void _handle_time(GameClient&, const ServerTime& p) { log_line("[Time] server time %d", p.seconds); }
