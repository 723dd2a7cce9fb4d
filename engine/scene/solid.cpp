/*
 * Measures where rays enter solids, how high the ground is, and how far a capsule must move to
 * leave a sphere or box. Everything is in the solid's own space: spheres and boxes have their
 * middle at zero, a height field its first corner. Most shapes first yield the stretch of the ray
 * inside them, which `entry` then turns into a hit or none. Ray directions must have length one,
 * as `in_sphere` relies on it.
 */
#include "engine/scene/solid.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/scene/cell_walk.h"

namespace {

// Where a line runs inside of something; empty if it misses.
struct Stretch {
    float enter = 0;
    float leave = -1;
};

std::optional<float> entry(Stretch inside, float length) {
    // A ray that begins inside has a negative `enter` and so doesn't hit, and neither does a shape
    // behind it.
    if (inside.enter <= inside.leave && inside.enter >= 0 && inside.enter <= length) return inside.enter;
    return {};
}

Stretch in_box(const Ray& ray, Vec3 low, Vec3 high) {
    Stretch inside = {-INFINITY, INFINITY};
    for (int axis = 0; axis < 3; ++axis) {
        const float from = ray.origin[axis], slope = ray.direction[axis];
        // Parallel to these two sides the ray is between them for its whole length or never;
        // dividing by zero could give NaN here.
        if (slope == 0) {
            if (from < low[axis] || from > high[axis]) return {};
            continue;
        }
        const float a = (low[axis] - from) / slope, b = (high[axis] - from) / slope;
        // The ray is in the box only while it is between all three pairs of sides, so the latest
        // entry and the earliest exit count. From x = -5 with slope 1, sides at -1 and 1 give 4
        // and 6; with a negative slope `a` and `b` swap roles, hence min and max.
        inside.enter = std::max(inside.enter, std::min(a, b));
        inside.leave = std::min(inside.leave, std::max(a, b));
    }
    return inside;
}

Stretch in_sphere(const Ray& ray, Vec3 centre, float radius) {
    // For a centre 5 ahead and radius 1, `nearest` is 5 and `half` is 1, so the ray is inside from
    // 4 to 6. `half` is the square of half the chord, negative on a miss.
    const float nearest = glm::dot(centre - ray.origin, ray.direction);
    const Vec3 aside = ray.origin + ray.direction * nearest - centre;
    const float half = radius * radius - glm::dot(aside, aside);
    if (!(half >= 0)) return {};
    return {nearest - std::sqrt(half), nearest + std::sqrt(half)};
}

// The part between the round ends.
Stretch in_pillar(const Ray& ray, const Capsule& capsule) {
    const float low = capsule.feet.y + capsule.radius, high = capsule.feet.y + capsule.height - capsule.radius;
    const Vec2 slope = from_above(ray.direction);
    const Vec2 from = from_above(ray.origin) - from_above(capsule.feet);
    // Infinite to the sides, so that the box only limits the height.
    const Vec3 reach = {INFINITY, 0, INFINITY};
    Stretch inside = in_box(ray, Vec3(0, low, 0) - reach, Vec3(0, high, 0) + reach);
    const float steepness = glm::dot(slope, slope), radius2 = capsule.radius * capsule.radius;
    // A ray straight up or down never changes its distance from the axis, and the division below
    // would fail.
    if (steepness == 0) return glm::dot(from, from) <= radius2 ? inside : Stretch();
    // Seen from above the direction is shorter than one, so dividing by its squared length gives
    // distances along the whole ray. From x = -3 with slope 0.6 that is 1.8 / 0.36 = 5, where x is
    // 0.
    const float nearest = -glm::dot(from, slope) / steepness;
    const Vec2 aside = from + slope * nearest;
    const float half = (radius2 - glm::dot(aside, aside)) / steepness;
    if (!(half >= 0)) return {};
    return {std::max(inside.enter, nearest - std::sqrt(half)), std::min(inside.leave, nearest + std::sqrt(half))};
}

float height_in_cell(const HeightField& field, int column, int row, Vec2 point) {
    const float* here = &field.heights[size_t(row) * field.columns + column];
    const float* below = here + field.columns;
    // Reads the samples at the next column and row too, so the cell must satisfy `has_cell`. The
    // clamp catches points that rounding puts just past the cell's edge.
    const Vec2 part = glm::clamp(point / field.cell - Vec2(column, row), 0.0f, 1.0f);
    // The cell is split from its first corner to the opposite one, and both formulas agree on that
    // line. With `below[0]` at 4 and the other corners at 0, the part (0.25, 0.75) gives 0 - 1 + 3
    // = 2.
    if (part.x <= part.y) return here[0] + part.x * (below[1] - below[0]) + part.y * (below[0] - here[0]);
    return here[0] + part.x * (here[1] - here[0]) + part.y * (below[1] - here[1]);
}

bool has_cell(const HeightField& field, int column, int row) {
    // Samples sit on the corners, so 5 columns make only cells 0 to 3.
    return column >= 0 && row >= 0 && column < field.columns - 1 && row < field.rows - 1;
}

// How high the ray is above the ground changes evenly on each of a cell's two triangles, so it is enough to look
// where it enters, crosses from one to the other, and leaves.
std::optional<float> crossing(const HeightField& field, int column, int row, const Ray& ray, Stretch inside) {
    const auto above = [&](float way) {
        const Vec3 point = ray.origin + ray.direction * way;
        return point.y - height_in_cell(field, column, row, from_above(point));
    };
    const Vec2 corner = Vec2(column, row) * field.cell;
    const float turn = ray.direction.x - ray.direction.z;
    // Where x and z within the cell are equal. Starting at x 0, z 0.2 with slopes 0.8 and 0.6,
    // that is 0.2 / 0.2 = 1, where both are 0.8.
    const float diagonal = ((ray.origin.z - corner.y) - (ray.origin.x - corner.x)) / turn;  // may be infinite
    // An infinite or NaN `diagonal` fails the comparison too; the first piece then spans the whole
    // cell and the second has no length.
    const float middle = diagonal > inside.enter && diagonal < inside.leave ? diagonal : inside.leave;
    float from = inside.enter, height = above(from);
    for (const float to : {middle, inside.leave}) {
        const float next = above(to);
        // A change of sign in either direction counts, so the ground is also hit from below.
        // Falling from 3 above to 1 under it, the ray crosses at 3 / 4 of the piece. The signs
        // differ, so the divisor can't be zero.
        if ((height >= 0) != (next >= 0)) return from + (to - from) * height / (height - next);
        from = to;
        height = next;
    }
    return {};
}

std::optional<float> distance(const SolidSphere& sphere, const Ray& ray, float length) {
    return entry(in_sphere(ray, Vec3(0), sphere.radius), length);
}
std::optional<float> distance(const SolidBox& box, const Ray& ray, float length) {
    return entry(in_box(ray, -box.size / 2.0f, box.size / 2.0f), length);
}
std::optional<float> distance(const FlatGround& ground, const Ray& ray, float length) {
    const float way = (ground.height - ray.origin.y) / ray.direction.y;
    // Flat ground is met only from above; a level ray is ruled out by its direction, whatever the
    // division gave.
    if (ray.direction.y < 0 && way >= 0 && way <= length) return way;
    return {};
}
std::optional<float> distance(const HeightField& field, const Ray& ray, float length) {
    const Vec2 end = Vec2(field.columns - 1, field.rows - 1) * field.cell;
    const Stretch inside = in_box(ray, {0, -INFINITY, 0}, {end.x, INFINITY, end.y});
    // The walk starts where the ray comes over the field, or at its origin if that is already
    // there. Distances in the walk count from `begin`, which is added back at the end.
    const float begin = std::max(inside.enter, 0.0f), way = std::min(inside.leave, length) - begin;
    if (!(way >= 0)) return {};
    const Ray within = {ray.origin + ray.direction * begin, ray.direction};
    std::optional<float> hit;
    const auto visit = [&](int column, int row, float enter, float leave) {
        if (has_cell(field, column, row)) hit = crossing(field, column, row, within, {enter, leave});
        // Returning false ends the walk at the first cell with a hit.
        return !hit;
    };
    walk_cells(from_above(within.origin), from_above(ray.direction), way, field.cell, visit);
    if (hit) *hit += begin;
    return hit;
}

}  // namespace

