/*
 * Turns packets about actors into changes of the world. An appearance is either the player's own
 * character, who is placed once and afterwards only corrected, or somebody else, who is spawned
 * from a record; name, level, state and equipment come in a packet of their own and go to the
 * actor found by its VID. Two ids matter here: the one in `game_manager`, which may still be 0,
 * and the one in `world_manager`, which is set when the own character is welcomed.
 */
#include "src/Packets/actor_packets.h"

#include <glm/geometric.hpp>

#include "src/Client/game_client.h"
#include "src/Client/targeting.h"
#include "src/Packets/equipment.h"
#include "src/Services/asset_registry.h"
#include "src/UI/Display/game_hud.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

using namespace RegoleNomi;

enum Flags : u8 { DEAD = 1, WITH_EFFECT = 2, KILLER = 8, PARTY = 16 };
constexpr u32 AFFECT_SPAWN_BIT = 4;

// Types 4, CT_WARP and CT_GOTO are left out whatever their race; type 5 comes in from race 30000
// on, so 29999 is dropped.
bool is_shown(const CharacterAdd& p) {
    constexpr int FIRST_SHOWN = 30000;  // of type 5
    return p.char_type != CT_WARP && p.char_type != 4 && p.char_type != CT_GOTO &&
           (p.char_type != 5 || p.race >= FIRST_SHOWN);
}

bool is_companion(const CharacterAdd& p) { return p.char_type == CT_NPC && (p.race == 10 || p.race == 11); }

EntityType type_of(const CharacterAdd& p) {
    if (is_companion(p)) return EntityType::PLAYER;
    switch (p.char_type) {
        case CT_NPC:
        case 5:
        case 8:
        case CT_PET: return EntityType::NPC;
        case CT_PC:
        case 7: return EntityType::PLAYER;
        default: return EntityType::MONSTER;
    }
}

EntitySpawnRecord record_of(const CharacterAdd& p) {
    EntitySpawnRecord record;
    record.name = nome_iniziale(p.char_type, p.race);
    record.type = type_of(p);
    // A companion is spawned as a PLAYER, so its race can't serve as the vnum: 10 becomes 7, and
    // 11 becomes 3.
    record.vnum = is_companion(p) ? (p.race == 10 ? 7 : 3) : p.race;
    record.char_type = p.char_type;
    record.move_speed = p.move_speed;
    record.attack_speed = p.attack_speed;
    const auto* table = service<AssetRegistry>();
    // Only non-players are looked up in the table; a level of 0 isn't put into the record.
    const int level = table && p.char_type != CT_PC && p.char_type != 7 ? table->get_livello_mob(p.race) : 0;
    if (level > 0) record.level = level;
    return record;
}

// ---- The player's own character ----

void put_own_character(GameClient& gc, const CharacterAdd& p) {
    WorldManager& world = *gc.world_manager;
    const Vec2 place = place_as_told(p.x, p.y);
    world.set_player_position(place.x, place.y);
    if (Player* avatar = world.player_node) avatar->rotation = turn_as_told(p.direction);
    if (gc.game_hud) gc.game_hud->update_minimap_coords(int(p.x), int(p.y));
    gc._aggiorna_minimap(int(p.x), int(p.y));
}

void welcome_own_character(GameClient& gc, const CharacterAdd& p) {
    gc._attesa_primo_character = false;
    gc._player_race = p.race;
    // From now on an appearance with this VID is a correction and not a new actor.
    gc.world_manager->player_id = p.vid;
    put_own_character(gc, p);
    if (Player* avatar = gc.world_manager->player_node) avatar->set_player_data({.race = p.race});
    const Vec3 at = gc.world_manager->get_player_position();
    log_line("[Player] VID=%d race=%d server=(%d,%d) -> (%.1f, %.1f, %.1f)", p.vid, p.race, p.x, p.y, at.x, at.y, at.z);
}

void correct_own_character(GameClient& gc, const CharacterAdd& p) {
    constexpr float TOLERANCE = 3;
    WorldManager& world = *gc.world_manager;
    const Vec3 at = world.get_player_position();
    const Vec2 place = place_as_told(p.x, p.y);
    // Small differences are left alone, so that he doesn't jump: 2.5 away changes nothing, 3.5
    // moves him.
    if (!world.player_node || glm::distance(from_above(at), place) <= TOLERANCE) return;
    log_line("[Player] riposizionato dal server: (%.1f, %.1f) -> (%.1f, %.1f)", at.x, at.z, place.x, place.y);
    // The goal that was clicked belongs to the old place.
    world.click_moving = false;
    world.clear_all_entities();
    put_own_character(gc, p);
}

}  // namespace

