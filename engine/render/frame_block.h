// What all things of one picture have in common, as Shaders/scene_frame.glsl reads it and explains it.
#pragma once

#include <array>

#include "engine/core/geometry.h"
#include "engine/scene/view3d.h"

struct FrameBlock {
    static constexpr size_t SUNS = 2, CASCADES = 4, LAMPS = 8;

    Mat4 to_picture;
    Vec4 eye;
    Vec4 ahead;
    Vec4 across;
    Vec4 upwards;
    std::array<Vec4, SUNS> to_light = {};
    std::array<Vec4, SUNS> light = {};
    Vec4 ambient_above = {};
    Vec4 ambient_below = {};
    Vec4 fog = {};
    Vec4 fog_above = {};
    Vec4 fog_range = {};
    Vec4 fog_ground = {};
    std::array<Vec4, 4> sky = {};
    Vec4 sky_glow = {};
    std::array<Mat4, CASCADES> to_shadow = {};
    Vec4 cascade_ends = {};
    Vec4 cascade_pushes = {};
    Vec4 shadow = {};
    std::array<Vec4, LAMPS> lamp_place = {};
    std::array<Vec4, LAMPS> lamp_light = {};
    std::array<Vec4, LAMPS> lamp_axis = {};
    Vec4 lamps = {};
    Vec4 way_from_depth = {};

    void upload() const;
};

class DirectionalLight;
struct environment;

FrameBlock frame_block(const Camera& camera);  // without any light

// Light that comes from all sides, on what faces up, and down.
struct AmbientLight {
    Vec3 above, below;
};
AmbientLight ambient_light(const environment& around);

// The lights of that world, but for shadows; after its surroundings, whose clouds keep some of it. The answer is the
// one that throws some, or null.
void put_surroundings(FrameBlock& block, const environment& around);
const DirectionalLight* put_lights(FrameBlock& block, const View3D* view);
