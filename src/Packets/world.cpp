// What there is on the map besides actors: things on the ground. And the time.
#include "src/Client/game_client.h"
#include "src/Packets/subjects.h"
#include "src/Services/audio_manager.h"
#include "src/Services/items.h"
#include "src/Services/logger.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

struct ItemGroundAdd : Packet<21> {
    u32 x = at(1);
    u32 y = at(5);
    u32 vid = at(13);
    u32 vnum = at(17);
};
void _handle_item_ground_add(GameClient& gc, const ItemGroundAdd& p) {
    const std::string name = item_name(int(p.vnum));
    const Vec2 place = place_as_told(p.x, p.y);
    if (WorldManager* world = gc.world_manager) {
        world->spawn_ground_item(p.vid, place.x, place.y, name, int(p.vnum));
        const Vec3 at = {place.x, world->calcola_altezza_terreno(place.x, place.y), place.y};
        if (auto* audio = service<AudioManager>()) audio->suona_oggetto_terra(int(p.vnum), at, "oggetto_a_terra");
    }
    Logger::item("Ground item add: %s VID=%d VNUM=%d pos=(%d,%d)", name, p.vid, p.vnum, p.x, p.y);
}

struct ItemGroundDel : Packet<5> {
    u32 vid = at(1);
};
void _handle_item_ground_del(GameClient& gc, const ItemGroundDel& p) {
    if (gc.world_manager) gc.world_manager->remove_ground_item(p.vid);
}

struct Ownership : Packet<9> {  // for a while only he may take it
    u32 owner = at(1);
    u32 item = at(5);
};
void _handle_ownership(GameClient&, const Ownership& p) {
    Logger::item("Ground item %d belongs to VID=%d", p.item, p.owner);
}

struct ServerTime : Packet<5> {
    u32 seconds = at(1);
};
void _handle_time(GameClient&, const ServerTime& p) { log_line("[Time] server time %d", p.seconds); }

}  // namespace

const PacketSubject WORLD = {
    {26, _handle_item_ground_add},
    {27, _handle_item_ground_del},
    {62, _handle_ownership},
    {106, _handle_time},
};
