/*
 * Draws a flat, broken ring as a child of an actor and keeps it on the slope below. The mesh is
 * built once, from the radius; each frame only the rotation changes, made of a slow spin and a
 * tilt that is measured from ground heights around the actor. Without an Actor as parent, or
 * ground among the ancestors, the ring stays level and still spins.
 */
#include "src/World/Actors/selection_ring.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <numbers>

#include "src/World/Actors/actor.h"
#include "src/World/Ground/ground_heights.h"

namespace {

constexpr float ABOVE_GROUND = 0.06f;

// Four arcs, whose edges fade.
Surface ring(float radius) {
    constexpr int ARCS = 4, PARTS = 12;
    constexpr float OPEN = 0.22f;  // part of a quarter that stays free
    constexpr struct { float distance, opacity; } RIMS[] = {{0.82f, 0}, {0.9f, 1}, {0.96f, 1}, {1.05f, 0}};
    constexpr int ACROSS = int(std::size(RIMS));
    Surface made;
    for (int arc = 0; arc < ARCS; ++arc) {
        for (int part = 0; part <= PARTS; ++part) {
            const float along = float(part) / PARTS;
            // Each arc fills 78 percent of its quarter. Arc 0 runs from 0 to 70.2 degrees and arc
            // 1 starts at 90.
            const float angle = (float(arc) + along * (1 - OPEN)) * 2 * std::numbers::pi_v<float> / ARCS;
            // Opacity climbs over the first sixth of an arc and falls over the last: part 0 gives
            // 0, part 1 gives 0.5, parts 2 to 10 give 1.
            const float ends = std::min(1.0f, 6 * std::min(along, 1 - along));
            for (const auto [distance, opacity] : RIMS) {
                made.positions.push_back({std::sin(angle) * radius * distance, 0, std::cos(angle) * radius * distance});
                made.normals.push_back(UP);
                made.colors.push_back({1, 1, 1, opacity * ends});
            }
            // An arc's last row starts no strip, or it would be joined to the next arc across the
            // gap.
            if (part == PARTS) continue;
            for (int rim = 0; rim + 1 < ACROSS; ++rim) {
                // a lies in the row just added, b in the one that the next pass adds. After the
                // first row there are 4 vertices, so a starts at 0 and b at 4.
                const u32 a = u32(made.positions.size()) - ACROSS + rim, b = a + ACROSS;
                made.indices.insert(made.indices.end(), {a, a + 1, b, b, a + 1, b + 1});
            }
        }
    }
    return made;
}

}  // namespace

SelectionRing::SelectionRing(float radius, Color color)
    : MeshNode(mesh_node{
          .name = "SelectionRing",
          .position = UP * ABOVE_GROUND,
          .casts_shadow = false,
          .mesh = make_mesh({ring(radius)}),
          .material = make_material(standard_material{
              .alpha = Alpha::blended, .two_sided = true, .color = color, .lit = false}),
      }),
      _radius(radius) {}

void SelectionRing::update(double delta) {
    constexpr float TURNS_A_SECOND = 0.12f;
    // Kept below one turn so that the float doesn't lose precision as it grows. A turn takes about
    // 8.3 seconds.
    _turned = std::fmod(_turned + float(delta) * TURNS_A_SECOND, 1.0f);
    const auto* actor = dynamic_cast<const Actor*>(parent());
    const auto* ground = ancestor<GroundHeights>();
    Vec3 up = UP;
    if (actor && ground) {
        const auto height = [&](float x, float z) {
            return ground->calcola_altezza_terreno(actor->position.x + x, actor->position.z + z);
        };
        const float east = height(_radius, 0) - height(-_radius, 0), south = height(0, _radius) - height(0, -_radius);
        // The normal leans away from the rise: with radius 1 and ground 0.4 higher in the east it
        // is (-0.4, 2, 0) before normalizing. The ring inherits the actor's rotation, so that is
        // taken out here.
        up = glm::inverse(actor->rotation) * glm::normalize(Vec3(-east, 2 * _radius, -south));
    }
    // The spin applies first, about the ring's own axis, and the tilt after it. The other way
    // round, the tilt would circle with the spin.
    rotation = Quat(UP, up) * turn_y(_turned * 2 * std::numbers::pi_v<float>);
}
