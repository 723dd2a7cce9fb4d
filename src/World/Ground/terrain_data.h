// What is known about a map's ground. Who draws it, walks on it or lets grass grow there reads the same record.
#pragma once

#include <memory>
#include <string>

#include "engine/data/image.h"
#include "engine/files/json.h"
#include "engine/scene/material_texture.h"
#include "src/Services/metre.h"

struct TerrainData {
    int formato = 1;  // 2: from a folder with terreno.json; 1: from an older one, or there is none
    std::string map_name = {};
    std::string terrain_folder = {};  // empty: the map has none

    Image heightmap_img = {};  // Pixels::one_float; empty: there is no ground to stand on
    float width = 0;           // metres from the first point to the last, along x
    float depth = 0;           // and along z
    float alt_scale = 1;       // height in metres = point * alt_scale + alt_offset
    float alt_offset = 0;
    float alt_min = 0;  // of all points, in metres
    float alt_max = 0;
    float base_x = 0;  // where the first point lies in the world
    float base_z = 0;

    // Only of format 2:
    Json meta = {};       // all of terreno.json
    Image tile_img = {};  // Pixels::one8, a square metre each: 0 for no layer, k + 1 for layer k
    // Only of the older one:
    std::shared_ptr<MaterialTexture> heightmap_tex = {};
    Image splatmap_img = {};
    std::shared_ptr<MaterialTexture> splatmap_tex = {};

    float cell() const { return meta.get("cella", 200.0f) / METRE; }  // metres between two points of format 2

    // Of the ground at that place in the world, in metres; beside it, of its edge. 0 where there is none.
    float height_at(Vec2 x_and_z) const;
};
