// Actors appear in the world, are named, dressed and changed, and leave it. The first one with the VID of the player's
// own character tells where that stands.
#include <glm/geometric.hpp>

#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Client/made_windows.h"
#include "src/Guilds/guild_marks.h"
#include "src/Network/network_manager.h"
#include "src/Packets/actor_fields.h"
#include "src/Packets/subjects.h"
#include "src/Services/asset_registry.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Trade/cartello_mercatino.h"
#include "src/World/Actors/actor_notes.h"
#include "src/World/Actors/regole_nomi.h"
#include "src/World/Player/player.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

using namespace RegoleNomi;

// Bits of one byte, which may stand together: 9 is a dead killer.
enum Flags : u8 { DEAD = 1, WITH_EFFECT = 2, KILLER = 8, PARTY = 16 };

// The first mode that one hears of is the usual one, and no news.
void _stato_pc(GameClient& gc, Actor& nodo, const PcStateRecord& valori) {
    // Kept from before the merge for the comparison below: a first mode of 0 is silent, a later 2
    // is told.
    const std::optional<int> earlier_mode = nodo.stato_pc.pk;
    nodo.stato_pc.merge(valori);
    // The record made at an appearance brings no guild, so the marks are left alone then.
    if (valori.guild) gc.guild_marks.applica(nodo);
    const bool own = &nodo == gc.player();
    if (own && valori.pk && earlier_mode && earlier_mode != valori.pk) gc.targets.pk_cambiato(*valori.pk);
}

// ---- They appear ----

constexpr u64 AFFECT_SPAWN_BIT = 4;

// Asked before anything is spawned. Of type 5, race 29999 stays out and race 30000 comes in.
bool is_shown(const CharacterAdd& p) {
    constexpr int FIRST_SHOWN = 30000;  // of type 5
    return p.char_type != CT_WARP && p.char_type != 4 && p.char_type != CT_GOTO &&
           (p.char_type != 5 || p.race >= FIRST_SHOWN);
}

// An NPC to the server, but a player here. type_of, record_of and put_other all ask this, so that
// type, vnum and note agree.
bool is_companion(const CharacterAdd& p) { return p.char_type == CT_NPC && (p.race == 10 || p.race == 11); }

// The companions have to be sorted out before the switch, where CT_NPC would make them NPCs. A
// type that isn't listed counts as a monster.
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
    // Goes with the type PLAYER that type_of gives a companion: race 10 becomes 7, race 11 becomes
    // 3.
    record.vnum = is_companion(p) ? (p.race == 10 ? 7 : 3) : p.race;
    record.char_type = p.char_type;
    record.move_speed = p.move_speed;
    record.attack_speed = p.attack_speed;
    const auto* table = service<AssetRegistry>();
    // Without the registry, or for a player (CT_PC or 7), this is 0 and the record keeps its
    // default level.
    const int level = table && p.char_type != CT_PC && p.char_type != 7 ? table->get_livello_mob(p.race) : 0;
    if (level > 0) record.level = level;
    return record;
}

// Shared by the first placing and later corrections. The minimap takes the server's coordinates,
// the world the converted ones; the two mustn't be mixed.
void put_own_character(GameClient& gc, const CharacterAdd& p) {
    WorldManager& world = *gc.world_manager;
    const Vec2 place = place_as_told(p.x, p.y);
    world.set_player_position(place.x, place.y);
    if (Player* avatar = world.player_node) avatar->rotation = turn_as_told(p.direction);
    if (gc.game_hud) gc.game_hud->update_minimap_coords(int(p.x), int(p.y));
    gc._aggiorna_minimap(int(p.x), int(p.y));
}

