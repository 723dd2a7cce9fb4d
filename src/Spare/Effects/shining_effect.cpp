/*
 * Holds at most one emitter, whose number of sparkles and colour depend on the level. A change of
 * level frees the old emitter and adds a new one; level 0 has none.
 */
#include "src/Spare/Effects/shining_effect.h"

#include <algorithm>

namespace {

constexpr Color SHINING_COLORS[] = {{0.9f, 0.9f, 1, 0.7f}, {1, 0.85f, 0.3f, 0.8f}, {1, 0.3f, 0.2f, 0.9f}};

particle_emitter sparkles_of(int level) {
    constexpr int FOR_EACH_LEVEL = 10;
    // Static, so that all emitters share one mesh and one material.
    static const auto square = make_mesh({quad_surface({0.05f, 0.05f})});
    static const auto light = make_material(standard_material{.alpha = Alpha::added, .two_sided = true, .lit = false});
    return {
        .casts_shadow = false,
        .mesh = square,
        .material = light,
        .particles = FOR_EACH_LEVEL * (level + 1),
        .lifetime = 1.5,
        .steps_per_second = 30,
        .ball = 0.5f,
        .direction = UP,
        .spread = 45,
        .speed = {0.3f, 0.8f},
        .size = {0.03f, 0.08f},
        .gravity = {0, -0.5f, 0},
        .color = SHINING_COLORS[level - 1],
    };
}

}  // namespace

void ShiningEffect::set_level(int level) {
    level = std::clamp(level, 0, 3);
    // Setting the same level again lets the sparkles run on undisturbed.
    if (level == _level) return;
    _level = level;
    if (_sparkles) _sparkles->free();
    if (level > 0) _sparkles = add(sparkles_of(level));
}
