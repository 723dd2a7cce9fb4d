/*
 * Places an object's shapes on the map and tells how a moving ball meets them. place_shape turns
 * an entry into one of the variant's shapes; hits and way_aside then visit it with HitBy and
 * PushedBy. A caller asks hits first, as way_aside works out a push without checking all that a
 * hit needs. Distances are compared squared, which saves the roots. Nothing is kept between calls.
 */
#include "src/World/Ground/collision_shapes.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace {

float squared(Vec3 v) { return glm::dot(v, v); }
// Vec2 drops z, which is up in this frame, so only the distance on the ground counts.
float level_distance(Vec3 a, Vec3 b) { return glm::distance(Vec2(a), Vec2(b)); }
float part(float value) { return std::clamp(value, 0.0f, 1.0f); }

// Whoever already overlaps a shape can still walk out of it, because only a way that brings him
// nearer is stopped. The comparison is strict: a move straight up or down changes no level
// distance and so is never nearer.
bool comes_nearer(const BallMove& move, Vec3 middle) {
    return level_distance(move.to, middle) < level_distance(move.from, middle);
}

// ---- Distances, squared ----

float distance_to_segment(Vec3 point, Vec3 a, Vec3 b) {
    const Vec3 way = b - a;
    const float length = squared(way);
    // Here length is already the squared length, as the projection needs it. When a and b are the
    // same point it is 0, and the distance to a is taken instead of dividing by it.
    return squared(length > 0 ? a + way * part(glm::dot(point - a, way) / length) - point : a - point);
}

// After C. Ericson, Real-Time Collision Detection, 5.1.9.
float distance_of_segments(Vec3 p1, Vec3 q1, Vec3 p2, Vec3 q2) {
    constexpr float POINT = 1e-6f, PARALLEL = 1e-9f;
    const Vec3 d1 = q1 - p1, d2 = q2 - p2, r = p1 - p2;
    const float a = squared(d1), e = squared(d2), f = glm::dot(d2, r);
    // Segments as short as points are handled apart, since their a or e would be a divisor near
    // zero below.
    if (a <= POINT && e <= POINT) return squared(r);
    float s = 0, t = 0;
    if (a <= POINT) {
        t = part(f / e);
    } else {
        const float c = glm::dot(d1, r);
        if (e <= POINT) {
            s = part(-c / a);
        } else {
            const float b = glm::dot(d1, d2), denominator = a * e - b * b;
            // Parallel segments have no single nearest pair, so s starts at 0 and t is found from
            // there.
            s = denominator > PARALLEL ? part((b * f - c * e) / denominator) : 0;
            t = (b * s + f) / e;
            // Once t is held at an end of the second segment, the s found before no longer belongs
            // to it and is worked out again for that end.
            if (t < 0) t = 0, s = part(-c / a);
            else if (t > 1) t = 1, s = part((b - c) / a);
        }
    }
    return squared(p1 + d1 * s - (p2 + d2 * t));
}

// ---- Does a move hit? ----

struct HitBy {
    const BallMove& move;

    bool operator()(const PlacedSphere& sphere) const {
        const float reach = sphere.radius + move.radius;
        return distance_to_segment(sphere.centre, move.from, move.to) < reach * reach &&
               comes_nearer(move, sphere.centre);
    }

    bool operator()(const PlacedPlane& plane) const {
        const float radius = move.radius;
        // A cheap way out before the edges are tested. The three radii and the length of the move
        // leave room around the plane's own reach.
        const float farthest = plane.reach + 3 * radius + glm::distance(move.from, move.to);
        if (glm::distance(move.to, plane.centre) > farthest) return false;
        const float after = glm::dot(plane.normal, move.to - plane.centre);
        const float before = glm::dot(plane.normal, move.from - plane.centre);
        const bool crosses = (after > 0 && before < 0) || (after < 0 && before > 0);
        if (!crosses && std::abs(after) > radius) return false;
        const Vec3 from_first = move.to - plane.first, from_last = move.to - plane.last;
        // Each edge has a direction pointing inwards. A value above -radius means that the ball's
        // middle is inside that edge or less than a radius outside it.
        const bool over_it = glm::dot(from_first, plane.inwards[0]) > -radius &&
                             glm::dot(from_first, plane.inwards[1]) > -radius &&
                             glm::dot(from_last, plane.inwards[2]) > -radius &&
                             glm::dot(from_last, plane.inwards[3]) > -radius;
        // Only an end nearer to the plane than the start is a hit, so a ball that touches it can
        // still back away.
        return over_it && std::abs(after) < std::abs(before);
    }

