// Places in the 3D world. Lengths are metres: x points right, y up, and what faces somewhere faces along its -z.
#pragma once

#include <array>
#include <limits>
#include <span>

#include "engine/core/geometry.h"

inline constexpr Vec3 UP = {0, 1, 0};

inline Vec2 from_above(Vec3 place) { return {place.x, place.z}; }  // as on a map
inline Vec3 levelled(Vec3 way) { return {way.x, 0, way.z}; }
Vec3 unit(Vec3 way);  // of length 1; zero stays zero

// Turns, in radians: `rotation = turn_y(yaw) * turn_x(pitch)` pitches first, then looks round.
Quat turn_x(float angle);
Quat turn_y(float angle);
Quat turn_z(float angle);
Quat facing(Vec3 direction, Vec3 up = UP);  // -z along the direction

// A box along the axes. A new one is empty: it has no place until points are added.
struct Box {
    Vec3 low = Vec3(std::numeric_limits<float>::max());
    Vec3 high = Vec3(std::numeric_limits<float>::lowest());

    bool empty() const { return low.x > high.x; }
    Vec3 centre() const { return (low + high) * 0.5f; }
    Vec3 size() const { return empty() ? Vec3(0) : high - low; }
    float radius() const;  // from the centre to a corner

    void add(Vec3 point);
    void add(const Box& other);
    Box moved(const Mat4& transform) const;  // the box around it once it was moved, turned and scaled
    friend bool operator==(const Box&, const Box&) = default;
};

struct Ray {
    Vec3 origin = {};
    Vec3 direction = {0, 0, -1};  // of length 1
};

// The part of the world that a camera sees.
struct Frustum {
    explicit Frustum(const Mat4& camera_to_clip);
    std::array<Vec4, 6> planes;  // normals point inwards and have length 1; w is the distance from the origin
    bool sees(Vec3 centre, float radius) const;
};
