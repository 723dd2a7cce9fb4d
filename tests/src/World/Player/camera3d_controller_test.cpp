/*
 * Checks a camera that circles the player. Pointer events, touch calls and direct assignments all
 * change the same zoom and angles, and the eye is placed from them as time is played, kept above
 * the ground. The limits of the zoom hold at once, without a frame. Zoom and angle outlive a
 * controller: the next one starts with them.
 */
#include "src/World/Player/camera3d_controller.h"

#include <glm/geometric.hpp>

#include "engine/files/settings.h"
#include "engine/scene/material.h"
#include "tests/kit/world_test.h"

namespace {

class OrbitCameraTest : public WorldTest {
protected:
    // The release ends the drag, so that the next one starts afresh at (300, 300). The time played
    // lets the camera follow.
    void drag(Vec2 way) {
        tree().input.pointer({.position = {300, 300}, .button = 2});
        tree().input.pointer({.kind = PointerEvent::motion, .position = Vec2(300) + way, .button = 2});
        tree().input.pointer({.kind = PointerEvent::release, .position = Vec2(300) + way, .button = 2});
        play(0.2);
    }
    Camera3DController& view = *world->child<Camera3DController>();
};

TEST_F(OrbitCameraTest, CirclesAroundThePlayer) {
    world->set_player_position(100, 100);
    play(FRAME);
    const Vec3 behind = view.get_camera()->position - player->position;
    EXPECT_NEAR(view.distanza_effettiva(), 15.5f, 0.01f);
    EXPECT_GT(behind.z, 10);
    EXPECT_NEAR(behind.x, 0, 0.01f);
    // The eye is on the +z side of him, so forward is -z.
    EXPECT_EQ(view.get_direzione_avanti(), Vec3(0, 0, -1));

    tree().input.pointer({.kind = PointerEvent::wheel, .movement = {0, 1}});
    play(0.2);
    EXPECT_NEAR(view.distanza_zoom, 15.5f - 0.71f, 0.02f);
    drag({-100, 0});
    EXPECT_GT(view.rotazione_y, 30);
    drag({0, 5000});
    // The drag is far longer than needed, and the pitch stops at its limit.
    EXPECT_EQ(view.rotazione_x, -80);

    // Neither is a ratio that fingers would make. After both the zoom is still a usable number,
    // held at its ceiling of 25.
    view.touch_zoom_rapporto(0);
    view.touch_zoom_rapporto(100);
    EXPECT_EQ(view.distanza_zoom, 25);
    // A setting of 1 raises the ceiling to 35 and 0 takes it back to 25, which also pulls in a
    // zoom that is beyond it.
    view.imposta_distanza_max(1);
    view.touch_zoom(100);
    EXPECT_EQ(view.distanza_zoom, 35);
    view.imposta_distanza_max(0);
    EXPECT_EQ(view.distanza_zoom, 25);
}

TEST_F(OrbitCameraTest, StaysAboveTheGround) {
    world->set_player_position(100, 100);
    view.rotazione_y = 90;  // the eye stands uphill
    view.rotazione_x = 0;
    play(0.1);
    const Vec3 eye = view.get_camera()->position;
    EXPECT_GE(eye.y, eye.x * SLOPE + 0.99f);
    const float pitch = view.rotazione_x;
    // The ground stops this drag, and it must not be remembered: otherwise the drag back would
    // only cancel it and the pitch would stay where it is.
    drag({0, -100});
    EXPECT_NEAR(view.rotazione_x, pitch, 1);
    drag({0, 100});
    EXPECT_LT(view.rotazione_x, pitch - 10);
}

struct Ridge : Node3D, GroundHeights {  // eight metres south of the character, who stands on a plain
    // It falls by one metre per metre, so a height of 6 covers z = 2 to 14 and leaves the ground
    // at z = 0 flat.
    float calcola_altezza_terreno(float, float z) const override { return std::max(0.0f, height - std::abs(z - 8)); }
    StaticBody* ground_body() const override { return nullptr; }
    float height = 6;
};

TEST_F(OrbitCameraTest, ShowsTheCharacterThroughHillsWithoutMoving) {
    // The usual world with its slope has to go, so that the ridge above the new controller is its
    // ground.
    world->free();
    Ridge& ridge = root.add<Ridge>();
    auto& behind_it = ridge.add<Camera3DController>();
    behind_it.segui_target({0, 0, 0});
    // Read from the global values of the shaders on each call: 1 while the hill hides him, 0
    // otherwise.
    const auto drawn_before_it = [] { return std::get<float>(shader_globals["kalvo_pg_nascosto"]); };
    play(0.1);
    EXPECT_EQ(drawn_before_it(), 1);
    EXPECT_EQ(behind_it.rotazione_x, -Camera3DController::PITCH_INIZIALE);
    ridge.height = 3;
    play(0.4);
    EXPECT_EQ(drawn_before_it(), 0);
}

TEST_F(OrbitCameraTest, RemembersItsPlaceAndItsAngle) {
    view.distanza_zoom = 8;
    view.rotazione_y = 40;
    // From here on view refers to a freed node, so only next is used.
    view.free();
    auto& next = root.add<Camera3DController>();
    EXPECT_EQ(next.distanza_zoom, 8);
    EXPECT_EQ(next.rotazione_y, 40);

    EXPECT_EQ(Camera3DController::fov_kalvo(), 30);
    next.imposta_fov(45);
    EXPECT_EQ(Camera3DController::fov_kalvo(), 45);
    // The argument beats the 45 that was just set, and is itself cut to 100.
    platform.arguments = {"--fov=120"};
    EXPECT_EQ(Camera3DController::fov_kalvo(), 100);

    next.shake_preset("critical");
    play(0.1);
    EXPECT_NE(next.get_camera()->offset, Vec2(0));
    // A shake of nothing ends the one before, without waiting for a frame.
    next.shake(1, 0);
    EXPECT_EQ(next.get_camera()->offset, Vec2(0));
}

}  // namespace