    bool operator()(const PlacedCylinder& cylinder) const {
        if (touches(cylinder, move.from, move.to) && comes_nearer(move, cylinder.foot)) return true;
        const float length = glm::distance(move.from, move.to);
        if (move.radius <= 1e-4f || length < 2 * move.radius) return false;
        // A fast one may have passed through.
        const int steps = static_cast<int>(2 * length / move.radius);
        // The test above looks at the end of the move, which may lie beyond the cylinder and
        // farther from it than the start. So points about half a radius apart are tried too:
        // radius 40 and length 100 give 5 steps of 20. Step 0 is left out, since the start is not
        // nearer than itself.
        for (int step = 1; step <= steps; ++step) {
            const Vec3 point = glm::mix(move.from, move.to, float(step) / float(steps));
            if (touches(cylinder, point, point) && comes_nearer({move.from, point, move.radius}, cylinder.foot))
                return true;
        }
        return false;
    }
    bool touches(const PlacedCylinder& cylinder, Vec3 from, Vec3 to) const {
        const Vec3 foot = cylinder.foot, top = foot + Vec3(0, 0, cylinder.height);
        // Only the height at the end of the move decides whether the ball is above or below the
        // cylinder.
        if (to.z + move.radius < foot.z || to.z - move.radius > top.z) return false;
        const float reach = cylinder.radius + move.radius;
        return distance_of_segments(from, to, foot, top) <= reach * reach;
    }

    bool operator()(const PlacedBox& box) const {
        return within(move.to, box.low, box.high) || within(move.from, box.low, box.high);
    }
    // The point is turned the way that the box was, not back: so do the servers.
    bool operator()(const PlacedTurnedBox& box) const {
        const auto inside = [&](Vec3 point) {
            return within(box.turn * (point - box.centre) + box.centre, box.low, box.high);
        };
        return inside(move.to) || inside(move.from);
    }
    bool within(Vec3 point, Vec3 low, Vec3 high) const {
        // Clamping gives the point of the box nearest to the ball. The distance to it is level, so
        // height plays no part.
        return level_distance(glm::min(glm::max(point, low), high), point) <= move.radius;
    }
};

// ---- How far aside? ----

struct PushedBy {
    const BallMove& move;

    Vec3 operator()(const PlacedSphere& sphere) const {
        return around(move.to - move.from, sphere.centre, sphere.radius);
    }
    Vec3 operator()(const PlacedCylinder& cylinder) const {
        const Vec3 way = move.to - move.from;
        // Flattened to the height of the ball's end, the cylinder is a circle, and the push stays
        // level.
        return around({way.x, way.y, 0}, {cylinder.foot.x, cylinder.foot.y, move.to.z}, cylinder.radius);
    }
    Vec3 operator()(const PlacedPlane& plane) const {
        const Vec3 way = move.to - move.from;
        const float towards = glm::dot(plane.normal, way);
        if (std::abs(towards) <= 1e-4f) return {};
        // Going back by this share of the way puts the ball's middle on the plane; the next line
        // moves it a radius to the side it came from. With normal x, radius 40 and a move from -60
        // to -10, back is 0.2: 10 forward to the plane, then 40 back, so the ball ends at -40.
        const float back = -glm::dot(plane.normal, move.to - plane.centre) / towards;
        return way * back - plane.normal * (towards >= 0 ? move.radius : -move.radius);
    }
    Vec3 operator()(const PlacedBox&) const { return {}; }  // boxes only stop
    Vec3 operator()(const PlacedTurnedBox&) const { return {}; }

