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
    void fill_triangle(Vec3 a, Vec3 b, Vec3 c);

    Vec3 _corner;
    float _side;  // of a cube
    Vec3 _count;  // of cubes along each axis
    std::vector<bool> _filled;
};
