// What the 3D scene is drawn into: amounts of light. Only show() makes colours of them, as one sees them.
#pragma once

#include "engine/render/texture.h"
#include "engine/scene/view3d.h"

class SceneTarget {
public:
    explicit SceneTarget(const ViewSettings& settings);
    ~SceneTarget();
    SceneTarget(const SceneTarget&) = delete;
    SceneTarget& operator=(const SceneTarget&) = delete;

    bool fits(const ViewSettings& settings) const;  // or a new one has to be made
    void begin(Color background);
    void show(u32 framebuffer, Vec2 pixels);  // ends the picture and puts it there; 0 is the window

private:
    const Vec2 _pixels;
    const int _samples;
    const bool _transparent;
    Texture _light;
    u32 _depth = 0;
    u32 _sampled_light = 0;
    u32 _framebuffer = 0;
    u32 _sampled_framebuffer = 0;
};