    // To the side of the way, where it is nearer.
    Vec3 around(Vec3 way, Vec3 middle, float radius) const {
        const Vec3 inside = move.to - middle;
        const float reach = move.radius + radius;
        if (squared(inside) >= reach * reach) return {};
        const Vec3 aside = glm::cross(way, Vec3(0, 0, 1));
        const float s = -glm::dot(aside, inside), q = reach * reach - squared(inside);
        if (s * s - 4 * q <= 0) return {};
        const float root = std::sqrt(s * s - 4 * q), t1 = (-s - root) / 2, t2 = (-s + root) / 2;
        // The root nearer to zero is the shorter push. With way (10, 0, 0), reach 60 and inside
        // (-10, 58, 0), s is 580 and q is 136; t2 is about -0.23, and the push is about (0, 1.17,
        // 0), away from the middle.
        return aside * ((std::abs(t1) <= std::abs(t2) ? t1 : t2) / 2);
    }
};

// The shape's own turn goes around its own middle first; only then do its position and the
// object's turn and place apply. A turn of almost no length counts as none. The reach, half the
// width plus half the length, is never less than half the diagonal: 30 and 40 give 70, where 50
// would do.
PlacedPlane place_plane(const ShapeEntry& shape, const Standing& object) {
    const Quat turn = glm::length(shape.turn) > 1e-4f ? glm::normalize(shape.turn) : Quat(1, 0, 0, 0);
    const float half_width = shape.size.x / 2, half_length = shape.size.y / 2;
    const auto corner = [&](float x, float y) { return object.placed(turn * Vec3(x, y, 0) + shape.position); };
    const Vec3 k0 = corner(-half_width, -half_length), k1 = corner(half_width, -half_length);
    const Vec3 k2 = corner(-half_width, half_length), k3 = corner(half_width, half_length);
    const Vec3 l0 = unit(k1 - k0), l1 = unit(k2 - k0), l2 = unit(k1 - k3), l3 = unit(k2 - k3);
    const Vec3 n = unit(glm::cross(l0, l1));
    return {
        .centre = object.placed(shape.position),
        .first = k0,
        .last = k3,
        .normal = n,
        .reach = half_width + half_length,
        .inwards = {glm::cross(n, l0), glm::cross(l1, n), glm::cross(l2, n), glm::cross(n, l3)},
    };
}

}  // namespace

// What size means depends on the type: a radius in x for spheres, radius and height in x and y for
// cylinders, half the sides for boxes. An AABB_T has two corners turned with the object, while an
// OBB keeps its corners unturned and carries the turn along for HitBy.
std::optional<PlacedShape> place_shape(const ShapeEntry& shape, const Standing& object) {
    const Vec3 middle = object.placed(shape.position);
    switch (shape.type) {
        case ShapeEntry::PLANE: return place_plane(shape, object);
        case ShapeEntry::SPHERE: return PlacedSphere{middle, shape.size.x};
        case ShapeEntry::CYLINDER: return PlacedCylinder{middle, shape.size.x, shape.size.y};
        case ShapeEntry::AABB_T:
            return PlacedBox{object.placed(shape.position - shape.size), object.placed(shape.position + shape.size)};
        case ShapeEntry::OBB: return PlacedTurnedBox{middle, middle - shape.size, middle + shape.size, object.turn};
        default: return {};
    }
}

int type_of(const PlacedShape& shape) {
    // Must stay in the order of the types in PlacedShape, because the variant's index picks from
    // it. The index is not the type itself: a sphere has index 1 but type 2.
    constexpr ShapeEntry::Type TYPES[] = {
        ShapeEntry::PLANE,
        ShapeEntry::SPHERE,
        ShapeEntry::CYLINDER,
        ShapeEntry::AABB_T,
        ShapeEntry::OBB,
    };
    return TYPES[shape.index()];
}

bool hits(const BallMove& move, const PlacedShape& shape) { return std::visit(HitBy{move}, shape); }
Vec3 way_aside(const BallMove& move, const PlacedShape& shape) { return std::visit(PushedBy{move}, shape); }
