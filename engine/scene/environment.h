// What surrounds the things of a world: background, light from everywhere, fog. A world has one.
//
//     add(environment{.background = haze, .ambient = {0.4f, 0.4f, 0.5f}, .fog = {.on = true, .color = haze}});
#pragma once

#include "engine/scene/listed.h"
#include "engine/scene/node3d.h"

struct Fog {
    bool on = false;
    Color color = {0.6f, 0.6f, 0.6f};
    float begin = 50;  // metres from the camera; from `end` on nothing else is seen
    float end = 250;
    float density = 0;  // not 0: thickens by so much a metre instead, without an end
};

struct environment {
    NODE3D_OPTIONS(Environment)
    Color background = {0.3f, 0.3f, 0.3f};
    Color ambient = {0, 0, 0};
    float ambient_energy = 1;
    Fog fog = {};
};
class Environment : public Live3D<environment>, public Listed<Environment> {
public:
    using Live3D::Live3D;
};

Environment* environment_of(const View3D* view = nullptr);  // of the window's world, or of an off-screen one's
