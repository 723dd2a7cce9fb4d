/*
 * Turns a chosen target, the held key and the touch button into blows and packets. In every frame
 * of the game update() runs two loops: one strikes the target once it is within reach, the other
 * strikes freely while the key is held. Both lead to strike(), which notes whom the blow is meant
 * for and asks the character for it. When the character begins, _on_colpo_avviato() has begin()
 * send the combo, waits for the delay and lets hit() check everything again before the server
 * hears of a hit. After a refusal timers hold the loops back.
 */
#include "src/Client/Play/attack_control.h"

#include <glm/geometric.hpp>

#include "engine/ui/control.h"
#include "src/Client/Play/auto_caccia.h"
#include "src/Client/Play/skill_use.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Player/regole_pvp.h"
#include "src/Services/metre.h"
#include "src/UI/Quests/npc_dialog_ui.h"
#include "src/UI/Touch/mobile_controls.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Actors/livello_cavalcatura.h"
#include "src/World/Actors/pc_models.h"
#include "src/World/Ground/coda_info.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

constexpr double AUTO_ATTACK_INTERVAL = 1.2;  // after a refusal
constexpr double KEY_INTERVAL = 0.5;
constexpr float AUTO_ATTACK_RANGE = 3;  // an arm and a weapon, in metres

// Counts the difference in height too, unlike the search in _bersagli_davanti().
float way_between(const Node3D& a, const Node3D& b) { return glm::distance(a.position, b.position); }

}  // namespace

// try_emplace leaves a key that is already bound to "attack" as it is.
void AttackControl::entered() { tree().input.actions.try_emplace("attack", std::vector{Key::space}); }

void AttackControl::update(double delta) {
    if (!gc.is_in_game) return;
    _auto_attack_loop(delta);
    _tasto_attacco(delta);
}

// ---- What he can do ----

float AttackControl::portata_attacco() const {
    constexpr float BOW = 2400;
    const Player* own = gc.player();
    if (!own || own->_weapon_subtype != PCModels::ARCO) return AUTO_ATTACK_RANGE;
    // The bow's reach and the character's bonus are both in the server's units and become metres
    // together.
    return (BOW + float(gc.points[POINT_BOW_DISTANCE])) / METRE;
}

bool AttackControl::within_reach(const Entity& entity, float tolerance) const {
    // Needs a player. The tolerance may be negative: with a sword, -1 leaves 2 of the 3 metres.
    return way_between(*gc.player(), entity) <= portata_attacco() + tolerance;
}

double AttackControl::velocita_attacco_pg() const {
    constexpr i64 MOST = 1100;
    const i64 speed = gc.points[POINT_ATT_SPEED];
    // 100 is the usual speed, so 150 gives 1.5. Zero, negative values and those above 1100 give 1,
    // not the nearest limit.
    return speed > 0 && speed <= MOST ? double(speed) / 100 : 1;
}

// The first reason found is the answer. On a mount two questions follow: whether it can fight at
// all, and whether its rider must have learned to fight from it.
std::string AttackControl::motivo_niente_attacco() const {
    constexpr int RIDING = 130, LEAST_LEVEL = 11;  // the skill of fighting from a mount
    const Player* own = gc.player();
    if (!own) return "nessun PG";
    if (!own->_emozione.empty()) return "emozione";
    if (own->_is_wedding) return "vestito";
    const int mount = own->worn.mount;
    if (mount <= 0) return "";
    if (livello_cavalcatura(mount, false) <= BEGINNER) return fill_text("cavalcatura %d che non combatte", mount);
    const PlayerSkillEntry& riding = gc.skills[RIDING];
    const bool needs_skill = livello_cavalcatura(mount, true) > BEGINNER;
    // Either is enough: level 10 with master type 0 is refused, level 11 is not, nor is any level
    // with master type 1.
    if (needs_skill && riding.master_type < 1 && riding.level < LEAST_LEVEL)
        return fill_text("a cavallo senza Cavalcare (skill %d livello %d)", RIDING, riding.level);
    return "";
}

