// A picture on the graphics card.
#pragma once

#include <memory>

#include "engine/core/bytes.h"
#include "engine/core/geometry.h"

struct TextureLook {
    bool srgb = false;     // colours as one sees them, to be decoded into light when the 3D scene reads them
    bool mipmaps = false;  // for what is drawn much smaller than it is
    bool repeats = false;
    bool smooth = true;  // false: each pixel stays a sharp square
};

class Texture {
public:
    enum class Format { rgba8, r8, r32f, rgba16f, rgba32f };

    // With pixels: rows from top to bottom, without gaps. Without: empty, to be filled by write() or drawn into.
    // With layers: one picture after the other, which the shader reads as a sampler2DArray.
    Texture(int width, int height, Format format, BytesView pixels = {}, TextureLook look = {}, int layers = 0);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    void write(int x, int y, int width, int height, BytesView pixels);  // not of one with layers
    void bind(int unit) const;

    const int width;
    const int height;
    Vec2 size() const { return {width, height}; }
    u32 id() const { return _id; }

private:
    Format _format;
    TextureLook _look;
    u32 _kind;  // as the card calls it
    u32 _id = 0;
    i64 _bytes = 0;
};