// Runs for the first appearance only: it clears `_attesa_primo_character`, and once the own VID is
// known, the next packet with it goes to correct_own_character.
void welcome_own_character(GameClient& gc, const CharacterAdd& p) {
    gc._attesa_primo_character = false;
    gc._player_race = p.race;
    gc.world_manager->player_id = p.vid;
    put_own_character(gc, p);
    if (Player* avatar = gc.player()) avatar->set_player_data({.race = p.race});
    const Vec3 at = gc.world_manager->get_player_position();
    constexpr auto
        CAME = "[Player] PRIMO CHARACTER ADD = PLAYER! VID=%d race=%d server=(%d,%d) -> velmo=(%.1f, ?, %.1f)";
    log_line(CAME, p.vid, p.race, p.x, p.y, at.x, at.z);
}

// A later appearance of the own character is the server's word on where he stands. Up to 3 units
// of the world's own measure it is ignored, so that small differences don't pull him back.
void correct_own_character(GameClient& gc, const CharacterAdd& p) {
    constexpr float TOLERANCE = 3;
    WorldManager& world = *gc.world_manager;
    const Vec3 at = world.get_player_position();
    const Vec2 place = place_as_told(p.x, p.y);
    if (!world.player_node || glm::distance(from_above(at), place) <= TOLERANCE) return;
    log_line("[Player] riposizionato dal server: (%.1f, %.1f) -> (%.1f, %.1f)", at.x, at.z, place.x, place.y);
    // Walk, target and neighbours belong to the old place, so they are given up before he is put
    // in the new one.
    world.click_moving = false;
    gc.targets.forget();  // he may come back with the others, but far away
    world.clear_all_entities();
    put_own_character(gc, p);
}

void put_other(GameClient& gc, const CharacterAdd& p) {
    const Vec2 place = place_as_told(p.x, p.y);
    gc.world_manager->spawn_entity(p.vid, place.x, place.y, record_of(p));
    Entity* actor = gc.other(p.vid);
    // The spawn may have left no actor, and all that follows needs one.
    if (!actor) return;
    actor->rotation = turn_as_told(p.direction);
    // Both are handed over even when false, since an actor that comes again may have lost them.
    _stato_pc(gc, *actor, {.killer = (p.flags & KILLER) != 0, .party = (p.flags & PARTY) != 0});
    if (is_companion(p)) actor->notes.set(BuffCompanion());
    // The bit alone sets the note; only together with flag 2 is the effect also shown at once.
    // Flag 2 without the bit does nothing.
    if (p.affects & AFFECT_SPAWN_BIT) {
        actor->notes.set(AppearedWithEffect());
        if (p.flags & WITH_EFFECT) gc.effect_on_actor.emit(p.vid, effects::APPEARING);
    }
    if (p.flags & DEAD) actor->fine_morte();
}

void _handle_character_add(GameClient& gc, const CharacterAdd& p) {
    // Nothing is kept for later: an appearance before the world exists or the game has begun is
    // passed over.
    if (!is_shown(p) || !gc.world_manager || !gc.is_in_game) return;
    if (gc.network_manager.log_dettagliato)
        log_line("Character add: VID=%d type=%d vnum=%d pos=(%d,%d)", p.vid, p.char_type, p.race, p.x, p.y);
    // Somebody else's may come first.
    const bool known = gc.game_manager.player_id != 0;
    // Once the own VID is known, it alone decides. Before that, the first CT_PC is taken for the
    // player while he is awaited; after the welcome, other players go to put_other.
    const bool own = known ? gc.is_own(p.vid) : gc._attesa_primo_character && p.char_type == CT_PC;
    if (!own) put_other(gc, p);
    else if (gc._attesa_primo_character) welcome_own_character(gc, p);
    else correct_own_character(gc, p);

    // For the own character and others alike. The signal comes after `affects`, so that listeners
    // read the new value.
    if (Actor* actor = gc.actor(p.vid)) {
        actor->affects = p.affects;
        actor->looks_changed.emit();
    }
}

// ---- Who they are, and how they look ----

