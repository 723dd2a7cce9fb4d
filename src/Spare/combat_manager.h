// A target, blows at it one after the other, and skills that rest. Nothing calls it, and it sends nothing: the player
// fights through attack_control.h.
//
//     fight.set_target(17);
//     fight.start_auto_attack();
#pragma once

#include <map>
#include <string>

#include "engine/core/signal.h"

class CombatManager : public Node, public EveryFrame {
public:
    static constexpr double BASE_ATTACK_COOLDOWN = 1, SKILL_COOLDOWN_MULTIPLIER = 1;  // seconds; a part

    CombatManager() : Node("CombatManager") {}

    Signal<void(int attacker_id, int target_id, int damage)> damage_dealt;
    Signal<void(int user_id, int skill_id, int target_id)> skill_used;
    Signal<void(int entity_id, int killer_id)> entity_killed;
    Signal<void(const std::string& message)> combat_log;

    void set_target(int id);
    void clear_target();
    void start_auto_attack();
    void stop_auto_attack() { is_auto_attacking = false; }
    void attack(int target = -1);                   // -1: the one that is chosen
    bool use_skill(int skill_id, int target = -1);  // false: it can't be used now
    void handle_damage_received(int attacker_id, int damage, int damage_type);
    void handle_entity_death(int entity_id);
    double get_skill_cooldown_remaining(int skill_id) const;  // seconds
    bool is_skill_ready(int skill_id) const { return !skill_cooldowns.contains(skill_id); }

    int player_target_id = -1;  // -1: none
    bool is_auto_attacking = false;
    double attack_cooldown = 0;  // seconds until the next blow
    std::map<int, double> skill_cooldowns;

private:
    void update(double delta) override;
    void strike(int target);
};
