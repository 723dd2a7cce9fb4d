/*
 * Builds the world of the game screen part by part, and later swaps the map inside it.
 * _create_game_world() fills a detached WorldManager with air, ground, water, objects and player,
 * then hangs it below the game client and connects its signals. change_map() removes what belongs
 * to the old map and asks for the new terrain; _on_map_terrain_ready() puts the rest in place when
 * that arrives. Both ways work on the map manager's current map, and `_coming` decides which late
 * answer still counts.
 */
#include "src/Client/Entry/world_assembly.h"

#include "engine/scene/mesh_node.h"
#include "src/Client/Entry/screen_flow.h"
#include "src/Client/Play/attack_control.h"
#include "src/Client/Play/targeting.h"
#include "src/Client/game_client.h"
#include "src/Network/network_manager.h"
#include "src/Services/audio_manager.h"
#include "src/Services/metre.h"
#include "src/UI/Display/game_hud.h"
#include "src/UI/Display/loading_overlay.h"
#include "src/World/Effects/effect_manager.h"
#include "src/World/Effects/effetti_attore.h"
#include "src/World/Ground/map_manager.h"
#include "src/World/Nature/acqua_kalvo.h"
#include "src/World/Objects/building_loader.h"
#include "src/World/Player/camera3d_controller.h"
#include "src/World/Player/minimap_renderer.h"
#include "src/World/Player/player.h"
#include "src/World/Sky/ambiente_kalvo.h"
#include "src/World/Sky/day_night_cycle.h"
#include "src/World/Sky/open_air.h"
#include "src/World/Sky/post_process_compositor.h"
#include "src/World/server_places.h"
#include "src/World/world_manager.h"

namespace {

// Taken when the server has told no place yet, or one that no map covers.
constexpr auto USUAL_MAP = "map_c1_new";

// The centre of the map, at a part of its range of heights: with an offset of -10, a scale of 100
// and a part of 0.12 the height is 2.
Vec3 middle_of(const TerrainData& ground, float part_of_height) {
    const float height = ground.alt_offset + ground.alt_scale * part_of_height;
    return {ground.base_x + ground.width / 2, height, ground.base_z + ground.depth / 2};
}

}  // namespace

// `air` is declared before `ground`, which needs it. `gc` is declared after both, so their
// initialisers have to use the parameter.
WorldAssembly::WorldAssembly(GameClient& game_client)
    : Node("WorldAssembly"),
      air(add<AmbientPresets>(game_client.map_manager)),
      ground(add<MapGround>(game_client.map_manager, air)),
      gc(game_client) {
    gc.screens.revived.connect(this, &WorldAssembly::revive);
    // A callback and not a place: the ground gets the position of the moment whenever it asks.
    ground.player_place = [this] { return player_place(); };
}

// Empty while there is no player, so whoever asks has to check.
std::optional<Vec2> WorldAssembly::player_place() const {
    const Player* player = gc.player();
    return player ? std::optional(from_above(player->position)) : std::nullopt;
}

// In this order. The world enters the tree once it is whole, so that each part finds all others.
void WorldAssembly::_create_game_world() {
    // The effect service doesn't belong to the world: it is emptied before the old world goes, and
    // gets the new one further down.
    auto* effects = service<EffectManager>();
    if (effects) effects->pulisci_tutti();
    if (gc.world_manager) gc.world_manager->free();
    AmbienteKalvo::ambiente_kalvo = false;  // the new map may have no air of its own

    // Owned here until gc.add() takes it over. `world` stays valid after that move, since only the
    // pointer changes hands.
    auto made = std::make_unique<WorldManager>(gc.map_manager, gc.game_manager.player_id);
    WorldManager& world = *made;
    put_open_air(world);

    // Gives up a change of map that is still under way: its answer no longer matches and is
    // dropped.
    _coming.clear();
    air.character = gc.game_manager.player_name;
    // Has to come before water, objects and player, which all read the current map or its terrain.
    put_ground(world);
    NetworkManager::pompa_caricamento();
    if (auto* audio = service<AudioManager>()) {
        audio->chiudi_selezione();
        audio->entra_in_gioco();
    }
    // Relies on put_open_air() having added the compositor. The name of the map is captured now,
    // the biome applied when the frame ends.
    auto& biomes = *world.child<PostProcessCompositor>();
    biomes.at_frame_end([&biomes, map = gc.map_manager.current_map] { biomes.apply_bioma_of(map); });
    put_plain_water(world);
    put_objects(world);
    world.add(node3d{.name = "Entities"});
    Player& player = world.add<Player>();
    // The height comes from the terrain, which put_ground() has handed to the world.
    player.position = first_place(world);
    world.add<Camera3DController>();
    world.add<MinimapRenderer>().player = player;
    NetworkManager::pompa_caricamento();

    gc.world_manager = gc.add(std::move(made));
    if (effects) effects->set_mondo(&world);
    // Needs the player in the world, as it connects the player's own signals too.
    connect_signals(world);
}

