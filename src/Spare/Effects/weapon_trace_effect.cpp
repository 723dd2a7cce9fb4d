/*
 * Builds a ribbon from the last places of a blade and lets it fade after the blow. add_point()
 * renews the mesh while the trace is active; stop_trace() starts the countdown that update() runs,
 * and at its end points and mesh are dropped.
 */
#include "src/Spare/Effects/weapon_trace_effect.h"

#include <algorithm>

namespace {

// An upright band. Its oldest end is seen through.
Surface band(const std::deque<Vec3>& points) {
    constexpr float HALF_HEIGHT = 0.1f;
    Surface made;
    for (size_t i = 0; i < points.size(); ++i) {
        // From 0 for the oldest to 1 for the newest; three points get 0, 0.5 and 1. It takes at
        // least two, which add_point() sees to.
        const float newness = float(i) / float(points.size() - 1);
        for (const float side : {HALF_HEIGHT, -HALF_HEIGHT}) {
            made.positions.push_back(points[i] + UP * side);
            made.colors.push_back({1, 1, 1, newness});
        }
        if (i == 0) continue;
        // Point i has the corners 2i and 2i + 1. For i = 1, the triangles are 0, 1, 2 and 2, 1, 3.
        const u32 a = 2 * u32(i) - 2;
        made.indices.insert(made.indices.end(), {a, a + 1, a + 2, a + 2, a + 1, a + 3});
    }
    return made;
}

}  // namespace

WeaponTraceEffect::WeaponTraceEffect()
    : _look(make_material(standard_material{
          .alpha = Alpha::blended,
          .two_sided = true,
          .reads_depth = false,
          .color = USUAL,
          .lit = false,
          .emission = {0.5f, 0.7f, 1},
          .emission_energy = 2,
      })),
      _ribbon(add(mesh_node{.casts_shadow = false, .material = _look})) {
    // The points are places in the world, so the parent's movement must not be added to them.
    _ribbon.follows_parent = false;
}

void WeaponTraceEffect::start_trace(Color color) {
    _active = true;
    _fading = 0;
    _points.clear();
    _look->color = color;
    _look->emission = {color.r, color.g, color.b};
}

void WeaponTraceEffect::stop_trace() {
    _active = false;
    _fading = TRAIL_DURATION;
}

void WeaponTraceEffect::add_point(Vec3 place) {
    if (!_active) return;
    _points.push_back(place);
    if (_points.size() > MAX_POINTS) _points.pop_front();
    if (_points.size() > 1) _ribbon.mesh = make_mesh({band(_points)});
}

void WeaponTraceEffect::update(double delta) {
    if (_active || _fading <= 0) return;
    _fading = std::max(_fading - float(delta), 0.0f);
    // With 0.15 of the 0.3 seconds left, the alpha is 0.3.
    _look->color.a = USUAL.a * _fading / TRAIL_DURATION;
    if (_fading > 0) return;
    _points.clear();
    _ribbon.mesh = nullptr;
}
