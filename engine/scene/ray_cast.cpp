/*
 * Finds the nearest body along a ray by trying characters first, then the bodies from
 * `everywhere()`, then those in the grid cells that the ray crosses. Each candidate goes through
 * `meet`, which looks no further than the best hit so far, so the order changes the work but not
 * the distance found.
 */
#include "engine/scene/ray_cast.h"

#include <algorithm>

#include "engine/scene/cell_walk.h"
#include "engine/scene/character_body.h"
#include "engine/scene/static_bodies.h"

std::optional<RayHit> cast_ray(const Ray& ray, const RayRules& rules) {
    const float length = std::min(rules.length, 1e5f);
    // A ray with either end out of the grid's range meets nothing at all, not even a character.
    if (!StaticBodies::can_find(ray.origin) || !StaticBodies::can_find(ray.origin + ray.direction * length)) return {};

    RayHit nearest = {.distance = length};
    const auto meet = [&]<class Body>(Body* body, const auto& distance_within) {
        if (!(body->layers & rules.mask) || among(rules.exceptions, *body)) return;
        if (const std::optional<float> distance = distance_within(nearest.distance))
            nearest = {.body = body, .point = ray.origin + ray.direction * *distance, .distance = *distance};
    };
    const auto meet_all = [&](const std::vector<StaticBody*>& bodies) {
        for (StaticBody* body : bodies)
            meet(body, [&](float within) { return distance_to(body->shape, body->to_shape(ray), within); });
    };

    for (CharacterBody* body : Listed<CharacterBody>::all())
        if (body->in_tree()) meet(body, [&](float within) { return distance_to(body->capsule(), ray, within); });
    const StaticBodies& bodies = static_bodies();
    meet_all(bodies.everywhere());
    const Vec2 from = from_above(ray.origin), direction = from_above(ray.direction);
    walk_cells(from, direction, length, StaticBodies::CELL, [&](int column, int row, float enter, float) {
        // No later cell can hold a nearer hit: with one at 12 metres, a cell entered at 14 ends
        // the walk.
        if (enter > nearest.distance) return false;
        meet_all(bodies.in_cell(column, row));
        return true;
    });
    if (!nearest.body) return {};
    return nearest;
}