void WorldAssembly::put_ground(WorldManager& world) {
    std::string map = USUAL_MAP;
    std::optional<MapIndexEntry> entry;
    const GameManager& player = gc.game_manager;
    // Zero for both coordinates counts as no place told. The player's place is in metres, the
    // search wants the server's units, hence METRE.
    if (player.player_x != 0 || player.player_y != 0)
        entry = gc.map_manager.find_map_by_server_coords(int(player.player_x * METRE), int(player.player_y * METRE));
    if (entry) map = entry->name;
    air.world = world;
    ground.world = world;
    ground._load_terrain_for_map(map, entry);
    // Only after the terrain has been loaded, because that is what sets the data read here.
    world.configurare_terreno(gc.map_manager.current_map_data);
}

// Older maps don't tell where their lakes are.
void WorldAssembly::put_plain_water(WorldManager& world) const {
    constexpr float LEVEL = 0.12f;  // of the way from the lowest point to the highest
    const TerrainData& land = *gc.map_manager.current_map_data;
    // Land with water of its own gets no plane on top of it.
    if (AcquaKalvo::acqua_vera(&land)) return;
    const Vec3 middle = middle_of(land, LEVEL);
    log_line("[Acqua] Piano acqua a Y=%.1f (%.0f%% altezza terreno)", middle.y, LEVEL * 100);
    // The plane is larger than the land, so that its border lies beyond the edge of the map.
    // change_map() finds it by the name "Acqua".
    world.add(mesh_node{
        .name = "Acqua",
        .position = middle,
        .mesh = make_mesh({plane_surface(1.5f * Vec2(land.width, land.depth))}),
        .material = make_material(shader_material{.alpha = Alpha::blended, .two_sided = true, .shader = "acqua"}),
    });
}

void WorldAssembly::put_objects(WorldManager& world) {
    auto& objects = world.add<BuildingLoader>(gc.map_manager);
    objects.map_name = gc.map_manager.current_map;
    objects.player_place = [this] { return player_place(); };
    objects.progress.connect(gc.loading_overlay, &LoadingOverlay::set_progress);
    // Loading waits for the end of the frame: when the world is first built, the player is added
    // only after this call.
    objects.at_frame_end([&objects] { objects.load_and_spawn(); });
}

// Where the server has said, so that what stands there is loaded first.
Vec3 WorldAssembly::first_place(const WorldManager& world) const {
    const GameManager& player = gc.game_manager;
    // With no place told he starts above the middle of the map, halfway up its range: offset 0 and
    // scale 60 give a height of 30.
    if (player.player_x == 0 && player.player_y == 0) return middle_of(*gc.map_manager.current_map_data, 0.5f);
    // The server's second coordinate is the world's z; its y is the height, taken from the
    // terrain.
    const Vec2 place = {player.player_x, player.player_y};
    return {place.x, world.calcola_altezza_terreno(place.x, place.y), place.y};
}

// ---- To another map in the same world ----

