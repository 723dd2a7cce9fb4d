/*
 * Holds one chosen target, a pause between blows and a rest time for each used skill, and reports
 * what happens through signals. A manual attack and the automatic one in update() both end in
 * strike(), so they share a single pause. Skills take no part in that pause: each has its own
 * entry in a map, and an entry exists only while the skill rests.
 */
#include "src/Spare/combat_manager.h"

#include <algorithm>

#include "engine/core/find.h"

namespace {

struct Skill {
    int id;
    const char* name;
    double cooldown;
    bool needs_target;
};
constexpr Skill SKILLS[] = {
    {1, "Colpo Base", 2, true},
    {2, "Colpo Forte", 5, true},
    {3, "Cura", 10, false},
    {4, "Buff Attacco", 30, false},
    {5, "Colpo Rotante", 8, true},
    {6, "Furia", 60, false},
    {7, "Stordimento", 15, true},
    {8, "Abilità Finale", 120, true},
};

}  // namespace

void CombatManager::update(double delta) {
    attack_cooldown -= delta;
    // Presence in the map means resting, so entries that reach zero must go at once or
    // is_skill_ready() would stay false. Skill 1 starts at 2; four updates of 0.5 bring it to 0
    // and it is erased.
    for (auto& [skill, left] : skill_cooldowns) left -= delta;
    std::erase_if(skill_cooldowns, [](const auto& skill) { return skill.second <= 0; });
    if (is_auto_attacking && player_target_id >= 0 && attack_cooldown <= 0) strike(player_target_id);
}

void CombatManager::set_target(int id) {
    // A negative id is stored too and means no target. Auto-attack then stays switched on but
    // idle, and goes on with the next target chosen.
    player_target_id = id;
    if (id >= 0) combat_log.emit(fill_text("Target selezionato: ID %d", id));
}

void CombatManager::clear_target() {
    player_target_id = -1;
    is_auto_attacking = false;
}

void CombatManager::start_auto_attack() {
    if (player_target_id < 0) return;
    is_auto_attacking = true;
    combat_log.emit("Auto-attacco attivato");
}

void CombatManager::attack(int target) {
    if (target < 0) target = player_target_id;
    if (target < 0) combat_log.emit("Nessun bersaglio selezionato");
    else if (attack_cooldown <= 0) strike(target);
}

void CombatManager::strike(int target) {
    // Set, not added: time spent idle below zero isn't saved up for extra blows.
    attack_cooldown = BASE_ATTACK_COOLDOWN;
    damage_dealt.emit(0, target, 0);
}

bool CombatManager::use_skill(int skill_id, int target) {
    const auto refuse = [this](const std::string& why) {
        combat_log.emit(why);
        return false;
    };
    if (target < 0) target = player_target_id;
    // An unknown id has no entry here, passes as ready and is refused by the table lookup below.
    if (!is_skill_ready(skill_id))
        return refuse(fill_text("Skill in cooldown: %.1fs", get_skill_cooldown_remaining(skill_id)));
    const auto* skill = std::ranges::find(SKILLS, skill_id, &Skill::id);
    if (skill == std::end(SKILLS)) return refuse(fill_text("Skill sconosciuta: %d", skill_id));
    if (skill->needs_target && target < 0) return refuse("Skill richiede un bersaglio");
    // Comes after every refusal, so a refused skill starts no rest. Skill 2 gets 5 * 1 = 5
    // seconds.
    skill_cooldowns[skill_id] = skill->cooldown * SKILL_COOLDOWN_MULTIPLIER;
    skill_used.emit(0, skill_id, target);
    combat_log.emit(fill_text("Skill usata: %s", skill->name));
    return true;
}

void CombatManager::handle_damage_received(int attacker_id, int damage, int) {
    combat_log.emit(fill_text("Ricevuto %d danni da ID %d", damage, attacker_id));
}

void CombatManager::handle_entity_death(int entity_id) {
    // Cleared before the signal, so listeners no longer find the dead one as target.
    if (entity_id == player_target_id) clear_target();
    entity_killed.emit(entity_id, 0);
}

double CombatManager::get_skill_cooldown_remaining(int skill_id) const { return value_in(skill_cooldowns, skill_id); }
