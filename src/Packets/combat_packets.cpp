/*
 * Turns packets about stuns, deaths, blows and shop signs into changes of the world's entities,
 * and then into signals and calls for the target window, the damage numbers and the effects. Each
 * handler logs before it looks for the world, so a packet that comes without one still shows in
 * the log.
 */
#include "src/Packets/combat_packets.h"

#include "src/Client/game_client.h"
#include "src/Client/targeting.h"
#include "src/Packets/actor_packets.h"
#include "src/Services/logger.h"
#include "src/World/Actors/numero_danno.h"
#include "src/World/world_manager.h"

namespace {

// Who dodges takes no harm, whatever else is said.
DamageType kind_of(const DamageInfo& p) {
    // The order settles mixed flags: a blow marked both blocked and critical is a MISS, and a
    // critical one with poison is CRITICAL. With none of these flags it is PHYSICAL.
    if (p.flags & (DAMAGE_DODGE | DAMAGE_BLOCK)) return DamageType::MISS;
    if (p.flags & DAMAGE_CRITICAL) return DamageType::CRITICAL;
    return p.flags & DAMAGE_POISON ? DamageType::POISON : DamageType::PHYSICAL;
}

}  // namespace

void _handle_stun(GameClient& gc, const Stun& p) {
    log_line("[Combat] STUN VID=%d", p.vid);
    if (!gc.world_manager) return;
    gc.world_manager->entity_stun(p.vid);
    gc.effect_on_actor.emit(p.vid, effects::STUNNED);
}

void _handle_dead(GameClient& gc, const Dead& p) {
    log_line("[Combat] DEAD VID=%d", p.vid);
    if (WorldManager* world = gc.world_manager) {
        const Entity* actor = world->get_entity(p.vid);
        if (actor && actor->notes.get<AppearedWithEffect>()) gc.effect_on_actor.emit(p.vid, effects::DISAPPEARING);
        world->entity_dead(p.vid);
    }
    // This and the next line stand outside the world check, so the target is dropped and the
    // player's own death is announced even without a world.
    if (gc._target_entity_id == p.vid) gc.targets.forget();
    if (p.vid == gc.game_manager.player_id) gc.character_died.emit({p.restart_delays.begin(), p.restart_delays.end()});
}

void _handle_damage_info(GameClient& gc, const DamageInfo& p) {
    Logger::net("DAMAGE VID=%d flag=%d damage=%d", p.vid, p.flags, p.amount);
    WorldManager* world = gc.world_manager;
    if (!world) return;
    world->entity_damage(p.vid, p.amount, p.flags, int(kind_of(p)));
    const StruckActor who = {.is_player = p.vid == world->player_id, .is_target = gc._target_entity_id == p.vid};
    if (Actor* struck = get_visual_node(gc, p.vid); struck && mostra_danni())
        numero_danno(*struck, p.amount, p.flags, who);
    // Looked up after entity_damage has run, so the target window is shown the entity as the blow
    // left it.
    const Entity* actor = world->get_entity(p.vid);
    if (actor && who.is_target) gc.targets.show(*actor);
}

void _handle_offline_shop_sign(GameClient& gc, const OfflineShopSign& p) {
    // The bool serves as the offset in substr: "3Pane" gives style 3 and text "Pane", while "Pane"
    // gives style 0 and keeps its first letter.
    const bool styled = !p.sign.empty() && p.sign[0] >= '0' && p.sign[0] <= '9';
    const ShopSign sign = {.style = styled ? p.sign[0] - '0' : 0, .text = p.sign.substr(styled)};
    log_line("[OfflineShop] VID=%d stile=%d sign='%s'", p.vid, sign.style, sign.text);
    Entity* actor = gc.world_manager ? gc.world_manager->get_entity(p.vid) : nullptr;
    if (!actor) return;
    actor->notes.set(sign);
    // An empty sign is still noted on the actor, but leaves its visibility as it was.
    if (!sign.text.empty()) actor->visible = true;
}
