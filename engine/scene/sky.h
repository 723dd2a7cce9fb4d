// What is seen where nothing stands.
//
//     around.sky = GradientSky{.top = {0.2f, 0.15f, 0.35f}, .horizon = {0.8f, 0.35f, 0.2f}};
//     if (auto* gradient = std::get_if<GradientSky>(&around.sky)) gradient->top = darker;
//
//     around.sky = make_material(shader_material{.shader = "sky_kalvo"});  // see Shaders/scene_sky.glsl
#pragma once

#include <algorithm>
#include <memory>
#include <variant>

#include "engine/scene/material.h"

// Four colours from above to below, and the first directional light as a disc with a glow.
struct GradientSky {
    Color top = {0.38f, 0.55f, 0.82f};
    Color horizon = {0.68f, 0.78f, 0.92f};
    Color ground_horizon = {0.6f, 0.65f, 0.7f};
    Color ground_bottom = {0.25f, 0.22f, 0.2f};
    float glow_angle = 30;      // degrees from the sun's middle to where its glow ends
    float glow_curve = 0.15f;   // smaller: more of the glow is close to the sun
    float clouds = 0;           // 1: some; 3.7: nothing else, and they keep most of the sunlight; 4: a storm
    Color moonlit = {0, 0, 0};  // what the night adds, however dark the sky is

    float storm() const { return std::clamp((clouds - 3.7f) / 0.3f, 0.0f, 1.0f); }
    // How dark the shade is that single clouds throw on the land: a closed sky has none, nor has the night.
    float cloud_shade() const {
        return std::clamp(std::min(clouds, 2 - clouds), 0.0f, 1.0f) * std::clamp(1 - 4 * moonlit.b, 0.0f, 1.0f);
    }
};

using Sky = std::variant<std::monostate, GradientSky, std::shared_ptr<ShaderMaterial>>;