bool HeightField::valid() const {
    return columns > 1 && rows > 1 && cell > 0.01f && cell < 1e4f && heights.size() == size_t(columns) * rows &&
           std::ranges::all_of(heights, [](float height) { return std::isfinite(height); });
}

bool is_ground(const Solid& solid) {
    return std::holds_alternative<FlatGround>(solid) || std::holds_alternative<HeightField>(solid);
}

std::optional<float> ground_height(const Solid& solid, Vec2 x_and_z) {
    if (const auto* flat = std::get_if<FlatGround>(&solid)) return flat->height;
    const auto* field = std::get_if<HeightField>(&solid);
    if (!field) return {};
    const Vec2 end = Vec2(field->columns - 1, field->rows - 1) * field->cell;
    if (!(x_and_z.x >= 0 && x_and_z.y >= 0 && x_and_z.x <= end.x && x_and_z.y <= end.y)) return {};
    // The far edge belongs to the last cell: with 5 columns of 2 metres, x = 8 gives 4, which
    // becomes cell 3 with a part of 1.
    const int column = std::min(static_cast<int>(x_and_z.x / field->cell), field->columns - 2);
    const int row = std::min(static_cast<int>(x_and_z.y / field->cell), field->rows - 2);
    return height_in_cell(*field, column, row, x_and_z);
}

