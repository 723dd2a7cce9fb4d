// Grass of older maps, all over them, where their picture of the ground says so. A map always has the same grass.
//
//     world.add<FoliageGenerator>(ground);  // "snow" in the map's name: hardly any
#pragma once

#include <memory>
#include <string>

#include "engine/scene/instanced_mesh.h"
#include "src/World/Ground/terrain_data.h"

class FoliageGenerator : public InstancedMesh {
public:
    explicit FoliageGenerator(std::shared_ptr<const TerrainData> ground);

    static int density_of(const std::string& map);  // how many tufts are wanted
    void generate(int density);

private:
    std::shared_ptr<const TerrainData> _ground;
};
