// Simple grass and bushes on a square piece of land. No map asks for it: they have grass of their own, see
// src/World/Nature.
//
//     world.add<VegetationSystem>().generate_for_area(middle, 100, height_at, is_blocked);
#pragma once

#include <functional>

#include "engine/scene/instanced_mesh.h"

class VegetationSystem : public Node3D {
public:
    VegetationSystem();

    // The last two may be left out: then the land is flat, and free.
    void generate_for_area(
        Vec3 centre, float side, const std::function<float(float x, float z)>& height = {},
        const std::function<bool(float x, float z)>& blocked = {}
    );
    void clear();

private:
    InstancedMesh &_grass, &_bushes;
};
