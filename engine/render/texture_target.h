// A texture that is drawn into.
#pragma once

#include <memory>

#include "engine/render/texture.h"

class TextureTarget {
public:
    TextureTarget(Vec2 pixels, Texture::Format format, TextureLook look = {});
    ~TextureTarget();
    TextureTarget(const TextureTarget&) = delete;
    TextureTarget& operator=(const TextureTarget&) = delete;

    const std::shared_ptr<const Texture> texture;
    u32 framebuffer() const { return _framebuffer; }
    void begin() const;  // whatever is drawn from now on goes there

private:
    u32 _framebuffer = 0;
};
