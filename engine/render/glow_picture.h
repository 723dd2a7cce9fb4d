// The glow of a scene: what is bright in it, spread over ever larger surroundings.
#pragma once

#include <deque>

#include "engine/render/texture_target.h"

struct Glow;

class GlowPicture {
public:
    explicit GlowPicture(Vec2 scene_pixels);
    const Texture& of(const Texture& scene, const Glow& glow) const;  // amounts of light, to be added

private:
    std::deque<TextureTarget> _levels;  // each half as large as the one before
};
