// Places: of nodes among each other, and between the world and a camera's picture.
#include <functional>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <numbers>

#include "engine/scene/camera.h"
#include "engine/scene/skeleton.h"
#include "engine/scene/view3d.h"
#include "tests/kit/game_test.h"

namespace {

constexpr float PI = std::numbers::pi_v<float>;

using Node3DTest = GameTest;

bool close(Vec3 a, Vec3 b) { return glm::distance(a, b) < 1e-4f; }
// Each column is cut to its first three numbers, so the bottom row is not compared.
bool close(const Mat4& a, const Mat4& b) {
    for (int axis = 0; axis < 4; ++axis)
        if (!close(a[axis], b[axis])) return false;
    return true;
}

// Covers a plain turn, a slanted, a mirrored and a flattened matrix; a node has to give back each
// one it was given.
TEST_F(Node3DTest, TakesAnyTransform) {
    const Mat4 turned = glm::rotate(glm::translate(Mat4(1), Vec3(1, 2, 3)), 1.2f, glm::normalize(Vec3(1, 2, -1)));
    Mat4 slanted = glm::scale(turned, Vec3(2, 0.5f, 3));
    // Leaning the z axis towards x leaves the axes no longer at right angles, which a rotation and
    // a scale alone can't express.
    slanted[2] += slanted[0] * 0.4f;
    Mat4 flat = turned;
    flat[1] = Vec4(0);
    for (const Mat4& wanted : {turned, slanted, glm::scale(turned, Vec3(1, -1, 1)), flat}) {
        Node3D node;
        node.set_transform(wanted);
        EXPECT_TRUE(close(node.transform(), wanted));
    }
}

TEST_F(Node3DTest, FollowsTheNearest3DNodeAbove) {
    Node3D& parent = root.add(node3d{.position = {10, 0, 0}, .rotation = turn_y(PI / 2), .scale = Vec3(2)});
    Node3D& child = parent.add<Node>("plain").add(node3d{.position = {0, 0, -1}});
    // The plain node between has no place and is passed over. (0, 0, -1) is doubled to (0, 0, -2),
    // the quarter turn makes that (-2, 0, 0), and the parent's 10 gives 8.
    EXPECT_TRUE(close(child.world_position(), {8, 0, 0}));
    child.follows_parent = false;
    EXPECT_TRUE(close(child.world_position(), {0, 0, -1}));
    child.follows_parent = true;

    // The parent is turned and scaled, so the node has to work out a local transform that leads
    // back to this place.
    child.set_world_transform(glm::translate(Mat4(1), Vec3(1, 2, 3)));
    EXPECT_TRUE(close(child.world_position(), {1, 2, 3}));
    child.look_at({1, 2, 8});
    // A node looks along its negative z axis, so the third column points away from the target. The
    // parent's scale is still in it, hence the normalizing.
    EXPECT_TRUE(close(glm::normalize(Vec3(child.world_transform()[2])), {0, 0, -1}));
    child.look_at({1, 9, 3});  // straight up, where "up" is of no help
    EXPECT_TRUE(close(glm::normalize(Vec3(child.world_transform()[2])), {0, -1, 0}));

    parent.visible = false;
    EXPECT_FALSE(child.visible_in_tree());
}

TEST_F(Node3DTest, StandsForAPictureWhereItIsInTheWorld) {
    Node3D& first = root.add(node3d{.position = {1, 0, 0}});
    View3D& view = root.add(view3d{.position = {5, 5, 5}});
    Node3D& child = first.add(node3d{.position = {0, 1, 0}});
    // The cast comes before the shift because a 32-bit int can't be shifted by 40. Each ++picture
    // asks as if for a new picture.
    u64 picture = u64(1) << 40;
    EXPECT_TRUE(close(child.standing(++picture).world, child.world_transform()));
    // Moves the parent, not the child: a place remembered from the last picture must notice
    // changes further up.
    first.position.x = 7;
    EXPECT_TRUE(close(child.standing(++picture).world, child.world_transform()));
    child.move_to(view);
    EXPECT_EQ(child.standing(++picture).view, &view);
    EXPECT_TRUE(close(child.standing(picture).world, child.world_transform()));
}

// The sword hangs on the hand, the hand on a bone of the body, and the body on a node. Each move
// touches another link of that chain, and the sword's place must follow.
TEST_F(Node3DTest, StandsWhereItWasUntilSomethingMovesIt) {
    const auto bones = std::make_shared<const Bones>(std::vector<Bone>{{.name = "hand"}});
    Node3D& first = root.add(node3d{.position = {1, 0, 0}});
    Node3D& second = root.add(node3d{.position = {2, 0, 0}});
    Skeleton& body = first.add(skeleton{.bones = bones});
    BoneAttachment& hand = body.add(bone_attachment{.bone = "hand"});
    Node3D& sword = hand.add(node3d{.position = {0, 1, 0}});
    u64 picture = u64(1) << 41;
    // The moves build on each other, so their order counts. The second node moves while the hand
    // does not follow it, and the last step must then pick up the change that was made meanwhile.
    const std::function<void()> moves[] = {
        [] {},
        [&] { first.scale.y = 3; },
        [&] {
            body.set_pose(0, {.position = {0, 0, 5}});
        },
        [&] { body.move_to(second); },
        [&] { hand.move_to(second); },  // which has no bones, so it hangs there by its own place
        [&] { hand.follows_parent = false; },
        [&] { second.position.x = 9; },
        [&] { hand.follows_parent = true; },
    };
    for (const auto& move : moves) {
        move();
        EXPECT_TRUE(close(sword.standing(++picture).world, sword.world_transform())) << "move " << &move - moves;
        // Asked for the same picture as the line above, then for a new one with nothing changed
        // between: the value must stay, or things at rest would pass for moving ones.
        const u64 moved = sword.standing(picture).moved;
        EXPECT_EQ(sword.standing(++picture).moved, moved) << "nothing has";
    }
}

TEST_F(Node3DTest, CameraFindsPointsAndRaysOfItsPicture) {
    main_view.size = {800, 400};
    // The tiny scale must not reach the camera: near and far would shrink to 0.01 and 1, and the
    // point 10 ahead would be out of sight.
    Node3D& arm = root.add(node3d{.position = {3, 1, 0}, .rotation = turn_y(0.4f), .scale = Vec3(0.01f)});
    Camera& eye = arm.add(camera{.field_of_view = 90, .near = 1, .far = 100});
    EXPECT_EQ(active_camera(), &eye);
    const Vec3 ahead = arm.rotation * Vec3(0, 0, -10);
    ASSERT_TRUE(eye.on_picture(arm.position + ahead));
    EXPECT_LT(glm::distance(*eye.on_picture(arm.position + ahead), {400, 200}), 0.01f);
    EXPECT_FALSE(eye.on_picture(arm.position - ahead));
    EXPECT_TRUE(eye.frustum().sees(arm.position + ahead, 0));
    // The near plane lies 1 ahead and the point 10 behind, 11 apart: a ball of radius 9 does not
    // reach it, one of 12 does.
    EXPECT_FALSE(eye.frustum().sees(arm.position - ahead, 9));
    EXPECT_TRUE(eye.frustum().sees(arm.position - ahead, 12));

    for (const float flat_height : {0.0f, 8.0f})
        for (const Vec2& offset : {Vec2(0), Vec2(0.5f, -0.25f)}) {
            eye.flat_height = flat_height;
            eye.offset = offset;
            // There and back: a point along the ray through a spot of the picture must land on
            // that spot again, whatever flat_height and offset are.
            const Ray ray = eye.ray({100, 350});
            const std::optional<Vec2> back = eye.on_picture(ray.origin + ray.direction * 20.0f);
            ASSERT_TRUE(back);
            EXPECT_LT(glm::distance(*back, {100, 350}), 0.1f);
        }

    Camera& other = root.add(camera{});
    // A camera added later does not take over by itself; once the active one is freed, the earlier
    // one has to step in again.
    EXPECT_EQ(active_camera(), &eye);
    other.make_active();
    EXPECT_TRUE(other.active());
    other.free();
    EXPECT_TRUE(eye.active());
}

}  // namespace