bool AttackControl::puo_attaccare() const {
    const std::string reason = motivo_niente_attacco();
    // Logs at each refusal, which is why the loops that ask in every frame set a timer after it.
    if (!reason.empty()) log_line("[Attacco] niente colpo: %s", reason);
    return reason.empty();
}

// ---- Whom, and where ----

bool AttackControl::_pg_attaccabile(const Entity& entity) const {
    const Player* own = gc.player();
    // A companion can have the type of a player too, and is told apart by its note.
    if (!own || entity.entity_type != EntityType::PLAYER || entity.notes.get<BuffCompanion>()) return false;
    const u32 own_vid = gc.game_manager.player_id;
    return RegolePvp::puo_attaccare(own->stato_pc, entity.stato_pc, own_vid, entity.entity_id, gc, gc.party);
}

bool AttackControl::is_enemy(const Entity& entity) const {
    return entity.entity_type == EntityType::MONSTER || _pg_attaccabile(entity);
}

bool AttackControl::in_zona_sicura(const Node3D& nodo) const {
    const Vec3 place = nodo.world_position();
    return gc.map_manager.is_ban_pk(place.x, place.z);
}

// ---- The target ----

void AttackControl::attack(const Entity& enemy) {
    // Ends the wait after an earlier refusal. The loop works on the chosen target and not on
    // `enemy`, so the caller has to pass the target itself.
    _auto_attack_timer = 0;
    if (within_reach(enemy)) return _auto_attack_loop(0);
    // Kept, because the loop goes on following the target with it.
    _walk = gc.world_manager->walk_to(enemy.position);
}

// Asks for a blow in every frame: the character itself knows when the next one may follow. To whoever walks on he goes
// a little nearer first: that one would be gone before the weapon arrives.
void AttackControl::_auto_attack_loop(double delta) {
    constexpr float AROUND_TARGET = 5, NEARER = -1;
    if (gc._target_entity_id < 0) return;
    _auto_attack_timer -= delta;
    Player* own = gc.player();
    if (_auto_attack_timer > 0 || !own || own->usando_skill || gc.skill_use.is_queued()) return;
    Entity* enemy = gc.targets.target();
    // The id is still set but its actor is gone: the choice is given up.
    if (!enemy) return gc.targets.forget();
    // Somebody who may not be attacked stays the target without being struck.
    if (!is_enemy(*enemy)) return;
    if (!puo_attaccare()) {
        _auto_attack_timer = AUTO_ATTACK_INTERVAL;
        return;
    }
    if (!enemy->is_alive) return;
    // follow() has to stand first: it must run in every frame, and behind `&&` it would be left
    // out whenever the enemy stands still.
    const bool both_walk = _walk.follow(*enemy) && enemy->is_moving;
    // With a sword he strikes from 3 metres, but only from 2 while both are walking.
    if (!within_reach(*enemy, both_walk ? NEARER : 0)) return;
    WorldManager& world = *gc.world_manager;
    // One of the two in a safe zone is enough: he stops, and looks again after the interval.
    if (in_zona_sicura(*own) || in_zona_sicura(*enemy)) {
        world.click_moving = false;
        _auto_attack_timer = AUTO_ATTACK_INTERVAL;
        return;
    }
    // Only a walk that leads to the target ends here. If he has clicked on ground 12 metres away
    // from it, he strikes and still goes there.
    if (glm::distance(world.click_target, enemy->position) < AROUND_TARGET) world.click_moving = false;
    strike(*own, false);
}

void AttackControl::strike(Player& own, bool free) {
    // Speed and purpose are set before the blow is asked for, since _on_colpo_avviato() reads the
    // purpose once the character begins.
    own.velocita_attacco = velocita_attacco_pg();
    _colpo_libero = free;
    // A free blow leaves the old id standing; _on_colpo_avviato() ignores it then.
    if (!free) _colpo_vid = gc._target_entity_id;
    own.input_colpo();
}

// ---- The key, and the touch button ----

void AttackControl::_tasto_attacco(double delta) {
    // Runs down while the key is up as well, so that time spent without pressing counts towards
    // the wait.
    _tasto_attacco_t -= delta;
    const bool talks = gc.npc_dialog_ui && gc.npc_dialog_ui->esc_aperta();
    if (tree().input.held("attack") && !screen.keeps_keys() && !talks) _attacco_libero();
}

