// What the 3D scene is drawn into: amounts of light. Only show() makes colours of them, as one sees them.
#pragma once

#include <optional>

#include "engine/render/corner_shadows.h"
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
    // Once all solid things are drawn.
    void darken_corners(int samples, float pixels_per_metre, const std::vector<std::string>& switches);
    // Ends the picture and puts it there; 0: the window.
    void show(const ViewSettings& settings, const Finish& finish, u32 framebuffer, Vec2 pixels);

private:
    u32 drawn_into() const { return _sampled_framebuffer ? _sampled_framebuffer : _light.framebuffer(); }
    const TextureTarget& step(std::optional<TextureTarget>& target) const;
    void draw_finished(const Finish& finish, float gamma, u32 framebuffer);

    const Vec2 _pixels;
    const int _samples;
    const bool _transparent;
    const Texture::Format _format;
    TextureTarget _light;
    u32 _depth = 0;
    u32 _sampled_light = 0;
    u32 _sampled_framebuffer = 0;
    DepthPicture _solid_things;
    std::optional<CornerShadows> _corners;
    std::optional<GlowPicture> _glow;
    std::optional<TextureTarget> _finished, _smoothed;  // on the way to the framebuffer
};
