// Pictures for the ground, made from one of its heights, and simple water that drifts. No map needs them.
//
//     const Image slopes = TerrainEnhancer::generate_normal_map(heights);
#pragma once

#include <memory>

#include "engine/data/image.h"
#include "engine/scene/mesh_node.h"

namespace TerrainEnhancer {

Image generate_normal_map(const Image& heights, float strength = 2);
Image generate_specular_map(const Image& heights, float base = 0.3f);  // flat ground shines more than rough

std::unique_ptr<MeshNode> create_water_plane(float side, int parts = 32);
Vec2 water_drift(double seconds);  // of the waves' picture

}  // namespace TerrainEnhancer
