// What the sun does to the eye that looks into it: a flare, a glow, and ghosts on the way to the middle of the view.
#pragma once

#include <array>

#include "engine/scene/sprite3d.h"

class LensFlareEffect : public Node3D, public EveryFrame {
public:
    static constexpr int GHOST_COUNT = 6;

    LensFlareEffect();

    void set_sun_direction(Vec3 direction);  // the way that its light takes
    void set_intensity(float value);         // 0 to 2
    void set_enabled(bool on);

private:
    void update(double delta) override;
    void show(bool flare, bool ghosts);

    Sprite3D &_flare, &_glow;
    std::array<Ref<Sprite3D>, GHOST_COUNT> _ghosts;
    Vec3 _sunlight;
    float _intensity = 1;
    bool _enabled = true;
};
