// Many small things that come into being, fly and vanish: rain, ash, fireflies, sparks.
//
//     ParticleEmitter& snow = add(particle_emitter{
//         .mesh = flake, .emitting = false, .particles = 400, .lifetime = 4, .box = {25, 0.5f, 25},
//         .direction = {0, -1, 0}, .spread = 15, .speed = {1.5f, 4}, .size = {0.08f, 0.18f},
//     });
//     snow.emitting = true;  // once it is false again, those in the air live on to their end
//
// All options may change at any time; they count for particles that are born from then on.
#pragma once

#include <vector>

#include "engine/scene/facing.h"
#include "engine/scene/instance.h"
#include "engine/scene/mesh.h"
#include "engine/scene/visual3d.h"

struct Range {
    float from = 0;
    float to = 0;
};

struct Turbulence {
    float strength = 0;  // metres a second, gained each second
    float scale = 1;     // the higher, the smaller the swirls
    Vec3 speed = {};     // how fast these move
};

struct particle_emitter {
    VISUAL3D_OPTIONS(ParticleEmitter)
    std::shared_ptr<const Mesh> mesh = {};    // of each particle
    std::shared_ptr<Material> material = {};  // in place of the mesh's own
    Facing facing = Facing::eye;
    bool emitting = true;
    bool at_once = false;  // all are born in the same moment, instead of one after the other
    bool in_world = true;  // false: they move with the emitter, wherever it goes
    int particles = 8;     // that live at the same time
    double lifetime = 1;   // seconds
    int steps_per_second = 30;
    Vec3 box = {};   // where they are born: up to so far from the middle each way
    float ball = 0;  // or within so many metres
    Vec3 direction = UP;
    float spread = 0;  // degrees to every side; 180: anywhere
    Range speed = {};
    Range size = {1, 1};
    Vec3 gravity = {};
    Range damping = {};  // metres a second, lost each second
    Turbulence turbulence = {};
    Color color = {};
};

class ParticleEmitter : public LiveVisual3D<particle_emitter>, public EveryFrame {
public:
    using LiveVisual3D::LiveVisual3D;
    int alive() const { return static_cast<int>(_particles.size()); }

private:
    struct Particle {
        Vec3 position;  // in the world, or from the emitter
        Vec3 velocity;
        float size;
        float damping;
        double life;  // seconds left
        Vec4 color;
    };
    void update(double delta) override;
    void add_to(DrawList& list) const override;
    void step(double seconds);
    void move(Particle& particle, float seconds) const;
    int births(double seconds);
    void give_birth(const Mat4& place);

    std::vector<Particle> _particles;
    double _time = 0;
    double _ahead = 0;   // time that no step has covered yet
    double _unborn = 0;  // parts of a particle
};
