// Others walk and strike. The player's own character moves by himself; the server only corrects him.
#include <glm/geometric.hpp>

#include "src/Client/game_client.h"
#include "src/Network/movement_packets.h"
#include "src/Packets/actor_fields.h"
#include "src/Packets/subjects.h"
#include "src/Services/logger.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

// A player's skill is a flag bit with the motion below it, while a monster's skill is a plain
// value whose number travels in argument. _handle_move therefore tests the bit first and switches
// on the rest.
constexpr u8 FUNC_MOB_SKILL = 4, FUNC_SKILL = 128;

// Measured on the ground alone, since the server tells x and y but no height.
float way_to(const Entity& actor, Vec2 place) { return glm::distance(from_above(actor.position), place); }

// Called before the actor is looked up, so moves of unknown characters are logged as well. The
// count lives in gc and stops the log after 20 lines.
void log_move(GameClient& gc, const Move& p) {
    constexpr int SHOWN = 20;
    if (gc._move_debug_count >= SHOWN) return;
    const bool known = gc.other(p.vid) != nullptr;
    log_line(
        "[GC_MOVE #%d] func=%d vid=%d %s in_entities=%s x=%d y=%d dur=%d",
        ++gc._move_debug_count,
        p.function,
        p.vid,
        gc.is_own(p.vid) ? "(PLAYER)" : "",
        known ? "true" : "false",
        p.x,
        p.y,
        p.duration_ms
    );
}

// Who is still on his way gets there first.
void _azione_sul_posto(WorldManager& world, Entity& actor, const Move& p, std::function<void(Entity&)> action) {
    // Nearer than this he acts at once. One who is farther but cannot move is put on the place,
    // however far it is, and acts there.
    constexpr float THERE = 0.5f;
    const Vec2 place = place_as_told(p.x, p.y);
    // This may run long after the packet is gone, so it copies the turn and the action, and holds
    // the actor by a Ref that is tested before use. A direction of 18 gives 90 degrees.
    const auto act = [whom = Ref(actor), turn = turn_as_told(5 * p.direction), action = std::move(action)] {
        if (!whom) return;
        whom->rotation = turn;
        action(*whom);
    };
    // There is one slot for what follows the arrival: a new action replaces one that has not run
    // yet.
    if (way_to(actor, place) >= THERE && actor.can_move()) {
        world.move_entity(actor.entity_id, place.x, place.y);
        actor.azione_dopo_arrivo = act;
        return;
    }
    actor.put_at({place.x, world.calcola_altezza_terreno(place.x, place.y), place.y});
    if (actor.is_moving) actor.stop_moving();
    act();
}

// Between 0.5 and 50 away he walks the rest: 3 does, while 0.2 and 80 put him there directly. His
// turn is set at once in either case, whereas _azione_sul_posto leaves it until he arrives.
void _apply_entity_stop(WorldManager& world, Entity& actor, const Move& p) {
    constexpr float NEAR = 0.5f, FAR = 50;
    const Vec2 place = place_as_told(p.x, p.y);
    const float way = way_to(actor, place);
    if (way > NEAR && way < FAR) {
        world.move_entity(p.vid, place.x, place.y);
    } else {
        actor.put_at({place.x, world.calcola_altezza_terreno(place.x, place.y), place.y});
        actor.stop_moving();
    }
    actor.rotation = turn_as_told(5 * p.direction);
}

void _handle_move(GameClient& gc, const Move& p) {
    if (!gc.world_manager) return;
    log_move(gc, p);
    WorldManager& world = *gc.world_manager;
    Entity* actor = gc.other(p.vid);
    if (!actor) return;

    // The lambdas below take this by value, because they may run after p is gone.
    const int argument = p.argument;
    const auto there = [&](auto action) { _azione_sul_posto(world, *actor, p, action); };
    // 130 & ~128 leaves motion 2. No case of the switch covers such values, so this must come
    // before it.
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
    // Any other function is a plain walk. Only here does the server's duration go along.
    const Vec2 place = place_as_told(p.x, p.y);
    world.move_entity(p.vid, place.x, place.y, int(p.duration_ms));
}

struct SyncPosition : Packet<3> {
    struct Place : Packet<12> {
        u32 vid = at(0);
        u32 x = at(4);
        u32 y = at(8);
    };
    // The records begin behind three bytes and take 12 each, so 27 bytes hold two.
    std::vector<Place> places = pieces<Place>(3);
};
void _handle_sync_position(GameClient& gc, const SyncPosition& p) {
    if (!gc.world_manager) return;
    // No vid is looked up here, unlike in the other handlers: the player's own is passed on too.
    for (const SyncPosition::Place& told : p.places) {
        const Vec2 place = place_as_told(told.x, told.y);
        gc.world_manager->sync_entity_position(told.vid, place.x, place.y);
    }
}

struct WalkMode : Packet<6> {
    u32 vid = at(1);
    u8 mode = at(5);  // 1: it runs
};
void _handle_walk_mode(GameClient& gc, const WalkMode& p) {
    // Every mode but 1 makes him walk.
    if (Entity* actor = gc.other(p.vid)) actor->is_running = p.mode == 1;
}

struct ChangeSpeed : Packet<7> {
    u32 vid = at(1);
    u8 move_speed = at(5);
    u8 attack_speed = at(6);
};
void _handle_change_speed(GameClient& gc, const ChangeSpeed& p) {
    Entity* actor = gc.other(p.vid);
    if (!actor) return;
    actor->server_move_speed = p.move_speed;
    actor->server_attack_speed = p.attack_speed;
}

struct Motion : Packet<11> {
    u32 vid = at(1);
    u32 victim = at(5);
    u16 motion = at(9);  // see Entity::play_motion
};
void _handle_motion(GameClient& gc, const Motion& p) {
    if (Entity* actor = gc.other(p.vid)) actor->play_motion(p.motion);
}

}  // namespace

// A handler above has no effect until it has a row here.
const PacketSubject MOTIONS = {
    {GC_MOVE, _handle_move},
    {GC_SYNC_POSITION, _handle_sync_position},
    {GC_CHANGE_SPEED, _handle_change_speed},
    {GC_MOTION, _handle_motion},
    {GC_WALK_MODE, _handle_walk_mode},
};