void AttackControl::_attacco_libero() {
    Player* own = gc.player();
    if (!own || own->usando_skill || own->morto || _tasto_attacco_t > 0) return;
    if (!puo_attaccare()) {
        _tasto_attacco_t = KEY_INTERVAL;
    } else if (own->_weapon_subtype == PCModels::ARCO) {
        _tasto_attacco_t = KEY_INTERVAL;
        draw_bow();
    } else if (own->worn.mount > 0 && own->_weapon_subtype < 0) {
        _tasto_attacco_t = KEY_INTERVAL;
        log_line("[Attacco] a cavallo senz'arma: niente colpo");
    } else {
        // No timer here: while the key is held this comes again in the next frame, and the
        // character decides when a blow follows.
        gc.world_manager->click_moving = false;
        strike(*own, true);
    }
}

// Arrows need somebody to fly at.
void AttackControl::draw_bow() {
    const Entity* enemy = gc.targets.target();
    if (enemy && enemy->is_alive && is_enemy(*enemy)) return attack(*enemy);
    // The nearest monster becomes the target by way of a click. With no monster either, he only
    // gets the message.
    if (const auto nearest = gc.world_manager->mostro_piu_vicino()) gc.targets._on_entity_clicked(*nearest);
    else _coda_info(*gc.player(), "CANNOT_SKILL_NEED_TARGET");
}

void AttackControl::mobile_attack() {
    if (!gc.player() || !puo_attaccare()) return;
    WorldManager& world = *gc.world_manager;
    Entity* enemy = gc.targets.target();
    // The button keeps only a living monster as its target; a player whom he has chosen is passed
    // over here.
    if (enemy && (enemy->entity_type != EntityType::MONSTER || !enemy->is_alive)) enemy = nullptr;
    const std::optional<u32> nearest = world.mostro_piu_vicino();
    // A target out of reach gives way to a nearer monster. With a sword, one 10 metres away loses
    // to another at 4, but one at 2.5 is kept even if another stands at 1.
    if (enemy && !within_reach(*enemy) && nearest && *nearest != enemy->entity_id) enemy = nullptr;
    if (enemy) attack(*enemy);
    else if (nearest) world.entity_clicked.emit(*nearest);  // which attacks it too
    else _attacco_libero();
}

// ---- From the blow to the hit ----

Task AttackControl::_on_colpo_avviato(std::string, double ritardo) {
    Player* own = gc.player();
    if (!own) co_return;
    Entity* enemy = _colpo_libero || _colpo_vid < 0 ? nullptr : gc.other(u32(_colpo_vid));
    // A copy of its own for this blow: during the wait strike() may already have noted the next
    // one in the fields.
    const Blow blow = {own, own->combo_seq, _colpo_libero, enemy};
    if (!begin(blow)) co_return;
    if (ritardo > 0) co_await seconds(ritardo);
    hit(blow);
}

bool AttackControl::begin(const Blow& blow) {
    Player& own = *blow.by;
    Entity* enemy = blow.target;
    // Turns him before the combo is sent, because the packet carries his direction.
    if (enemy) own.face(*enemy);
    _manda_combo(own);
    // With nobody to aim at, a free blow still goes on to hit(), while one meant for a target ends
    // here. The combo has been sent in both cases.
    if (!enemy) return blow.free;
    own.bersaglio_volo = Ref<Node3D>(*enemy);
    // An arrow is reported at once and without the delay; the false below keeps hit() from
    // reporting a second attack.
    if (own._weapon_subtype != PCModels::ARCO) return true;
    shoot(own, *enemy);
    return false;
}

void AttackControl::shoot(Player& own, Entity& enemy) {
    if (in_zona_sicura(own)) return _coda_info(own, "CANNOT_SHOOT_SELF_IN_SAFE");
    if (in_zona_sicura(enemy)) return _coda_info(own, "CANNOT_SHOOT_DEST_IN_SAFE");
    const auto [x, y] = place_to_tell(enemy.position);
    gc.network_manager.send_shoot(0);
    gc.network_manager.send_add_fly_targeting(enemy.entity_id, x, y);
}

