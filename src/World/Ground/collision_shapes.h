// The shapes that stop who walks into them: placed on a map, counted in the frame of src/World/Objects/object_frame.h.
//
// Which moves they stop and how far they push aside is known to the servers and to every player. So these formulas stay
// as they are, even where better ones come to mind.
#pragma once

#include <array>
#include <optional>
#include <variant>

#include "engine/scene/space.h"

// A shape as the file of all objects has it.
struct ShapeEntry {
    enum Type { PLANE = 0, SPHERE = 2, CYLINDER = 3, AABB_T = 4, OBB = 5 };
    int type = 0;
    Vec3 position = {};
    Vec3 size = {};
    Quat turn = {};  // of planes
};

struct PlacedPlane {
    Vec3 centre;
    Vec3 first, last;  // corners that face each other
    Vec3 normal;
    float reach;
    std::array<Vec3, 4> inwards;  // from its edges
};
struct PlacedSphere {
    Vec3 centre;
    float radius;
};
struct PlacedCylinder {
    Vec3 foot;
    float radius;
    float height;
};
struct PlacedBox {
    Vec3 low, high;  // turned with the object, so not always in this order
};
struct PlacedTurnedBox {
    Vec3 centre;
    Vec3 low, high;
    Quat turn;
};
using PlacedShape = std::variant<PlacedPlane, PlacedSphere, PlacedCylinder, PlacedBox, PlacedTurnedBox>;

struct Standing {  // an object's place and turn
    Vec3 origin = {};
    Quat turn = {};
    Vec3 placed(Vec3 own) const { return turn * own + origin; }
};
std::optional<PlacedShape> place_shape(const ShapeEntry& shape, const Standing& object);  // nothing for unknown types
int type_of(const PlacedShape& shape);

struct BallMove {
    Vec3 from, to;
    float radius;
};
bool hits(const BallMove& move, const PlacedShape& shape);
Vec3 way_aside(const BallMove& move, const PlacedShape& shape);  // what to add to a move that hits
