// The world from above, as the window's own camera never sees it.
#include "src/World/Player/minimap_renderer.h"

#include "tests/kit/scene_test.h"

namespace {

// The map is given its player before it enters the tree, and has no texture until then. The red
// ball, 30 m to the east, shows which way the picture lies.
TEST_F(SceneTest, TheMapFollowsThePlayer) {
    Node3D& player = root.add(node3d{.position = {100, 5, 100}});
    const auto red = make_material(standard_material{.color = {1, 0, 0}, .lit = false});
    root.add(mesh_node{.position = {130, 5, 100}, .mesh = make_mesh({sphere_surface(12)}), .material = red});
    auto made = std::make_unique<MinimapRenderer>();
    made->player = player;
    EXPECT_FALSE(made->get_texture());
    MinimapRenderer& map = root.add(std::move(made));
    View3D& picture = *map.child<View3D>();
    const Camera& eye_above = *picture.child<Camera>();

    // One frame of 0.07 s is too short for an update and two are enough, as the steps further down
    // show.
    frame(0.07);
    frame(0.07);
    // The eye is 40 m above the player.
    EXPECT_EQ(eye_above.position, Vec3(100, 45, 100));
    const Image seen = picture.capture();
    EXPECT_GT(seen.color(192, 128).r, 0.9f);  // east lies to the right
    EXPECT_LT(seen.color(64, 128).r, 0.2f);

    player.position.x = 130;
    frame(0.07);
    EXPECT_EQ(eye_above.position.x, 100);
    frame(0.07);
    EXPECT_EQ(eye_above.position.x, 130);
    player.position.x = 140;
    map.force_update();
    EXPECT_EQ(eye_above.position.x, 140);
    // Without a player the eye stays where it was.
    player.free();
    frame(1);
    EXPECT_EQ(eye_above.position.x, 140);
}

}  // namespace
