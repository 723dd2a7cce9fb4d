/*
 * Ties bodies to the grid of static bodies: they are added on entering, settled at the end of the
 * frame, and removed on leaving or destruction. find_place reads the middle and turn that the
 * conversions between world and shape rely on.
 */
#include "engine/scene/static_body.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/core/log.h"
#include "engine/scene/static_bodies.h"

bool among(const Bodies& bodies, const Node3D& body) {
    return std::ranges::any_of(bodies, [&](const Node3D* one) { return one == &body; });
}

StaticBody::StaticBody(static_body options) : Live3D(std::move(options)) {
    auto* field = std::get_if<HeightField>(&shape);
    if (!field || field->valid()) return;
    log_error(
        "the ground of %s is no height field: %d x %d points, %d heights",
        name,
        field->columns,
        field->rows,
        field->heights.size()
    );
    *field = {};
}

// Removing a body that has already left finds nothing and does no harm.
StaticBody::~StaticBody() { static_bodies().remove(*this); }

void StaticBody::entered() {
    static_bodies().add(*this);
    at_frame_end([this] { static_bodies().settle(*this); });
}

void StaticBody::leaving() { static_bodies().remove(*this); }

void StaticBody::find_place() {
    const Mat4 world = world_transform();
    _middle = world[3];
    const Vec2 z_axis = {world[2].x, world[2].z};
    const float length = glm::length(z_axis);
    // Seen from above, a z axis that points straight up has no length; the former direction then
    // stays.
    if (length > 0 && std::holds_alternative<SolidBox>(shape)) _z_axis = z_axis / length;
}

Vec3 StaticBody::turned_to_shape(Vec3 direction) const {
    const Vec2 z = _z_axis;
    // With a z axis of (1, 0), the world's (1, 0, 0) becomes the shape's (0, 0, 1).
    return {direction.x * z.y - direction.z * z.x, direction.y, direction.x * z.x + direction.z * z.y};
}

Vec3 StaticBody::turned_to_world(Vec3 direction) const {
    const Vec2 z = _z_axis;
    return {direction.x * z.y + direction.z * z.x, direction.y, direction.z * z.y - direction.x * z.x};
}
