// The ground of a map whose folder holds a terreno.json: reads it, and makes the body that is seen and walked on.
//
//     const auto data = maps.load_terrain_data("map_c1_new");
//     if (data->formato == 2) world.add(TerrenoKalvo::crea_nodo(data, base.x, base.y));
#pragma once

#include "engine/scene/material.h"
#include "engine/scene/static_body.h"
#include "src/World/Ground/terrain_data.h"

// Named "Terreno", with its first point at its place. What is seen of it are its children.
class TerrainBody : public StaticBody {
public:
    using StaticBody::StaticBody;
    std::shared_ptr<ShaderMaterial> materiale;
    bool solo_altezze = false;  // there is nothing to see
};

namespace TerrenoKalvo {

bool disponibile(const std::string& folder);  // whether it is a folder of this kind
bool solo_altezze(const std::string& source_name);

TerrainData carica_dati(const std::string& folder);  // on any thread; without heights if the folder is damaged
std::unique_ptr<TerrainBody> crea_nodo(std::shared_ptr<const TerrainData> data, float base_x, float base_z);

}  // namespace TerrenoKalvo