// As they lie in packets, where the mount stands apart.
EquipmentParts worn(const std::array<u32, 6>& parts, u32 mount) {
    // Uses slots 0, 1, 3 and 4 of the six and passes over 2 and 5. The mount is a separate
    // argument because each packet keeps it at another offset.
    return {int(parts[0]), int(parts[1]), int(parts[3]), int(parts[4]), int(mount)};
}

void _applica_equipaggiamento(GameClient& gc, u32 vid, EquipmentParts parts) {
    log_line(
        "[Equip] VID=%d%s | armatura=%d arma=%d capelli=%d sash=%d cavalcatura=%d",
        vid,
        gc.is_own(vid) ? " (PLAYER)" : "",
        parts.body,
        parts.weapon,
        parts.hair,
        parts.sash,
        parts.mount
    );
    // Callers must have found the actor already; the lookup isn't checked again.
    Actor& actor = *gc.actor(vid);
    // With 0 in the packet and 5 worn, 5 goes on to `wear`.
    if (parts.hair <= 0) parts.hair = actor.worn.hair;  // he keeps his own
    actor.wear(parts);
}

// By type and vnum, nome_da_pacchetto decides whether the packet's name may replace the first one;
// an empty name is ignored. The label holds its own text and has to change along with the field.
void name(Entity& actor, const CharAdditionalInfo& p) {
    const int usual_type = actor.entity_type == EntityType::PLAYER ? CT_PC : CT_NPC;
    // Below 0 the server's type isn't known, and the one guessed from the kind of entity is used.
    const int char_type = actor.char_type_server >= 0 ? actor.char_type_server : usual_type;
    if (!p.name.empty() && nome_da_pacchetto(char_type, actor.entity_vnum)) {
        actor.entity_name = p.name;
        if (actor.name_label) actor.name_label->text = p.name;
    }
    if (p.has_level()) {
        actor.level = int(p.level);
        // Comes after the level, so that the scale is applied with the new one.
        if (char_type == CT_PET) actor.applica_scala_client();
    }
}

void _handle_char_additional_info(GameClient& gc, const CharAdditionalInfo& p) {
    Actor* actor = gc.actor(p.vid);
    if (!actor) return;
    // `pk`, the last of these fields, ends at byte 70. A packet of 63 bytes brings a level but no
    // state, and what is known stays.
    if (p.has_state())
        _stato_pc(gc, *actor, {.guild = int(p.guild), .alignment = p.alignment, .pk = p.pk, .empire = p.empire});
    if (auto* other = dynamic_cast<Entity*>(actor)) {
        name(*other, p);
    } else if (auto* own = dynamic_cast<Player*>(actor)) {
        // Starts from the race kept at the welcome, as the packet has none; an empty name is left
        // out.
        AvatarData data = {.race = gc._player_race};
        if (!p.name.empty()) data.name = p.name;
        own->set_player_data(data);
    }
    const EquipmentParts parts = worn(p.parts, p.mount);
    // A packet without parts is no order to undress.
    if (parts.any()) _applica_equipaggiamento(gc, p.vid, parts);
    if (p.has_shining()) actor->shining = p.shining;
    actor->looks_changed.emit();
}

// Only the VID and the six parts are certain, in the first 29 bytes. Each check asks whether the
// packet reaches the end of its fields: the speeds end at 32, the affects at 41, the mode at 52
// and the shining at 68. Fields behind a check mustn't be used without it.
struct CharacterUpdate : Packet<29> {  // opcodes 19 and 117
    u32 vid = at(1);
    // The six parts fill bytes 5 to 28; the mount lies apart, at 52 to 55.
    EquipmentParts parts = worn(at(5), at(52).from_length(56));
    u16 move_speed = at(29);
    u8 attack_speed = at(31);
    u8 flags = at(32);
    u64 affects = at(33);
    u32 guild = at(41);
    i16 alignment = at(45);
    u8 pk = at(51);
    std::array<u32, 3> shining = at(56);
    bool has_speeds() const { return length() >= 32; }
    bool has_affects() const { return length() >= 41; }
    bool has_state() const { return length() >= 52; }
    bool has_shining() const { return length() >= 68; }
};

