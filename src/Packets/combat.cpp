// Blows that hit, and what comes of them.
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Packets/actor_fields.h"
#include "src/Packets/subjects.h"
#include "src/Services/logger.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Actors/numero_danno.h"
#include "src/World/world_manager.h"

namespace {

struct Stun : Packet<5> {
    u32 vid = at(1);
};
// Without a world the effect is left out as well.
void _handle_stun(GameClient& gc, const Stun& p) {
    log_line("[Combat] STUN VID=%d", p.vid);
    if (!gc.world_manager) return;
    gc.world_manager->entity_stun(p.vid);
    gc.effect_on_actor.emit(p.vid, effects::STUNNED);
}

struct Dead : Packet<5> {
    u32 vid = at(1);
    BytesView restart_delays = bytes(5, 3);  // seconds until he may rise here, in town, and does so by himself
};
void _handle_dead(GameClient& gc, const Dead& p) {
    log_line("[Combat] DEAD VID=%d", p.vid);
    if (Actor* actor = gc.actor(p.vid)) {
        if (actor->notes.get<AppearedWithEffect>()) gc.effect_on_actor.emit(p.vid, effects::DISAPPEARING);
        gc.world_manager->entity_dead(p.vid);
        // The affects are cleared before looks_changed is told, so that whoever listens finds them
        // already gone.
        actor->affects = 0;
        actor->looks_changed.emit();
    }
    // This stands outside the block above on purpose: the fight ends, and the player learns of his
    // own death, even when no actor with that vid is found.
    if (gc._target_entity_id == p.vid) gc.targets.end_fight();
    if (gc.is_own(p.vid)) gc.character_died.emit({p.restart_delays.begin(), p.restart_delays.end()});
}

// Who dodges takes no harm, whatever else is said.
DamageType kind_of(const DamageInfo& p) {
    // The order decides when several flags are set. Dodge with critical is a MISS, critical with
    // poison is CRITICAL, and poison shows only without the others.
    if (p.flags & (DAMAGE_DODGE | DAMAGE_BLOCK)) return DamageType::MISS;
    if (p.flags & DAMAGE_CRITICAL) return DamageType::CRITICAL;
    return p.flags & DAMAGE_POISON ? DamageType::POISON : DamageType::PHYSICAL;
}

void _handle_damage_info(GameClient& gc, const DamageInfo& p) {
    Logger::net("DAMAGE VID=%d flag=%d damage=%d", p.vid, p.flags, p.amount);
    Actor* struck = gc.actor(p.vid);
    // Blows on somebody who isn't there are only logged. Further down world_manager is used
    // without a test, because an actor has been found.
    if (!struck) return;
    gc.world_manager->entity_damage(p.vid, p.amount, p.flags, int(kind_of(p)));
    const StruckActor who = {.is_player = gc.is_own(p.vid), .is_target = gc._target_entity_id == p.vid};
    // The number above the head depends on mostra_danni; the damage itself has been passed on
    // either way.
    if (mostra_danni()) numero_danno(*struck, p.amount, p.flags, who);
    // Comes after entity_damage, so the target display gets the actor as the blow left him.
    const Entity* actor = gc.other(p.vid);
    if (actor && who.is_target) gc.targets.show(*actor);
}

}  // namespace

// Ties each opcode to its handler; a handler that isn't listed here gets no packets.
const PacketSubject COMBAT = {
    {GC_STUN, _handle_stun},
    {GC_DEAD, _handle_dead},
    {GC_DAMAGE_INFO, _handle_damage_info},
};
