// Fireflies around whoever they follow.
//
//     fireflies.set_player(player);
//     fireflies.enable(true);
#pragma once

#include "engine/scene/particle_emitter.h"

// One emitter as a child, and a node to follow. set_player() and enable() may come in either
// order, since update() needs both before it moves anything.
class FirefliesEffect : public Node3D, public EveryFrame {
public:
    static constexpr int PARTICLE_COUNT = 50;
    static constexpr float AREA_RADIUS = 25, AREA_HEIGHT = 6;  // metres

    FirefliesEffect();

    void set_player(Node3D* node) { _player = node; }
    void enable(bool on) { _particles.emitting = on; }
    bool is_enabled() const { return _particles.emitting; }

private:
    void update(double delta) override;

    ParticleEmitter& _particles;
    Ref<Node3D> _player;
};
