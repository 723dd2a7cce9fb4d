// Nodes with a place in the 3D world. They move with the nearest 3D node above them, and are hidden with it.
//
//     Node3D& mount = actor.add(node3d{.name = "Mount", .rotation = turn_y(PI)}(horse->instance()));
//     mount.position.y += 0.2f;
//
// The small letter describes, the capital lives; options are given in the order in which they are listed. Place,
// turn and scale are plain values: change them whenever you like.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "engine/core/node.h"
#include "engine/core/numbers.h"
#include "engine/scene/space.h"

class View3D;

template <class Class, class Options, class... Children>
std::unique_ptr<Class> make_node3d(Options options, Children... children) {
    auto made = std::make_unique<Class>(std::move(options));
    (made->add(std::move(children)), ...);
    return made;
}

// What every 3D node's options begin with. A macro, because C++20's named options don't reach into base classes.
#define NODE3D_OPTIONS(Class)                                                                \
    using Described = class Class;                                                           \
    template <class... Children> std::unique_ptr<Class> operator()(Children... children)&& { \
        return make_node3d<Class>(std::move(*this), std::move(children)...);                 \
    }                                                                                        \
    std::string name = {};                                                                   \
    Vec3 position = {};                                                                      \
    Quat rotation = {};                                                                      \
    Vec3 scale = Vec3(1);                                                                    \
    bool visible = true;

struct node3d {
    NODE3D_OPTIONS(Node3D)
};

class Node3D : public Node {
public:
    template <Description Options = node3d> explicit Node3D(const Options& options = {})
        : Node(options.name),
          position(options.position),
          rotation(options.rotation),
          scale(options.scale),
          visible(options.visible) {}

    Vec3 position;
    Quat rotation;
    Vec3 scale;
    Vec3 slant = {};  // how far y leans towards x, z towards x, and z towards y; only set_transform() leaves some
    bool visible;
    bool follows_parent = true;  // false: its place counts from the middle of the world

    Mat4 transform() const;  // from its own space to that of the 3D node above
    void set_transform(const Mat4& transform);
    Mat4 world_transform() const;
    void set_world_transform(const Mat4& transform);
    Vec3 world_position() const { return Vec3(world_transform()[3]); }
    void look_at(Vec3 world_point, Vec3 up = UP);  // turns its -z there

    bool visible_in_tree() const;  // it and all 3D nodes above
    Node3D* above() const;         // the nearest 3D node above it
    View3D* shown_in() const;      // the off-screen view whose world it stands in; null: it is in the window

    // Once more, with the 3D nodes and the animation players below it, but with bones at rest. Meshes, materials and
    // clips are shared. So a tree that was built once, and never entered the world, is a template for any number.
    std::unique_ptr<Node3D> copy() const;
    std::unique_ptr<Node3D> copy_alone() const;  // without what is below it

    // While a picture is drawn nothing moves, so each node works out its place only once for it.
    struct Standing {
        Mat4 world = Mat4(1);
        const View3D* view = nullptr;
        bool shown = true;
        u64 moved = 0;  // another number whenever `world` has changed; no two nodes have the same, but for 0: never
    };
    const Standing& standing(u64 picture) const;
    const Standing& standing_in_frame() const;  // for those who are updated: what is above them has moved already

protected:
    void parent_changed() override;
    Mat4 own_transform() const;                                           // by the values above
    virtual std::optional<Mat4> carried_transform() const { return {}; }  // in place of that one, if something moves it

private:
    virtual const View3D* own_world() const { return nullptr; }  // a view's, for all that is below it
    virtual std::unique_ptr<Node3D> copy_options() const { return std::make_unique<Node3D>(); }

    struct Placing {  // what `world` was worked out from
        u64 above_moved = 0;
        Vec3 position = {};
        Quat rotation = {};
        Vec3 scale = Vec3(1);
        Vec3 slant = {};
        friend bool operator==(const Placing&, const Placing&) = default;
    };
    mutable Standing _standing;
    mutable Placing _placing;
    mutable u64 _picture = 0;
    Node3D* _parent3d = nullptr;  // its parent, if that is one
};

// A 3D node with options of its own: `class Camera : public Live3D<camera>`. What the options say, the living node
// has under the same name.
template <class Options> class Live3D : public Node3D, public Options {
public:
    explicit Live3D(Options options = {}) : Node3D(options), Options(std::move(options)) {}
    // Node3D has taken over the common options; those in `Options` are of no more use.
    using Node3D::name, Node3D::position, Node3D::rotation, Node3D::scale, Node3D::visible;

private:
    std::unique_ptr<Node3D> copy_options() const override {
        return std::make_unique<typename Options::Described>(static_cast<const Options&>(*this));
    }
};