void _handle_character_update(GameClient& gc, const CharacterUpdate& p) {
    Actor* actor = gc.actor(p.vid);
    if (!actor) return;
    // The flags lie at 32 already, but they are merged only together with the rest of the state,
    // from 52 bytes on.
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
    // Unlike the additional info, an update isn't tested for parts first: zeros go on to `wear`
    // too, except for the hair.
    _applica_equipaggiamento(gc, p.vid, p.parts);
    if (p.has_affects()) actor->affects = p.affects;
    if (p.has_shining()) actor->shining = p.shining;
    // Told once, when equipment, affects and shining are all in place.
    actor->looks_changed.emit();
    Entity* other = gc.other(p.vid);
    // Speeds are passed on to other actors only, and only if the packet is long enough to hold
    // them.
    if (other && p.has_speeds()) other->aggiorna_velocita(p.move_speed, p.attack_speed);
}

struct OfflineShopSign : Packet<51> {
    u32 vid = at(1);
    std::string sign = line(5, 46);  // may begin with the digit of its style
};
void _handle_offline_shop_sign(GameClient& gc, const OfflineShopSign& p) {
    const ShopSign sign = ShopSign::read(p.sign);
    log_line("[OfflineShop] VID=%d stile=%d sign='%s'", p.vid, sign.style, sign.text);
    Entity* actor = gc.other(p.vid);
    if (!actor) return;
    // Set for an empty sign as well, so that the note follows the latest packet.
    actor->notes.set(sign);
    CartelloMercatino& signs = window(gc, gc.shop_signs);
    // An empty text takes the sign down.
    if (sign.text.empty()) return signs.nascondi(p.vid);
    // A sign needs its actor in sight, even if he was hidden before.
    actor->visible = true;
    signs.mostra(*actor, sign.style, sign.text);
    constexpr float ABOVE_SIGN = 2.8f;  // there one reads whose shop it is, whatever he calls it
    if (actor->name_label) actor->name_label->position.y = ABOVE_SIGN;
}

// ---- They leave ----

void _handle_character_del(GameClient& gc, const CharacterDel& p) {
    if (WorldManager* world = gc.world_manager) {
        // The own character is taken away at once, while others fade out.
        if (gc.is_own(p.vid)) world->remove_entity(p.vid);
        else world->remove_entity_fade(p.vid);
    }
    // Compared by VID and outside the test for a world, so the target is dropped even when there
    // was no actor to remove.
    if (gc._target_entity_id == p.vid) gc.targets.forget();
}

// ---- Riding ----

struct Mounting : Packet<17> {
    u32 vid = at(1);
    u32 mount = at(5);  // 0: it dismounts
};
void _handle_mount(GameClient& gc, const Mounting& p) {
    Logger::net("GC_MOUNT vid=%d mount_vnum=%d", p.vid, p.mount);
    // Reaches other actors only; for the player's own character this packet is just logged.
    if (Entity* rider = gc.other(p.vid)) rider->equip_mount(int(p.mount));
}

}  // namespace

// The only name here outside the unnamed namespace, and so the way in to all the handlers.
// Appearing and updating have two opcodes each that share a handler, so both must keep to the same
// layout.
const PacketSubject ACTORS = {
    {GC_CHARACTER_ADD, _handle_character_add},
    {GC_CHARACTER_DEL, _handle_character_del},
    {GC_CHARACTER_UPDATE, _handle_character_update},
    {GC_OFFLINE_SHOP_SIGN, _handle_offline_shop_sign},
    {GC_MOUNT, _handle_mount},
    {GC_CHARACTER_UPDATE2, _handle_character_update},
    {GC_CHARACTER_ADD2, _handle_character_add},
    {GC_CHAR_ADDITIONAL_INFO, _handle_char_additional_info},
};
