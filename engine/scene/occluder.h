// A box inside of something solid, such as a house. What lies wholly behind it isn't drawn.
//
//     house.add(occluder{.position = walls.centre(), .size = walls.size() * 0.85f});
#pragma once

#include <vector>

#include "engine/scene/listed.h"
#include "engine/scene/node3d.h"

struct occluder {
    NODE3D_OPTIONS(Occluder)
    Vec3 size = Vec3(1);
};

class Occluder : public Live3D<occluder>, public Listed<Occluder> {
public:
    using Live3D::Live3D;

    // The planes around all that it hides from there; their normals point inwards, and have length 1. None: that point
    // lies in the box.
    std::vector<Vec4> hidden_from(Vec3 eye) const;
};
