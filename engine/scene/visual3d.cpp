/*
 * Copies the options that visuals share, and works out their opacity from afar.
 */
#include "engine/scene/visual3d.h"

#include <algorithm>

void Visual3D::look_like(const Visual3D& other) {
    layers = other.layers;
    casts_shadow = other.casts_shadow;
    transparency = other.transparency;
    keeps_shadow = other.keeps_shadow;
    cull_margin = other.cull_margin;
    visible_range = other.visible_range;
}

float Visual3D::opacity_from(float distance) const {
    const float opacity = 1 - std::clamp(transparency, 0.0f, 1.0f);
    const auto [end, fade] = visible_range;
    // With end 100 and fade 20, opacity halves at 90; a fade of 0 never reaches the division.
    if (end <= 0 || distance <= end - fade) return opacity;
    return distance >= end ? 0 : opacity * (end - distance) / fade;
}
