/*
 * Makes the other actors move, stop, turn and act as the server tells, and takes in their changed
 * looks and speeds. Places come as the server's numbers and are converted before use; heights are
 * taken from the terrain where an actor is put down directly. Without a world the packets about
 * movement are dropped, and moves and motions of the player himself are ignored.
 */
#include "src/Packets/motion_packets.h"

#include <glm/geometric.hpp>

#include "src/Client/game_client.h"
#include "src/Packets/actor_packets.h"
#include "src/Packets/equipment.h"
#include "src/Services/logger.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

// FUNC_SKILL is a bit, with the skill's number in the bits below it: 133 is 128 + 5, skill 5.
constexpr u8 FUNC_MOB_SKILL = 4, FUNC_SKILL = 128;

// Measured from above, so a difference in height doesn't count.
float way_to(const Entity& actor, Vec2 place) { return glm::distance(from_above(actor.position), place); }

void log_move(GameClient& gc, const Move& p) {
    constexpr int SHOWN = 20;
    // Only the first 20 moves are logged, as the counter in gc goes up with each line.
    if (gc._move_debug_count >= SHOWN) return;
    const WorldManager& world = *gc.world_manager;
    const bool known = gc.world_manager->get_entity(p.vid) != nullptr;
    log_line(
        "[GC_MOVE #%d] func=%d vid=%d %s in_entities=%s x=%d y=%d dur=%d",
        ++gc._move_debug_count,
        p.function,
        p.vid,
        p.vid == world.player_id ? "(PLAYER)" : "",
        known ? "true" : "false",
        p.x,
        p.y,
        p.duration_ms
    );
}

// Who is still on his way gets there first.
void _azione_sul_posto(WorldManager& world, Entity& actor, const Move& p, std::function<void(Entity&)> action) {
    constexpr float THERE = 0.5f;
    const Vec2 place = place_as_told(p.x, p.y);
    // The action may run long after this call, so it holds a Ref, which is tested before use, and
    // copies of everything else. The turn is part of it, so that he faces the right way when he
    // acts and not while walking.
    const auto act = [whom = Ref(actor), turn = turn_as_told(5 * p.direction), action = std::move(action)] {
        if (!whom) return;
        whom->rotation = turn;
        action(*whom);
    };
    // Someone who can't walk is put on the spot at once, however far it is, and acts there.
    if (way_to(actor, place) >= THERE && actor.can_move()) {
        world.move_entity(actor.entity_id, place.x, place.y);
        actor.azione_dopo_arrivo = act;
        return;
    }
    actor.put_at({place.x, world.calcola_altezza_terreno(place.x, place.y), place.y});
    if (actor.is_moving) actor.stop_moving();
    act();
}

void _apply_entity_stop(WorldManager& world, Entity& actor, const Move& p) {
    constexpr float NEAR = 0.5f, FAR = 50;
    const Vec2 place = place_as_told(p.x, p.y);
    const float way = way_to(actor, place);
    // A gap of 3 is walked, which avoids a visible jump. At 0.3 the walk isn't worth it, and at 80
    // it would take too long, so both are placed directly.
    if (way > NEAR && way < FAR) {
        world.move_entity(p.vid, place.x, place.y);
    } else {
        actor.put_at({place.x, world.calcola_altezza_terreno(place.x, place.y), place.y});
        actor.stop_moving();
    }
    actor.rotation = turn_as_told(5 * p.direction);
}

}  // namespace

void _handle_move(GameClient& gc, const Move& p) {
    if (!gc.world_manager) return;
    log_move(gc, p);
    WorldManager& world = *gc.world_manager;
    // The player's own moves come back from the server too; with nullptr here they end at the next
    // check.
    Entity* actor = p.vid == world.player_id ? nullptr : world.get_entity(p.vid);
    if (!actor) return;

    const int argument = p.argument;
    // Takes what it needs by reference, which holds only within this call. The actions given to it
    // may wait for an arrival, so they copy their argument.
    const auto there = [&](auto action) { _azione_sul_posto(world, *actor, p, action); };
    // Must come before the switch: with the bit set the value matches no plain skill case and
    // would be taken for a walk.
    if (p.function & FUNC_SKILL)
        return there([skill = p.function & ~FUNC_SKILL](Entity& who) { who.play_skill_motion(skill); });
    switch (p.function) {
        case FUNC_WAIT: return _apply_entity_stop(world, *actor, p);
        case FUNC_ATTACK: return there([](Entity& who) { who.play_attack(); });
        case FUNC_COMBO:
            Logger::net("COMBO vid=%d motion=%d", p.vid, argument);
            return there([argument](Entity& who) { who.play_combo(argument); });
        case FUNC_MOB_SKILL: return there([argument](Entity& who) { who.play_mob_skill(argument); });
    }
    // Whatever has no case of its own is a walk, and the only one here that passes on the
    // duration.
    const Vec2 place = place_as_told(p.x, p.y);
    world.move_entity(p.vid, place.x, place.y, int(p.duration_ms));
}

void _handle_sync_position(GameClient& gc, const SyncPosition& p) {
    if (!gc.world_manager) return;
    for (const auto& [vid, x, y] : p.records()) {
        const Vec2 place = place_as_told(x, y);
        gc.world_manager->sync_entity_position(vid, place.x, place.y);
    }
}

void _handle_walk_mode(GameClient& gc, const WalkMode& p) {
    if (!gc.world_manager) return;
    // Mode 1 is running, any other value walking.
    if (Entity* actor = gc.world_manager->get_entity(p.vid)) actor->is_running = p.mode == 1;
}

void _handle_character_update(GameClient& gc, const CharacterUpdate& p) {
    constexpr u8 KILLER = 8, PARTY = 16;
    Actor* actor = get_visual_node(gc, p.vid);
    if (!actor) return;
    // Shorter packets carry no state; the flags are then left alone, while the equipment below is
    // applied either way.
    if (p.has_state()) {
        const PcStateRecord news = {
            .killer = (p.flags & KILLER) != 0,
            .party = (p.flags & PARTY) != 0,
            .guild = int(p.guild),
            .alignment = p.alignment,
            .pk = p.pk,
        };
        _stato_pc(gc, *actor, news);
    }
    _applica_equipaggiamento(gc, p.vid, {p.parts, p.mount});
    // The actor found need not be an Entity, and only an Entity has speeds to set.
    auto* other = dynamic_cast<Entity*>(actor);
    if (other && p.has_speeds()) other->aggiorna_velocita(p.move_speed, p.attack_speed);
}

void _handle_motion(GameClient& gc, const Motion& p) {
    Entity* actor = gc.world_manager ? gc.world_manager->get_entity(p.vid) : nullptr;
    if (actor && p.vid != gc.world_manager->player_id) actor->play_motion(p.motion);
}
