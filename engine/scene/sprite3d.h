// A picture that hangs in the world and faces the eye: a guild's mark, the sun's glare, the bar of somebody's health.
//
//     add(sprite3d{.picture = glare, .color = {1, 0.9f, 0.7f, 0.15f}, .sign = {.pixel_size = 0.05f}});
//     add(sprite3d{.color = green, .size = {100, 8}, .sign = {.pixel_size = 0.01f}});  // a metre long
#pragma once

#include "engine/scene/sign.h"

struct sprite3d {
    VISUAL3D_OPTIONS(Sprite3D)
    std::shared_ptr<MaterialTexture> picture = {};  // null: plain
    Color color = {};                               // multiplies the picture
    Vec2 size = {};                                 // in its pixels; {0, 0}: as many as the picture has
    Sign sign = {};
};

class Sprite3D : public LiveVisual3D<sprite3d> {
public:
    explicit Sprite3D(sprite3d options = {}) : LiveVisual3D(std::move(options)) { casts_shadow = false; }

private:
    void add_to(DrawList& list) const override;
    mutable std::shared_ptr<const Material> _material;  // kept, so that others can share it
};