float reach_of(const Solid& solid) {
    if (const auto* sphere = std::get_if<SolidSphere>(&solid)) return sphere->radius;
    // Half the diagonal seen from above covers the box however it is turned about the upright
    // axis: 6 by 8 metres give 5.
    if (const auto* box = std::get_if<SolidBox>(&solid)) return glm::length(from_above(box->size)) / 2;
    return 0;
}

Vec3 way_out(const Solid& solid, const Capsule& capsule) {
    const float low = capsule.feet.y + capsule.radius;
    const float high = std::max(low, capsule.feet.y + capsule.height - capsule.radius);
    // Both solids are symmetric about height 0, so the point of the capsule's axis closest to that
    // height is also the closest to the solid.
    const Vec3 core = {capsule.feet.x, std::clamp(0.0f, low, high), capsule.feet.z};  // its point nearest the middle
    Vec3 apart = core;
    float room = capsule.radius;
    if (const auto* sphere = std::get_if<SolidSphere>(&solid)) {
        room += sphere->radius;
        if (glm::length(core) <= sphere->radius) return {};
    } else if (const auto* box = std::get_if<SolidBox>(&solid)) {
        apart = core - glm::clamp(core, -box->size / 2.0f, box->size / 2.0f);
    }
    const float distance = glm::length(apart);
    // Nothing to do if they don't touch. A core inside the solid gives zero as well, so a zero
    // result doesn't prove that they are apart.
    if (!(distance > 0 && distance < room)) return {};
    // For a sphere of radius 1, a capsule of radius 0.5 and a core at x = 1.2, `room` is 1.5 and
    // the push is 0.3 along x.
    return apart * ((room - distance) / distance);
}

std::optional<float> distance_to(const Solid& solid, const Ray& ray, float length) {
    return std::visit([&](const auto& shape) { return distance(shape, ray, length); }, solid);
}

std::optional<float> distance_to(const Capsule& capsule, const Ray& ray, float length) {
    const Vec3 low = capsule.feet + UP * capsule.radius;
    const Vec3 high = capsule.feet + UP * std::max(capsule.radius, capsule.height - capsule.radius);
    // The three parts are joined before `entry` looks at them. Otherwise a ray that begins in the
    // pillar and runs up into the top ball would hit that ball from inside the capsule.
    Stretch whole = {INFINITY, -INFINITY};
    for (const Stretch& part :
         {in_sphere(ray, low, capsule.radius), in_sphere(ray, high, capsule.radius), in_pillar(ray, capsule)}) {
        // A missed part has `enter` at 0, which would wrongly become the smallest. If all are
        // missed, `whole` stays inverted and `entry` returns nothing.
        if (part.enter > part.leave) continue;
        whole = {std::min(whole.enter, part.enter), std::max(whole.leave, part.leave)};
    }
    return entry(whole, length);
}
