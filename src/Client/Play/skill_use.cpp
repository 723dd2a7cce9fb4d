/*
 * Decides whether a skill can be used now and on whom, then tells the server, starts the cooldown
 * and plays the animation. usa_skill_id() goes through reason_against() and aim(), and what either
 * refuses is shown to the player. If the target is too far away, the skill is queued while he
 * walks there; update() watches the way and calls usa_skill_id() again once he is near enough. One
 * skill at most is queued, and a new one replaces it. Distances are in centimetres here, while
 * positions are in metres.
 */
#include "src/Client/Play/skill_use.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/metre.h"
#include "src/Services/skill_database.h"
#include "src/World/Ground/coda_info.h"
#include "src/World/Player/player.h"
#include "src/World/world_manager.h"

namespace {

constexpr float BOW_DISTANCE_POINT = 100;  // in centimetres

float way_cm(const Node3D& from, const Node3D& to) { return glm::distance(from.position, to.position) * METRE; }

// A whirl needs no target, but its first cut would seem to miss the one before him.
void face_whom_he_fights(const GameClient& gc, Player& own) {
    constexpr float AROUND = 600;  // centimetres
    const Entity* enemy = gc.targets.target();
    if (enemy && enemy->is_alive && gc.attacks.is_enemy(*enemy) && way_cm(own, *enemy) < AROUND) own.face(*enemy);
}

}  // namespace

// ---- Using one ----

void SkillUse::usa_skill_id(int skill_id, int slot) {
    NetworkManager& session = gc.network_manager;
    Player* own = gc.player();
    // Switching off comes before all checks, so that neither a cooldown nor too few spell points
    // can keep a blessing on.
    if (SkillDatabase::ha_flag(skill_id, "TOGGLE") && gc.affects.has(skill_id)) {
        log_line("[Quickslot] skill %d a interruttore accesa: la spengo", skill_id);
        return session.send_use_skill(u32(skill_id), 0);
    }
    if (own && own->morto) return;
    if (own && own->usando_skill)
        return log_line("[Quickslot] skill %d ignorata: un'altra skill e' in corso", skill_id);
    if (const char* reason = reason_against(skill_id)) return _skill_non_usabile(reason, skill_id);
    // This one needs no target and starts no cooldown or animation here.
    if (skill_id == SKILL_COMBO) return session.send_use_skill(SKILL_COMBO, 0);  // which answers with a command

    const Aim target = aim(skill_id);
    if (target.refused) return _skill_non_usabile(target.refused, skill_id);
    if (target.actor) {
        const bool charges = SkillDatabase::ha_attributo(skill_id, "CHARGE_ATTACK");
        // A charge brings him to the target by itself, so it is used from afar; other skills are
        // queued until he has walked there.
        if (!charges && _fuori_portata_skill(skill_id, *target.actor))
            return _prenota_skill(skill_id, slot, *target.actor);
        // aim() names an actor only if there is a player, so own isn't null here.
        own->bersaglio_volo = Ref<Node3D>(target.actor);
        own->face(*target.actor);
    } else if (own) {
        face_whom_he_fights(gc, *own);
    }
    // For a skill on himself aim() gives his own VID but no actor, so he doesn't turn.
    session.send_use_skill(u32(skill_id), target.vid);
    const int price = SkillDatabase::get_mana_cost(skill_id);
    log_line("[Quickslot] F%d -> Skill ID %d (costo=%d SP, bersaglio %d)", slot + 1, skill_id, price, target.vid);
    // The cooldown starts with the request, without waiting for an answer. A skill of 10 seconds
    // at a casting speed of 200 gets 5.
    gc.skills.start_cooldown(skill_id, SkillDatabase::get_cooldown(skill_id) * _fattore_velocita_lancio());
    if (own) own->play_skill_animation(skill_id);
}

// Null means that nothing speaks against it. The first reason found is the one he reads, so the
// order of the checks matters.
const char* SkillUse::reason_against(int skill_id) const {
    const Player* own = gc.player();
    const bool learned = gc.skills[skill_id].level > 0;
    if (skill_id == SKILL_COMBO) return learned ? nullptr : "NOT_YET_LEARN";
    // Until the server has told the skills, none is refused as unlearned, because every level
    // would look like 0.
    if (gc.skills.are_known() && !learned) return "NOT_YET_LEARN";
    if (!SkillDatabase::arma_adatta(skill_id, own ? own->_weapon_subtype : -1)) return "NOT_MATCHABLE_WEAPON";
    if (gc.skills.cooldown_left(skill_id) > 0) return "WAIT_COOLTIME";
    const int price = SkillDatabase::get_mana_cost(skill_id), has = int(gc.points[POINT_SP]);
    // Exactly the price is enough, and skills without one are never refused for it.
    if (price <= 0 || has >= price) return nullptr;
    log_line("[Quickslot] SP insufficiente per skill %d (serve %d, hai %d)", skill_id, price, has);
    return "NOT_ENOUGH_SP";
}

