// What there is on the map besides actors: things on the ground. The time, and the way to another map.
#include "src/Client/Play/attack_control.h"
#include "src/Client/game_client.h"
#include "src/Client/server_commands.h"
#include "src/Packets/subjects.h"
#include "src/Services/audio_manager.h"
#include "src/Services/items.h"
#include "src/Services/logger.h"
#include "src/UI/Display/game_hud.h"
#include "src/World/Sky/day_night_cycle.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

// The bytes 9 to 12, between y and the VID, aren't read.
struct ItemGroundAdd : Packet<21> {
    u32 x = at(1);
    u32 y = at(5);
    u32 vid = at(13);
    u32 vnum = at(17);
};
void _handle_item_ground_add(GameClient& gc, const ItemGroundAdd& p) {
    const std::string name = item_name(int(p.vnum));
    // The packet's whole numbers are the server's; what is placed in the world uses the converted
    // ones, while the log below keeps those that were sent.
    const Vec2 place = place_as_told(p.x, p.y);
    if (WorldManager* world = gc.world_manager) {
        world->spawn_ground_item(p.vid, place.x, place.y, name, int(p.vnum));
        // The map's second axis is the third one here, and the height comes from the terrain: a
        // place (10, 20) on ground 3 high sounds at (10, 3, 20).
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
// Ownership is just logged; the item on the ground isn't changed by it.
void _handle_ownership(GameClient&, const Ownership& p) {
    Logger::item("Ground item %d belongs to VID=%d", p.item, p.owner);
}

struct ServerTime : Packet<5> {
    u32 seconds = at(1);
};
void _handle_time(GameClient& gc, const ServerTime& p) {
    log_line("[Time] server time %d", p.seconds);
    gc.server_clock.tell(p.seconds);
}

// Null without a world, or when the world has no such child, so callers have to test it.
DayNightCycle* time_of_day(const GameClient& gc) {
    return gc.world_manager ? gc.world_manager->child<DayNightCycle>() : nullptr;
}
const ServerCommand DAY_MODE = {"DayMode", 1, [](GameClient& gc, const ServerCommand::Words& words) {
                                    // "dark" makes it night, and any other word ends the night.
                                    if (auto* time = time_of_day(gc)) time->imposta_notte(words[1] == "dark");
                                }};

// The session goes on to the other map's server by itself.
struct Warp : Packet<15> {
    u32 x = at(1);
    u32 y = at(5);
    std::array<u8, 4> address = at(9);
    u16 port = at(13);
};
// Prepares the client for the other map: the attack state and the time of day are reset whether or
// not there is a HUD, which is why its test comes after them.
void _handle_warp(GameClient& gc, const Warp& p) {
    constexpr double CLOSES = 0.3, STAYS = 0.4, OPENS = 0.5;
    const auto [a, b, c, d] = p.address;
    log_line("WARP: pos=(%d,%d) addr=%d.%d.%d.%d port=%d", p.x, p.y, a, b, c, d, p.port);
    gc._attesa_primo_character = true;  // at once: later it would take somebody else for him
    gc.attacks.azzera_stato_pg();
    if (auto* time = time_of_day(gc)) time->reset_time();
    if (!gc.game_hud) return;
    gc.game_hud->fade_to_black(CLOSES);
    // Counted from the start of the closing: black is reached after 0.3, the opening starts at 0.4
    // and is done at about 0.9. With STAYS below CLOSES it would start before the screen is black.
    gc.game_hud->after(STAYS, [hud = gc.game_hud] { hud->fade_from_black(OPENS); });
}

}  // namespace

const PacketSubject WORLD = {
    {GC_ITEM_GROUND_ADD, _handle_item_ground_add},
    {GC_ITEM_GROUND_DEL, _handle_item_ground_del},
    {GC_OWNERSHIP, _handle_ownership},
    {GC_WARP, _handle_warp},
    {GC_TIME, _handle_time},
};
