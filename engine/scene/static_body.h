// Bodies that stand in the way: ground, walls, and things that can be pointed at.
//
//     world.add(static_body{.name = "Wall", .position = {5, 0, 0}, .shape = SolidBox{{1, 12, 14}}});
//
// A static body stays for good as it stands at the end of the frame in which it came into the tree, so thousands of
// them far away cost nothing. All worlds share one space: put no bodies into off-screen views.
#pragma once

#include <vector>

#include "engine/scene/node3d.h"
#include "engine/scene/solid.h"

// Some of them, which somebody passes through.
using Bodies = std::vector<Ref<Node3D>>;
bool among(const Bodies& bodies, const Node3D& body);

struct static_body {
    NODE3D_OPTIONS(StaticBody)
    u32 layers = 1;  // stops those whose mask shares one of these bits
    Solid shape = SolidSphere();
};

class StaticBody : public Live3D<static_body> {
public:
    explicit StaticBody(static_body options = {});
    ~StaticBody() override;

    // From the world to the shape's own space, and back.
    Vec3 to_shape(Vec3 world_point) const { return turned_to_shape(world_point - _middle); }
    Ray to_shape(const Ray& ray) const { return {to_shape(ray.origin), turned_to_shape(ray.direction)}; }
    Vec3 turned_to_shape(Vec3 direction) const;
    Vec3 turned_to_world(Vec3 direction) const;

private:
    friend class StaticBodies;
    void entered() override;
    void leaving() override;
    void find_place();

    struct Cells {  // those that it touches; none: it concerns all
        int first_column = 0, last_column = -1;
        int first_row = 0, last_row = -1;
    };

    Vec3 _middle = {};
    Vec2 _z_axis = {0, 1};  // of the shape, along the world's x and z
    Cells _cells = {};
    bool _settled = false;
};
