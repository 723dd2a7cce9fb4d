// What the 3D scene is drawn into: amounts of light. Only show() makes colours of them, as one sees them.
#pragma once

#include <optional>

#include "engine/render/depth_picture.h"
#include "engine/render/glow_picture.h"
#include "engine/render/texture_target.h"
#include "engine/scene/environment.h"
#include "engine/scene/view3d.h"

class SceneTarget {
public:
    SceneTarget(const ViewSettings& settings, const Finish& finish);
    ~SceneTarget();
    SceneTarget(const SceneTarget&) = delete;
    SceneTarget& operator=(const SceneTarget&) = delete;

    bool fits(const ViewSettings& settings, const Finish& finish) const;  // or a new one has to be made
    void begin(Color background);
    void show(const Finish& finish, u32 framebuffer, Vec2 pixels);  // ends the picture and puts it there; 0: the window

private:
    void draw_finished(const Finish& finish, u32 framebuffer);

    const Vec2 _pixels;
    const int _samples;
    const bool _transparent;
    const Texture::Format _format;
    TextureTarget _light;
    u32 _depth = 0;
    u32 _sampled_light = 0;
    u32 _sampled_framebuffer = 0;
    DepthPicture _solid_things;
    std::optional<GlowPicture> _glow;
    std::optional<TextureTarget> _small_picture;  // finished, before it is enlarged
};
