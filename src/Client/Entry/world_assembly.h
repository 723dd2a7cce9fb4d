// Builds the world of the game screen: once when the player enters the game, and anew with each map. What stood there
// before is gone.
//
//     gc.worlds._create_game_world();
//     gc.world_manager->get_player_position();
//
// Everything in it has a fixed name below "WorldManager", by which the parts find each other.
#pragma once

#include "src/Client/Entry/map_ground.h"

class GameClient;
class WorldManager;

class WorldAssembly : public Node {
public:
    explicit WorldAssembly(GameClient& game_client);

    AmbientPresets& air;
    MapGround& ground;

    void _create_game_world();

    // To the map around that place, in the same world: the character and what he sees by stay. Gates don't lead here:
    // the server has them entered like the game itself.
    void change_map(int server_x, int server_y);

private:
    void put_ground(WorldManager& world);
    void put_objects(WorldManager& world);
    void _on_map_terrain_ready(const MapIndexEntry& map, std::shared_ptr<TerrainData> ground);
    std::optional<Vec2> player_place() const;
    void put_plain_water(WorldManager& world) const;
    Vec3 first_place(const WorldManager& world) const;
    void connect_signals(WorldManager& world);
    void connect_effects(WorldManager& world);
    void _on_player_moved(float x, float z);
    void revive();

    GameClient& gc;
    std::string _coming;  // the map that change_map() waits for; empty: none
};
