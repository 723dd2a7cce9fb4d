// Light that comes from far away, along the node's -z.
#pragma once

#include "engine/scene/listed.h"
#include "engine/scene/node3d.h"

struct directional_light {
    NODE3D_OPTIONS(DirectionalLight)
    Color color = {};
    float energy = 1;  // 1: white things that face it show its colour
};
class DirectionalLight : public Live3D<directional_light>, public Listed<DirectionalLight> {
public:
    using Live3D::Live3D;
};