void WorldAssembly::change_map(int server_x, int server_y) {
    const auto map = gc.map_manager.find_map_by_server_coords(server_x, server_y);
    if (!map) return log_line("[MapChange] Nessuna mappa trovata per coordinate (%d, %d)", server_x, server_y);
    // While a map is on its way, that one counts as present. If he is sent from A to B and back to
    // A before B has arrived, A is a change again, and B's answer is dropped.
    const std::string present = _coming.empty() ? gc.map_manager.current_map : _coming;
    if (map->name == present || !gc.world_manager) return;
    _coming = map->name;
    log_line("[MapChange] === CAMBIO MAPPA: %s -> %s ===", present, map->name);
    gc.loading_overlay->show_loading(map->name);
    gc.world_manager->clear_all_entities();
    // Either may be absent: a map with its own water has no "Acqua".
    for (const char* part : {"BuildingLoader", "Acqua"})
        if (Node* earlier = gc.world_manager->child(part)) earlier->free();
    // The map's entry travels with the request and comes back as the first argument, so that the
    // answer can be matched with `_coming`.
    gc.map_manager.load_terrain_data_async(map->name, {this, &WorldAssembly::_on_map_terrain_ready, *map});
}

void WorldAssembly::_on_map_terrain_ready(const MapIndexEntry& map, std::shared_ptr<TerrainData> land) {
    if (!gc.world_manager || map.name != _coming) return;  // he has gone somewhere else meanwhile
    _coming.clear();
    WorldManager& world = *gc.world_manager;
    // The ground goes first, since water and objects read the current map from the map manager.
    ground.put(map.name, land, map);
    world.configurare_terreno(land);
    put_plain_water(world);
    put_objects(world);
    if (auto* biomes = world.child<PostProcessCompositor>()) biomes->apply_bioma_of(map.name);
    if (auto* cycle = world.child<DayNightCycle>()) cycle->light_again();  // it may have become night meanwhile
    gc._update_minimap_for_map(gc.map_manager);
    gc.loading_overlay->hide_loading();
    log_line("[MapChange] Mappa '%s' caricata completamente", map.name);
}

// ---- While one plays ----

void WorldAssembly::connect_signals(WorldManager& world) {
    world.player_moved.connect(this, &WorldAssembly::_on_player_moved);
    world.entity_clicked.connect(&gc.targets, &Targeting::_on_entity_clicked);
    world.ground_item_clicked.connect(&gc.targets, &Targeting::_on_ground_item_clicked);
    connect_effects(world);
    Player& avatar = *world.player_node;
    // Asked anew each time, so the avatar needs no notice when the level changes.
    avatar.level = [this] { return gc.points.level(); };
    avatar.colpo_avviato.connect(&gc.attacks, &AttackControl::_on_colpo_avviato);
    avatar.combo_changed.connect(this, [this](int place) {
        if (gc.game_hud) gc.game_hud->show_combo(place);
    });
}

void WorldAssembly::connect_effects(WorldManager& world) {
    world.ground_clicked.connect(&world, [&world](Vec3 place) {
        EffettiAttore::nel_mondo(world, effects::CLICK, place);
    });
    // Without the service a click on the ground is still marked, but hits and effects on actors
    // stay unconnected.
    auto* service_of_effects = service<EffectManager>();
    if (!service_of_effects) return;
    world.hit.connect(service_of_effects, [=](Vec3 place, const std::optional<Vec3>& attacker) {
        service_of_effects->spawn_hit_effect(place, attacker);
    });
    gc.effect_on_actor.connect(&world, [=, this](u32 vid, const EffectOnActor& effect) {
        service_of_effects->effetto_speciale(gc.actor(vid), effect);
    });
}

void WorldAssembly::_on_player_moved(float x, float z) {
    const Player* avatar = gc.world_manager->player_node;
    const int direction = avatar ? direction_to_tell(avatar->get_facing_vector()) : 0;
    // The height is given as 0, for only two coordinates are reported.
    const auto [told_x, told_y] = place_to_tell({x, 0, z});
    gc.network_manager.report_player_position(told_x, told_y, direction);
}

void WorldAssembly::revive() {
    if (Player* player = gc.player()) player->rinasci();
    const Entity* target = gc.targets.target();
    // Only a fight ends: a target that he may not attack remains chosen.
    if (target && gc.attacks.is_enemy(*target)) gc.targets.end_fight();
}
