// How something lies on the screen: where, in which tint, and how much of it shows.
#pragma once

#include <cmath>

#include "engine/core/geometry.h"

// Moved, turned, and scaled alike in both directions.
struct Transform2D {
    Vec2 right = {1, 0};  // what a step of one to the right becomes
    Vec2 origin = {};

    Vec2 direction(Vec2 own) const { return {right.x * own.x - right.y * own.y, right.y * own.x + right.x * own.y}; }
    Vec2 operator()(Vec2 own_point) const { return origin + direction(own_point); }
    Vec2 undone(Vec2 point) const {
        const Vec2 way = point - origin;
        const float squared = right.x * right.x + right.y * right.y;
        return Vec2{right.x * way.x + right.y * way.y, right.x * way.y - right.y * way.x} / squared;
    }
    float scale() const { return std::hypot(right.x, right.y); }
    bool upright() const { return right.y == 0 && right.x > 0; }

    friend Transform2D operator*(const Transform2D& outer, const Transform2D& inner) {
        return {outer.direction(inner.right), outer(inner.origin)};
    }
    friend bool operator==(const Transform2D&, const Transform2D&) = default;
};

inline Transform2D moved(Vec2 way) { return {.origin = way}; }

// About a point that stays where it is; the angle in radians, clockwise.
inline Transform2D turned(Vec2 pivot, float scale, float angle) {
    const Transform2D turn = {.right = {scale * std::cos(angle), scale * std::sin(angle)}};
    return {turn.right, pivot - turn.direction(pivot)};
}

// Nothing is drawn outside of it. In pixels of the screen.
struct Clip {
    static constexpr float BEYOND = 1e6f;
    Rect rect = {{-BEYOND, -BEYOND}, {2 * BEYOND, 2 * BEYOND}};
    Vec2 middle = {};
    float radius = 0;  // of a circle around `middle`; 0: there is none
    friend bool operator==(const Clip&, const Clip&) = default;
};

struct View {
    Transform2D at = {};  // from units of the control to pixels of the screen
    Color tint = {};
    Clip clip = {};
    friend bool operator==(const View&, const View&) = default;
};
