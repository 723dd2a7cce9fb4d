// Light from the sun, and from lamps.
//
//     add(directional_light{.color = warm, .shadow = {.on = true}}).look_at({-1, -2, 1});
//     add(lamp{.position = {0, 3, 0}, .color = {1, 0.7f, 0.4f}, .range = 8});
#pragma once

#include "engine/scene/listed.h"
#include "engine/scene/node3d.h"

// It is drawn in up to four pictures: sharp ones for what is near, coarser ones for the rest.
struct SunShadow {
    bool on = false;  // one light of a world can have it
    int cascades = 4;
    float distance = 100;              // metres from the camera; further away nothing lies in the shadow
    Vec3 splits = {0.1f, 0.2f, 0.5f};  // where the first pictures end, as parts of the distance
    bool blended = false;              // they pass into each other, rather than changing at a line
    float fade_from = 0.8f;            // part of the distance from which on the shadow fades
    // Keep surfaces from shading themselves; in points of the shadow's picture.
    float bias = 0.1f;      // towards the light
    float normal_bias = 2;  // away from the surface
    float opacity = 1;
};

// Comes from far away, along the node's -z. A world shows two of them.
struct directional_light {
    NODE3D_OPTIONS(DirectionalLight)
    Color color = {};
    float energy = 1;  // 1: white things that face it show its colour
    SunShadow shadow = {};
};
class DirectionalLight : public Live3D<directional_light>, public Listed<DirectionalLight> {
public:
    using Live3D::Live3D;
};

// Shines from where it stands, to all sides or as a cone along its -z. The eight that are nearest to the camera shine.
struct lamp {
    NODE3D_OPTIONS(Lamp)
    Color color = {};
    float energy = 1;   // 1: white things right at the lamp show its colour
    float range = 5;    // metres
    float angle = 180;  // degrees from the middle of its cone to the edge; 180: to all sides
};
class Lamp : public Live3D<lamp>, public Listed<Lamp> {
public:
    using Live3D::Live3D;
};
