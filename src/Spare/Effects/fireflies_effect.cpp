/*
 * Sets up one emitter of small glowing balls, which stays off until enable(), and moves the whole
 * effect along with the player. The emitter's own `emitting` is the switch that update() asks, so
 * the effect stays where it is while it is off.
 */
#include "src/Spare/Effects/fireflies_effect.h"

FirefliesEffect::FirefliesEffect()
    : _particles(add(particle_emitter{
          .name = "FirefliesParticles",
          .casts_shadow = false,
          .mesh = make_mesh({sphere_surface(0.08f, 6)}),
          .material = make_material(standard_material{
              .alpha = Alpha::blended,
              .color = {1, 0.95f, 0.5f, 0.9f},
              .lit = false,
              .emission = {1, 0.9f, 0.2f},
              .emission_energy = 4.5f,
          }),
          .emitting = false,
          .in_world = false,
          .particles = PARTICLE_COUNT,
          .lifetime = 6,
          .steps_per_second = 20,
          .box = {AREA_RADIUS, AREA_HEIGHT / 2, AREA_RADIUS},
          .spread = 180,
          .speed = {0.3f, 0.8f},
          .size = {0.04f, 0.09f},
          .damping = {0.2f, 0.5f},
          .turbulence = {.strength = 2.5f, .scale = 1.2f, .speed = {0.5f, 0.3f, 0.5f}},
          .color = {1, 0.95f, 0.4f, 0.9f},
      })) {}

void FirefliesEffect::update(double) {
    // Only the place is taken over: the player's turning and scale don't reach the swarm.
    if (is_enabled() && _player) set_world_transform(glm::translate(Mat4(1), _player->world_position()));
}
