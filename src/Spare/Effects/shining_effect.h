// Sparkles around what has been improved: more of them with each of its three levels.
#pragma once

#include "engine/scene/particle_emitter.h"

class ShiningEffect : public Node3D {
public:
    void set_level(int level);  // 0: none, to 3
    int get_level() const { return _level; }

private:
    int _level = 0;
    Ref<ParticleEmitter> _sparkles;
};
