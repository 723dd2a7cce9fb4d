// Puts the ground of a map into the world, with its air, its grass and its water, and makes it the current map.
//
//     ground.world = world;
//     ground._load_terrain_for_map("map_a2");
#pragma once

#include "src/Client/Entry/ambient_presets.h"

class MapGround : public Node {
public:
    MapGround(MapManager& maps, AmbientPresets& air) : Node("MapGround"), _maps(maps), _air(air) {}

    Ref<Node> world;
    std::function<std::optional<Vec2>()> player_place = [] {
        return std::nullopt;
    };  // world x and z; grass grows there

    // Without an entry, that of the index under this name.
    void _load_terrain_for_map(const std::string& map, const std::optional<MapIndexEntry>& entry = {});
    void put(const std::string& map, std::shared_ptr<TerrainData> ground, const std::optional<MapIndexEntry>& entry);

private:
    Vec2 base_of(const std::string& map, const std::optional<MapIndexEntry>& entry) const;
    void put_ground_with_layers(std::shared_ptr<const TerrainData> ground);
    void put_older_ground(std::shared_ptr<const TerrainData> ground);

    MapManager& _maps;
    AmbientPresets& _air;
};
