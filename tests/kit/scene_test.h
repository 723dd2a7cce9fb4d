// A 3D world that is drawn without a display.
//
//     TEST_F(MyScene, RedBall) {
//         view.add(mesh_node{.mesh = make_mesh({sphere_surface(1)}), .material = red});
//         EXPECT_GT(color_at(MIDDLE).r, 0.9f);
//         expect_picture("red_ball", view.capture());  // see tests/kit/picture_test.h
//     }
#pragma once

#include "engine/scene/camera.h"
#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/view3d.h"
#include "tests/kit/game_test.h"

class SceneTest : public GameTest {
protected:
    SceneTest();

    static constexpr Vec2 MIDDLE = {0.5f, 0.5f}, CORNER = {0, 0};
    Color color_at(Vec2 part);  // of the picture, as it looks now

    View3D& view = root.add(view3d{.settings = {.size = {320, 240}, .samples = 1}});
    Camera& eye = view.add(camera{.position = {0, 0, 5}, .field_of_view = 45});
    Environment& around = view.add(environment{.background = {0, 0, 0}, .ambient = {1, 1, 1}});
};
