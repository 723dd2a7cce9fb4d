/*
 * Turns the stored values of 3D nodes into matrices and back, and derives from the nodes above
 * where each one stands in the world. world_transform() works its way up the chain at every call,
 * whereas standing() keeps its result per picture number and skips the matrix work if nothing
 * relevant has changed. Both prefer what carried_transform() returns to the node's own values.
 */
#include "engine/scene/node3d.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>

#include "engine/core/tree.h"
#include "engine/scene/affine.h"
#include "engine/scene/view3d.h"

Mat4 Node3D::transform() const {
    const std::optional<Mat4> carried = carried_transform();
    return carried ? *carried : own_transform();
}

Mat4 Node3D::own_transform() const {
    Mat4 turned = placement(position, rotation, scale);
    if (slant == Vec3(0)) return turned;
    const glm::mat3 axes = glm::mat3_cast(rotation);
    // Leaning is added after scaling, in the units of the space above, so set_transform() can read
    // it back with plain dot products.
    turned[1] += Vec4(axes[0] * slant.x, 0);
    turned[2] += Vec4(axes[0] * slant.y + axes[1] * slant.z, 0);
    return turned;
}

// Any three axes are a turn of three that are scaled, and slanted towards the ones before.
void Node3D::set_transform(const Mat4& transform) {
    // Straightens one axis after another: x = (2, 0, 0) and y = (1, 3, 0) give scale.x 2, slant.x
    // 1 and scale.y 3, since only the part of y across x counts as its length.
    const Vec3 x = transform[0], y = transform[1], z = transform[2];
    position = transform[3];
    scale.x = glm::length(x);
    const Vec3 right = scale.x > 0 ? x / scale.x : Vec3(1, 0, 0);
    slant.x = glm::dot(right, y);
    const Vec3 upwards = y - right * slant.x;
    scale.y = glm::length(upwards);
    const Vec3 up = scale.y > 0 ? upwards / scale.y : facing(right) * Vec3(0, 1, 0);  // anything across
    const Vec3 back = glm::cross(right, up);
    slant.y = glm::dot(right, z);
    slant.z = glm::dot(up, z);
    scale.z = glm::dot(back, z);  // below 0 if it mirrors
    rotation = glm::quat_cast(glm::mat3(right, up, back));

    constexpr float ROUNDING = 1e-6f;
    // own_transform() compares slant with exactly 0, so leftovers of rounding must go for its
    // short way to be taken.
    if (glm::length(slant) < ROUNDING * glm::length(scale)) slant = {};
}

Mat4 Node3D::world_transform() const {
    const Node3D* parent = follows_parent ? above() : nullptr;
    return parent ? affine_product(parent->world_transform(), transform()) : transform();
}

void Node3D::set_world_transform(const Mat4& transform) {
    const Node3D* parent = follows_parent ? above() : nullptr;
    set_transform(parent ? glm::inverse(parent->world_transform()) * transform : transform);
}

void Node3D::look_at(Vec3 world_point, Vec3 up) {
    const Quat wanted = facing(world_point - world_position(), up);
    const Node3D* parent = follows_parent ? above() : nullptr;
    if (!parent) {
        rotation = wanted;
        return;
    }
    glm::mat3 axes(parent->world_transform());
    // Scale has to go first, because quat_cast expects axes of length 1.
    for (int axis = 0; axis < 3; ++axis) axes[axis] = glm::normalize(axes[axis]);
    rotation = glm::normalize(glm::inverse(glm::quat_cast(axes)) * wanted);
}

bool Node3D::visible_in_tree() const {
    const Node3D* parent = above();
    return visible && (!parent || parent->visible_in_tree());
}

void Node3D::parent_changed() { _parent3d = dynamic_cast<Node3D*>(parent()); }

Node3D* Node3D::above() const { return _parent3d ? _parent3d : ancestor<Node3D>(); }

View3D* Node3D::shown_in() const {
    Node3D* node = above();
    while (node && !node->own_world()) node = node->above();
    // The cast requires that nothing but a View3D returns a world of its own.
    return static_cast<View3D*>(node);
}

const Node3D::Standing& Node3D::standing_in_frame() const {
    return standing(~u64(tree().frame_number()));  // no picture counts that far
}

// Most nodes of a crowd stand where they stood: then neither they nor what is below them is worked out again.
const Node3D::Standing& Node3D::standing(u64 picture) const {
    static const Standing MIDDLE;
    static u64 moves = 0;
    if (_picture == picture) return _standing;
    _picture = picture;
    const Node3D* parent = above();
    const Standing& there = parent ? parent->standing(picture) : MIDDLE;
    const View3D* own_view = own_world();
    // View and visibility can change without any movement, so they are renewed before the early
    // returns below.
    _standing.view = own_view ? own_view : there.view;
    _standing.shown = own_view || (there.shown && visible);

    constexpr u64 CARRIED = ~u64(0);
    const Standing& from = follows_parent ? there : MIDDLE;
    const std::optional<Mat4> carried = carried_transform();
    // The counter doesn't get as far as CARRIED, so once nothing carries the node any more, the
    // comparison fails and its own values count again.
    const Placing placing = {carried ? CARRIED : from.moved, position, rotation, scale, slant};
    if (!carried && placing == _placing) return _standing;
    _placing = placing;
    const Mat4 world = affine_product(from.world, carried ? *carried : own_transform());
    // An equal matrix keeps its old number, which spares the nodes below the same work.
    if (world == _standing.world) return _standing;
    _standing.world = world;
    _standing.moved = ++moves;
    return _standing;
}
