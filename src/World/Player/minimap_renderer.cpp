/*
 * Draws the world into a texture of its own, through a flat camera that looks straight down from
 * above the player. The view is built once on entering; after that the camera moves only at every
 * update_interval.
 */
#include "src/World/Player/minimap_renderer.h"

#include <numbers>

#include "engine/scene/environment.h"

void MinimapRenderer::entered() {
    constexpr float DOWNWARDS = -std::numbers::pi_v<float> / 2;
    if (_view) return;
    _view = add(view3d{
        .name = "MinimapViewport",
        .settings =
            {
                .size = Vec2(float(minimap_size_px)),
                .samples = 1,
                .smooth_edges = true,
                .coarse = 2,
            },
        .of_window = true,
    });
    // With a range of 60 the picture is 120 metres high.
    _camera = _view->add(camera{
        .name = "MinimapCamera",
        .rotation = turn_x(DOWNWARDS),
        .near = 0.1f,
        .far = 2.5f * camera_height,
        .flat_height = 2 * view_range,
    });
    _view->add(environment{
        .background = {0.05f, 0.08f, 0.1f},
        .shows_sky = false,
        .ambient = {0.8f, 0.8f, 0.9f},
        .ambient_energy = 1.5f,
    });
}

void MinimapRenderer::force_update() {
    if (_camera && player) _camera->position = player->world_position() + Vec3(0, camera_height, 0);
    // Makes the next update place the camera again; update itself therefore sets the clock to 0
    // only after this call.
    _since_move = update_interval;
}

void MinimapRenderer::update(double delta) {
    _since_move += delta;
    if (_since_move < update_interval) return;
    force_update();
    _since_move = 0;
}
