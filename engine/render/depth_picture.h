// How far away the solid things of the picture are. It is made when the first shader asks for it that has a
//
//     uniform sampler2D solid_depth;  // see Shaders/solid_things.glsl
//
// so pictures without one pay nothing.
#pragma once

#include "engine/core/geometry.h"
#include "engine/core/numbers.h"

class DepthPicture {
public:
    static constexpr int UNIT = 12;  // of the card's texture units; materials use the lower ones

    DepthPicture() = default;
    ~DepthPicture();
    DepthPicture(const DepthPicture&) = delete;
    DepthPicture& operator=(const DepthPicture&) = delete;

    void begin(u32 framebuffer, Vec2 pixels);  // a new picture is drawn there
    static void bind();                        // that of the picture that is being drawn

private:
    void copy();

    u32 _drawn_into = 0;
    Vec2 _pixels = {};
    u32 _texture = 0;
    u32 _framebuffer = 0;
    bool _copied = false;
    static inline DepthPicture* _present = nullptr;
};
