// A mesh as a heap of cubes, 32 of them along its longest side: enough to tell quickly whether it stands in the way.
//
//     const RoughBody tree(*mesh);
//     if (tree.meets(eye, character)) ...
#pragma once

#include <vector>

#include "engine/scene/mesh.h"

class RoughBody {
public:
    explicit RoughBody(const Mesh& mesh);
    bool meets(Vec3 from, Vec3 to) const;  // anywhere on the straight way there, in the mesh's own space

private:
    size_t cube_at(Vec3 place) const;  // counted in cubes from the lowest corner
    void fill(Vec3 point);
    void fill_cube(Vec3 middle, float reach);
    void fill_triangles(const Surface& surface);

    Vec3 _corner = {};
    float _side = 1;        // of a cube
    Vec3 _count = Vec3(1);  // of cubes along each axis
    std::vector<bool> _filled = {false};
};
