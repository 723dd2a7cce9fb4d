/*
 * Moves a cloud of particles in steps of fixed length and hands it to the draw list as instances
 * of one mesh. update() saves up time and spends it in whole steps, each of which moves the
 * particles, removes the dead and then adds new ones. add_to() bridges the time left over.
 * Particles are kept in world space if in_world is set, otherwise in the emitter's own, and both
 * birth and drawing must agree on that.
 */
#include "engine/scene/particle_emitter.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/core/turn.h"
#include "engine/platform/chance.h"
#include "engine/render/draw_list.h"
#include "engine/render/light_amounts.h"

namespace {

float within(Range range) { return random_between(range.from, range.to); }
Vec3 within(Vec3 reach) {
    const float x = random_between(-reach.x, reach.x), y = random_between(-reach.y, reach.y);
    return {x, y, random_between(-reach.z, reach.z)};
}

Vec3 any_direction() {
    // An even choice of height spreads the directions evenly over the sphere; two even angles
    // would crowd them at the poles.
    const float height = random_between(-1, 1), round = random_between(0, WHOLE_TURN);
    const float across = std::sqrt(1 - height * height);
    return {across * std::cos(round), height, across * std::sin(round)};
}

Vec3 near_direction(Vec3 direction, float spread) {
    if (glm::length(direction) == 0) direction = UP;
    const Vec3 straight = glm::normalize(direction);
    const Vec3 aside = glm::cross(straight, any_direction());
    const float length = glm::length(aside);
    // The random direction lay almost along the straight one, so there is no usable axis to tilt
    // towards, and dividing by the length would blow up.
    if (length < 1e-4f) return straight;
    const float angle = glm::radians(random_between(0, spread));
    return straight * std::cos(angle) + aside * (std::sin(angle) / length);
}

// Air that turns everywhere, and gathers nowhere.
Vec3 swirl(Vec3 place) {
    // No component depends on its own coordinate, so the flow has no divergence and doesn't pile
    // particles up.
    const Vec3 sine = glm::sin(place), cosine = glm::cos(place);
    return Vec3(sine.z + cosine.y, sine.x + cosine.z, sine.y + cosine.x) * 0.5f;
}

}  // namespace

void ParticleEmitter::update(double delta) {
    const double seconds = 1.0 / std::max(1, steps_per_second);
    // The limit also bounds the loop: with a lifetime of 2 and 30 steps a second, a pause of 10
    // seconds costs about 60 steps, not 300. It is at least one step long, or a very short
    // lifetime would stop the loop altogether.
    _ahead = std::min(_ahead + delta, std::max(lifetime, seconds));  // after a long pause all are new anyway
    for (; _ahead >= seconds; _ahead -= seconds) step(seconds);
}

void ParticleEmitter::step(double seconds) {
    _time += seconds;
    for (Particle& particle : _particles) move(particle, static_cast<float>(seconds));
    // The dead go before births() counts the room, so their places can be filled in the same step.
    std::erase_if(_particles, [](const Particle& particle) { return particle.life <= 0; });
    const Mat4 place = in_world ? world_transform() : Mat4(1);
    for (int left = births(seconds); left > 0; --left) give_birth(place);
}

void ParticleEmitter::move(Particle& particle, float seconds) const {
    particle.life -= seconds;
    particle.velocity += gravity * seconds;
    if (turbulence.strength != 0) {
        const Vec3 air = particle.position * turbulence.scale + turbulence.speed * static_cast<float>(_time);
        particle.velocity += swirl(air) * (turbulence.strength * seconds);
    }
    // Damping takes off a fixed amount of speed per second, not a share: speed 3 with damping 2 is
    // down to 2 after half a second. The lower limit of 0 keeps slow particles from turning back.
    if (const float speed_now = glm::length(particle.velocity); particle.damping > 0 && speed_now > 0)
        particle.velocity *= std::max(0.0f, 1 - particle.damping * seconds / speed_now);
    particle.position += particle.velocity * seconds;
}

int ParticleEmitter::births(double seconds) {
    const int room = particles - alive();
    if (!emitting || room <= 0) return 0;
    if (at_once) return _particles.empty() ? particles : 0;
    // Spreads a full set over one lifetime and carries the fraction on: 100 particles, a lifetime
    // of 2 and steps of 0.05 make 2.5, so 2 are born, then 3.
    _unborn += particles * seconds / std::max(lifetime, seconds);
    const int born = static_cast<int>(_unborn);
    _unborn -= born;
    return std::min(born, room);
}

void ParticleEmitter::give_birth(const Mat4& place) {
    // The cube root fills the ball evenly: an eighth of the particles lands within half the
    // radius, which holds an eighth of the volume.
    const Vec3 start = within(box) + any_direction() * (ball * std::cbrt(random_between(0, 1)));
    const Vec3 velocity = near_direction(direction, spread) * within(speed);
    _particles.push_back({
        .position = place * Vec4(start, 1),
        .velocity = place * Vec4(velocity, 0),
        .size = within(size) * glm::length(Vec3(place[0])),
        .damping = within(damping),
        .life = lifetime,
        .color = Vec4(light_seen_as(color), color.a),
    });
}

void ParticleEmitter::add_to(DrawList& list) const {
    if (!mesh || _particles.empty()) return;
    const Mat4 place = in_world ? Mat4(1) : list.place_of(*this);
    Box around;
    float largest = 0;
    std::vector<Instance> instances;
    instances.reserve(_particles.size());
    for (const Particle& particle : _particles) {
        // Carries each particle on by the time not yet stepped, so motion looks smooth when
        // pictures come more often than steps.
        const Vec3 now = particle.position + particle.velocity * static_cast<float>(_ahead);
        Mat4 own = place;
        for (int axis = 0; axis < 3; ++axis) own[axis] *= particle.size;
        own[3] = place * Vec4(now, 1);
        around.add(Vec3(own[3]));
        largest = std::max(largest, particle.size);
        instances.push_back({.place = turned_to(list.sight.eye_place, own, facing), .color = particle.color});
    }
    // The box holds only the particles' centres, so the largest mesh is added around it before
    // culling.
    const float reach = mesh->box.radius() * largest * glm::length(Vec3(place[0])) + cull_margin;
    if (!list.sight.frustum.sees(around.centre(), around.radius() + reach)) return;
    const float opacity = opacity_from(glm::distance(list.sight.eye, around.centre()));
    if (opacity <= 0) return;
    for (Instance& instance : instances) instance.color.a *= opacity;
    for (size_t surface = 0; surface < mesh->surfaces.size(); ++surface) {
        const Material* look = material ? material.get() : mesh->surfaces[surface].material.get();
        list.add(*mesh, surface, look ? *look : plain_material(), instances, around.centre());
    }
}