Actor* get_visual_node(GameClient& gc, u32 vid) {
    WorldManager* world = gc.world_manager;
    if (!world) return nullptr;
    // 0 means that the own VID isn't known yet, so it mustn't match.
    if (vid != 0 && vid == gc.game_manager.player_id) return world->player_node;
    return world->get_entity(vid);
}

// The first mode that one hears of is the usual one, and no news.
void _stato_pc(GameClient& gc, Actor& nodo, const PcStateRecord& valori) {
    // Read before the merge, which may overwrite it.
    const std::optional<int> earlier = nodo.stato_pc.pk;
    nodo.stato_pc.merge(valori);
    const bool own = &nodo == gc.player();
    if (own && valori.pk && earlier && *earlier != *valori.pk) gc.targets.pk_cambiato(*valori.pk);
}

void _handle_character_add(GameClient& gc, const CharacterAdd& p) {
    if (!is_shown(p) || !gc.world_manager || !gc.is_in_game) return;
    WorldManager& world = *gc.world_manager;

    // Somebody else's may come first.
    const u32 own_vid = gc.game_manager.player_id;
    // While the own VID is unknown, a player character has to do: the first CT_PC to appear is
    // taken for the player's.
    const bool own = own_vid == 0 ? p.char_type == CT_PC : p.vid == own_vid;
    // Once he has been welcomed, other players fall through to the spawn below, even while the own
    // VID is still 0.
    if (gc._attesa_primo_character && own) return welcome_own_character(gc, p);
    if (p.vid != 0 && p.vid == world.player_id) return correct_own_character(gc, p);

    const Vec2 place = place_as_told(p.x, p.y);
    world.spawn_entity(p.vid, place.x, place.y, record_of(p));
    Entity* actor = world.get_entity(p.vid);
    // All that follows needs the actor, so an appearance that left none ends here.
    if (!actor) return;
    actor->rotation = turn_as_told(p.direction);
    _stato_pc(gc, *actor, {.killer = (p.flags & KILLER) != 0, .party = (p.flags & PARTY) != 0});
    if (is_companion(p)) actor->notes.set(BuffCompanion());
    if (p.affects & AFFECT_SPAWN_BIT) actor->notes.set(AppearedWithEffect());
    if (p.flags & DEAD) actor->fine_morte();
}

void _handle_char_additional_info(GameClient& gc, const CharAdditionalInfo& p) {
    Actor* actor = get_visual_node(gc, p.vid);
    if (!actor) return;
    // A shorter packet ends before `pk`, and merging its state would spoil what is already known.
    if (p.has_state())
        _stato_pc(gc, *actor, {.guild = int(p.guild), .alignment = p.alignment, .pk = p.pk, .empire = p.empire});

    if (auto* other = dynamic_cast<Entity*>(actor)) {
        const int usual_type = other->entity_type == EntityType::PLAYER ? CT_PC : CT_NPC;
        // Below 0 the server's type isn't known, and the usual one stands in: CT_PC for a PLAYER,
        // CT_NPC for all others.
        const int char_type = other->char_type_server >= 0 ? other->char_type_server : usual_type;
        if (!p.name.empty() && nome_da_pacchetto(char_type, other->entity_vnum)) {
            other->entity_name = p.name;
            if (other->name_label) other->name_label->text = p.name;
        }
        if (p.has_level()) {
            other->level = int(p.level);
            // The scale is applied after the new level is in place.
            if (char_type == CT_PET) other->applica_scala_client();
        }
    } else if (auto* own = dynamic_cast<Player*>(actor)) {
        // This packet doesn't carry the race, so the one kept at the welcome goes along.
        PlayerData data = {.race = gc._player_race};
        if (!p.name.empty()) data.name = p.name;
        own->set_player_data(data);
    }
    const EquipmentParts parts(p.parts, p.mount);
    // Without any part nothing is put on, and what he wears stays.
    if (parts.any()) _applica_equipaggiamento(gc, p.vid, parts);
}

void _handle_character_del(GameClient& gc, const CharacterDel& p) {
    if (WorldManager* world = gc.world_manager) {
        // The own character goes at once, others fade out.
        if (p.vid == gc.game_manager.player_id) world->remove_entity(p.vid);
        else world->remove_entity_fade(p.vid);
    }
    // Otherwise the target would stay on an actor that is gone.
    if (gc._target_entity_id == p.vid) gc.targets.forget();
}
