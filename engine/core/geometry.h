// Points, directions, turns and colours.
#pragma once

#include <glm/ext/matrix_float4x4.hpp>
#include <glm/ext/quaternion_float.hpp>
#include <glm/ext/vector_float2.hpp>
#include <glm/ext/vector_float3.hpp>
#include <glm/ext/vector_float4.hpp>

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

struct Rect {
    Vec2 position = {};
    Vec2 size = {};

    Vec2 end() const { return position + size; }
    bool contains(Vec2 point) const {
        const Vec2 corner = end();
        return point.x >= position.x && point.y >= position.y && point.x < corner.x && point.y < corner.y;
    }
    bool meets(const Rect& other) const {  // never what has no place at all, because it is scaled to nothing
        const Vec2 corner = end(), other_corner = other.end();
        return position.x < other_corner.x && position.y < other_corner.y && other.position.x < corner.x &&
               other.position.y < corner.y;
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

// As one sees it on the screen: 0.5 is half as bright to the eye. A tint may go above 1.
struct Color {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    friend bool operator==(Color, Color) = default;
    friend Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
};