SkillUse::Aim SkillUse::aim(int skill_id) const {
    const auto is = [skill_id](const char* attribute) { return SkillDatabase::ha_attributo(skill_id, attribute); };
    const bool looks_for_target = is("NEED_TARGET") || is("CAN_CHANGE_DIRECTION") || is("SEARCH_TARGET");
    // Skills that look for nobody go out without a target, even if he has chosen one.
    if (!gc.player() || !looks_for_target) return {};
    const bool for_friends = is("ONLY_FOR_ALLIANCE"), for_himself = is("CAN_USE_FOR_ME");
    const Aim himself = {.vid = gc.game_manager.player_id};

    Entity* chosen = gc.targets.target();
    if (chosen && chosen->is_alive) {
        // True in the two cases that fit: an enemy for an attack, or somebody else for a skill
        // that helps.
        if (gc.attacks.is_enemy(*chosen) != for_friends) return {.vid = chosen->entity_id, .actor = chosen};
        if (!for_friends) return {.refused = "CANNOT_ATTACK"};
        // With an enemy chosen, a helping skill falls back on himself if it can be used so.
        return for_himself ? himself : Aim{.refused = "ONLY_FOR_ALLIANCE"};
    }
    if (for_himself) return himself;
    // Without a living target only a skill that needs one and can't search for it is refused; the
    // others go out with none.
    return is("NEED_TARGET") && !is("SEARCH_TARGET") ? Aim{.refused = "NEED_TARGET"} : Aim();
}

void SkillUse::_skill_non_usabile(const std::string& tipo, int skill_id) {
    log_line("[Quickslot] skill %d non usabile: %s", skill_id, tipo);
    // The reason is the end of a text's key: NEED_TARGET becomes CANNOT_SKILL_NEED_TARGET.
    if (Player* own = gc.player()) _coda_info(*own, "CANNOT_SKILL_" + tipo);
}

// At 100 it is as the content says; at 200 he waits half as long.
double SkillUse::_fattore_velocita_lancio() const {
    constexpr i64 USUAL = 100, MOST = 10'000;
    const i64 missing = USUAL - std::clamp<i64>(gc.points[POINT_CASTING_SPEED], 0, MOST);
    // At 80, 20 are missing, which gives 120 percent and a factor of 1.2. At 150 it is 10000 /
    // 150, rounded down to 66, so 0.66. The limits keep the result between 2 and 0.01, so the
    // divisor is never 0.
    const i64 percent = missing < 0 ? USUAL * USUAL / (USUAL - missing) : USUAL + missing;
    return double(percent) / 100;
}

void SkillUse::_on_skill_levelup(int skill_id) { gc.network_manager.send_chat(fill_text("/skillup %d", skill_id)); }

// ---- From how near ----

float SkillUse::_portata_skill_cm(int skill_id) const {
    const int reach = SkillDatabase::portata(skill_id);
    // A reach of 1000 with 5 points of bow distance becomes 1500. 0 means that the skill has no
    // limit, and the points don't change that.
    return reach > 0 ? float(reach) + float(gc.points[POINT_BOW_DISTANCE]) * BOW_DISTANCE_POINT : 0;
}

bool SkillUse::_fuori_portata_skill(int skill_id, const Entity& bers) const {
    const float reach = _portata_skill_cm(skill_id);
    // Exactly at the reach is still too far, as it is for a queued skill.
    return reach > 0 && gc.player() && way_cm(*gc.player(), bers) >= reach;
}

void SkillUse::_prenota_skill(int skill_id, int slot, Entity& bers) {
    constexpr float ARM = 100, NEARER = 10;
    const float reach = _portata_skill_cm(skill_id);
    _skill_prenotata = {
        .skill = skill_id,
        .slot = slot,
        .target = bers,
        .portata = reach > ARM ? reach - NEARER : reach,
        .t0 = now(),
    };
    _walk = gc.world_manager->walk_to(bers.position);
    log_line(
        "[Quickslot] skill %d: bersaglio %d fuori portata (%d cm), il PG si avvicina",
        skill_id,
        bers.entity_id,
        int(_skill_prenotata->portata)
    );
}

void SkillUse::update(double) {
    if (gc.is_in_game) _processa_skill_prenotata();
}

void SkillUse::_processa_skill_prenotata() {
    constexpr double LONGEST_WAY = 20;
    if (!_skill_prenotata) return;
    // A copy, because the queued skill is forgotten below before its fields are last used.
    const QueuedSkill queued = *_skill_prenotata;
    const Player* own = gc.player();
    const Entity* target = queued.target;
    const bool both_live = own && !own->morto && target && target->is_alive;
    const float way = both_live ? way_cm(*own, *target) : 0;
    const bool in_reach = both_live && way < queued.portata;
    // He walks on while both live, the time isn't up and the walk can still follow the target.
    // follow() is asked last, so it isn't called for a target that is gone.
    if (!in_reach && both_live && now() - queued.t0 <= LONGEST_WAY && _walk.follow(*target)) return;
    // Must come before usa_skill_id(), which may queue a skill again; forgetting afterwards would
    // lose that one.
    forget_queued();
    if (!in_reach) return log_line("[Quickslot] skill %d prenotata annullata", queued.skill);
    _walk.stop();
    // aim() takes the selected target, and he may have chosen another on the way.
    gc.targets.select(target->entity_id);
    log_line("[Quickslot] skill %d: bersaglio in portata (%.0f cm), lancio", queued.skill, way);
    // All checks run again, since spell points, weapon or cooldown may have changed while he
    // walked.
    usa_skill_id(queued.skill, queued.slot);
}