// The world has gone on since the blow began: he may strike the next one, lie dead, or stand on another map.
void AttackControl::hit(const Blow& blow) {
    constexpr float TOLERANCE = 0.5f;
    Player* own = gc.player();
    // A changed combo_seq means that another blow has begun since, so this one no longer counts.
    if (!own || own != blow.by || own->combo_seq != blow.number || own->usando_skill || own->morto) return;
    if (in_zona_sicura(*own)) return;
    if (blow.free) return hit_all_before(*own);
    const Entity* enemy = blow.target;
    // Measured again, as the target may have moved: with a sword it may now be up to 3.5 metres
    // away. Without a target nothing is sent.
    if (enemy && enemy->is_alive && within_reach(*enemy, TOLERANCE) && !in_zona_sicura(*enemy))
        gc.network_manager.send_attack(enemy->entity_id);
}

void AttackControl::hit_all_before(Player& own) {
    std::vector<Entity*> struck = _bersagli_davanti(own);
    std::erase_if(struck, [this](const Entity* enemy) { return in_zona_sicura(*enemy); });
    std::string vids;
    for (const Entity* enemy : struck) {
        gc.network_manager.send_attack(enemy->entity_id);
        vids += (vids.empty() ? "" : ", ") + std::to_string(enemy->entity_id);
    }
    // The first in the list, which is not sorted by distance.
    if (!struck.empty()) own.bersaglio_volo = Ref<Node3D>(*struck[0]);
    log_line("[Attacco] colpo davanti (Spazio/pulsante): %d colpiti [%s]", struck.size(), vids);
}

std::vector<Entity*> AttackControl::_bersagli_davanti(const Player& own) const {
    constexpr float BESIDE = 0.5f;
    const Vec3 front = own.get_facing_vector();
    std::vector<Entity*> found = gc.world_manager->entities();
    std::erase_if(found, [&](const Entity* enemy) {
        const Vec3 way = levelled(enemy->position - own.position);
        const float length = glm::length(way);
        // Half a circle before him, whatever weapon he holds. If he faces (0, 0, 1), an enemy at
        // (2, 0, 0) gives a product of 0 and counts, one at (2, 0, -1) gives -1 and doesn't. At
        // (0.3, 0, -0.3) it is only 0.42 metres away and is struck even from behind.
        const bool reached = length <= BESIDE || (length <= AUTO_ATTACK_RANGE && glm::dot(front, way) >= 0);
        return !reached || !enemy->is_alive || !is_enemy(*enemy);
    });
    return found;
}

void AttackControl::_manda_combo(const Player& own) {
    // Without a motion for the blow there is no combo to tell.
    if (own.motion_colpo <= 0) return;
    const auto [x, y] = place_to_tell(own.position);
    gc.network_manager.send_combo(x, y, direction_to_tell(own.get_facing_vector()), own.motion_colpo);
}

// ---- State ----

void AttackControl::imposta_combo(bool accesa) {
    constexpr int LONGEST = 2;
    gc.combo_attiva = accesa;
    // Level 5 gives a chain of type 2, like level 2; switched off it is type 0 at any level.
    const int kind = accesa ? std::clamp(gc.skills[SKILL_COMBO].level, 0, LONGEST) : 0;
    if (Player* own = gc.player()) own->tipo_combo = kind;
    log_line("[Combo] abilita' Combo %s: catena di tipo %d", accesa ? "accesa" : "spenta", kind);
}

// Cuts whatever would make him go or strike on by himself: target, queued skill, following, walk,
// stick and held buttons. World, player, hunt and touch controls may each be absent.
void AttackControl::azzera_stato_pg() {
    gc.targets.forget();
    _auto_attack_timer = 0;
    gc.skill_use.forget_queued();
    gc.targets.stop_following();
    if (gc.auto_caccia) gc.auto_caccia->riancora();
    if (WorldManager* world = gc.world_manager) {
        world->click_moving = false;
        world->analog_move = {};
    }
    if (Player* own = gc.player()) own->velocity = {};
    if (gc.mobile_controls) gc.mobile_controls->rilascia_tutto();
    imposta_combo(false);
}
