// The maps: which one lies where, what its ground is like, and what its cells allow.
//
//     if (const auto map = maps.find_map_by_server_coords(x, y)) {
//         const auto ground = maps.load_terrain_data(map->name);
//         const Vec2 base = maps.get_map_base_velmo(*map);
//         ...
//     }
//     if (maps.is_blocked(place.x, place.z)) ...  // of the current map
//
// Who builds the world tells here which map is the current one; a new record each time.
#pragma once

#include <memory>
#include <optional>

#include "engine/core/node.h"
#include "engine/core/signal.h"
#include "engine/core/worker.h"
#include "src/World/Ground/attribute_grid.h"
#include "src/World/Ground/map_index.h"
#include "src/World/Ground/terrain_data.h"

class MapManager : public Node {
public:
    MapManager() : Node("MapManager") {}

    std::vector<MapIndexEntry> _maps;  // in the order of the file
    std::string nome_client;           // what the client calls the map that was last looked for; empty: nothing

    std::string current_map;
    std::shared_ptr<const TerrainData> current_map_data;

    std::optional<MapIndexEntry> find_map_by_server_coords(int server_x, int server_y);
    Vec2 get_map_base_velmo(const MapIndexEntry& map) const;  // world x and z in metres

    // ---- Ground. The record holds as much as could be read, and never is null. ----

    using Loaded = Callback<void(std::shared_ptr<TerrainData> data)>;
    std::shared_ptr<TerrainData> load_terrain_data(const std::string& map) const;
    void load_terrain_data_async(const std::string& map, Loaded loaded);  // one at a time, or it waits for this one

    // ---- What the cells of the current map allow ----

    void load_terrain_attributes(const std::string& map);
    u8 get_attribute_server(int server_x, int server_y);
    u8 get_attribute(float world_x, float world_z);
    bool is_blocked(float x, float z) { return get_attribute(x, z) & AttributeGrid::ATTR_BLOCK; }
    bool is_water(float x, float z) { return get_attribute(x, z) & AttributeGrid::ATTR_WATER; }
    bool is_ban_pk(float x, float z) { return get_attribute(x, z) & AttributeGrid::ATTR_BANPK; }

private:
    void entered() override;

    AttributeGrid _attributes;
    std::string _attributes_of;  // map and place; what failed isn't tried again before these change
    std::shared_ptr<const TerrainData> _examined;

    Worker _worker;
    bool _loading = false;
};
