// Corners are darker: where solid things meet, less light arrives from around. Asks the depth of what was drawn, and
// darkens it, before anything that one can see through lies over it.
#pragma once

#include "engine/render/texture_target.h"

class CornerShadows {
public:
    explicit CornerShadows(Vec2 scene_pixels);
    // `samples` around each point; `pixels_per_metre` one metre before the eye; the switches go to the shaders.
    void darken(u32 framebuffer, int samples, float pixels_per_metre, std::vector<std::string> switches) const;

private:
    const Vec2 _pixels;
    const TextureTarget _found;
};
