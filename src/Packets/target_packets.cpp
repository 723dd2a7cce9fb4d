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

std::string name_of(const Entity* actor, u32 vid, const std::string& otherwise = "") {
    if (actor && !actor->entity_name.empty()) return actor->entity_name;
    return otherwise.empty() ? fill_text("Target_%d", vid) : otherwise;
}

int health(u64 points) { return int(std::min<u64>(points, std::numeric_limits<int>::max())); }

void choose(GameClient& gc, u32 vid) {
    const bool is_new = gc._target_entity_id != vid;
    gc.targets.select(vid);
    if (is_new) gc.targets.aggiorna_menu_bersaglio();
}

// ---- Effects, by the server's numbers ----

struct EffectFile {
    const char* file;
    const char* bone = "";
    bool attached = true;  // false: it stays where the actor stood
};
const std::map<int, EffectFile> EFFETTI_SPECIALI = {
    {1, {"d:/orvu work/effect/etc/recuperation/drugup_red.mse"}},
    {2, {"d:/orvu work/effect/etc/recuperation/drugup_blue.mse"}},
    {3, {"d:/orvu work/effect/etc/recuperation/drugup_green.mse"}},
    {4, {"d:/orvu work/effect/etc/recuperation/drugup_purple.mse"}},
    {5, {"d:/orvu work/effect/hit/critical.mse", "Bip01 R Hand"}},
    {6, {"d:/orvu work/effect/hit/gwantong.mse", "Bip01"}},
    {9, {"d:/orvu work/effect/etc/firecracker/newyear_firecracker.mse", "", false}},
    {10, {"d:/orvu work/effect/etc/firecracker/paing_i.mse", "", false}},
    {14, {"season1/effect/paymessage_warning.mse", "", false}},
    {15, {"season1/effect/paymessage_decide.mse", "", false}},
    {16, {"d:/orvu work/effect/hit/percent_damage1.mse"}},
    {17, {"d:/orvu work/effect/hit/percent_damage2.mse"}},
    {18, {"d:/orvu work/effect/hit/percent_damage3.mse"}},
    {19, {"d:/orvu work/effect/etc/recuperation/autodrugup_red.mse"}},
    {20, {"d:/orvu work/effect/etc/recuperation/autodrugup_blue.mse"}},
    {21, {"d:/orvu work/effect/etc/buff/buff_item1.mse"}},
    {22, {"d:/orvu work/effect/etc/buff/buff_item2.mse"}},
    {23, {"d:/orvu work/effect/etc/buff/buff_item3.mse"}},
    {24, {"d:/orvu work/effect/etc/buff/buff_item4.mse"}},
    {25, {"d:/orvu work/effect/etc/buff/buff_item6.mse"}},
    {26, {"d:/orvu work/effect/etc/buff/buff_item7.mse"}},
    {28, {"d:/orvu work/effect/monster2/12_shelter_in_01.mse"}},
    {29, {"d:/orvu work/effect/monster2/12_shelter_in_02.mse"}},
    {30, {"d:/orvu work/effect/monster2/12_shelter_in_03.mse"}},
    {31, {"d:/orvu work/effect/monster2/12_shelter_in_04.mse"}},
    {32, {"d:/orvu work/effect/monster2/12_shelter_in_05.mse"}},
    {33, {"d:/orvu work/effect/monster2/12_shelter_in_06.mse"}},
    {34, {"d:/orvu work/effect/monster2/12_shelter_in_07.mse"}},
    {35, {"d:/orvu work/effect/monster2/12_shelter_in_08.mse"}},
    {36, {"d:/orvu work/effect/monster2/12_tiger_s3_drop.mse"}},
    {37, {"d:/orvu work/effect/monster2/12_dra_s2_drop.mse"}},
    {38, {"d:/orvu work/effect/monster2/12_mon_s3_drop.mse"}},
    {39, {"d:/orvu work/effect/monster2/12_sna_s3_drop.mse"}},
    {40, {"d:/orvu work/effect/monster2/12_hor_s3_drop.mse"}},
    {41, {"d:/orvu work/effect/monster2/12_chi_s3_drop.mse"}},
    {42, {"d:/orvu work/effect/monster2/daepo_na_02_boom.mse"}},
};
constexpr int LAST_POTION = 4;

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
    if (gc.targets.was_just_left(p.vid)) return;
    Entity* actor = actor_of(gc, p.vid);
    if (actor && p.max_hp > 0) {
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
    const auto known = EFFETTI_SPECIALI.find(p.number);
    if (known == EFFETTI_SPECIALI.end() || !get_visual_node(gc, p.vid)) return;
    const auto& [file, bone, attached] = known->second;
    gc.effect_on_actor.emit({p.vid, file, bone, attached});
    auto* audio = service<AudioManager>();
    if (audio && p.number <= LAST_POTION && p.vid == gc.game_manager.player_id)
        audio->suona_2d("sound/ui/eat_potion.wav", "pozione");
}

void _handle_support_skill(GameClient&, const SupportSkill& p) {
    log_line("[Skill] support skill %d of VID=%d, level %d", p.skill, p.vid, p.level);
}

// ---- The player, and the time ----

void _handle_kill_log(GameClient& gc, const KillLog& p) { gc._kill_log = p.counters(); }

void _handle_time(GameClient&, const ServerTime& p) { log_line("[Time] server time %d", p.seconds); }
