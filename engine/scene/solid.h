// Shapes that stop characters and rays.
//
// Their sizes are metres, whatever the scale of their node, and they stand upright: of its turns only those about
// the vertical axis count, and only for boxes. The functions here count every place from the node.
#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "engine/scene/space.h"

struct SolidSphere {
    float radius = 0.5f;
};
struct SolidBox {
    Vec3 size = Vec3(1);
};
// Ground carries the feet of those who walk on it.
struct FlatGround {  // without end
    float height = 0;
};
struct HeightField {  // its first point is at the node; from there it reaches towards +x and +z
    int columns = 0;
    int rows = 0;
    float cell = 1;                   // from one point to the next
    std::vector<float> heights = {};  // row after row; cells are cut from their first corner to the one across

    bool valid() const;
};
using Solid = std::variant<SolidSphere, SolidBox, FlatGround, HeightField>;

struct Capsule {  // upright
    Vec3 feet = {};
    float radius = 0.3f;
    float height = 1.8f;  // with its round ends
};

bool is_ground(const Solid& solid);
std::optional<float> ground_height(const Solid& solid, Vec2 x_and_z);  // nothing beside it, and for what isn't ground
float reach_of(const Solid& solid);  // how far a sphere or box reaches from its middle, seen from above

// The shortest way out of a sphere or box; zero if they don't touch. A capsule whose inmost line is inside was put
// there, and is let through.
Vec3 way_out(const Solid& solid, const Capsule& capsule);

// How far along the ray its surface is. What the ray begins in is not hit.
std::optional<float> distance_to(const Solid& solid, const Ray& ray, float length);
std::optional<float> distance_to(const Capsule& capsule, const Ray& ray, float length);
