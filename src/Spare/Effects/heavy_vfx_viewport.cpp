/*
 * Draws effects into a picture of their own, through a camera that copies the main one in every
 * frame. The picture is made on first entering the tree; before that, add_heavy_effect() leaves an
 * effect where it is.
 */
#include "src/Spare/Effects/heavy_vfx_viewport.h"

#include <glm/common.hpp>

void HeavyVFXViewport::entered() {
    if (_picture) return;
    _picture = add(view3d{
        .name = "HeavyVFXSubViewport",
        .settings = {.samples = 1, .transparent = true},
    }(_proxy = camera{.name = "VFXCameraProxy"}));
    resize(main_view.size);
}

void HeavyVFXViewport::resize(Vec2 window) {
    // 1921 becomes 960; a window of no size still gives 1.
    if (_picture) _picture->settings.size = glm::max(glm::floor(window * VIEWPORT_SCALE), 1.0f);
}

void HeavyVFXViewport::add_heavy_effect(Node* effect) {
    if (effect && _picture) effect->move_to(*_picture);
}

void HeavyVFXViewport::update(double) {
    if (!_main) _main = active_camera(shown_in());
    if (!_main || !_proxy) return;
    _proxy->set_world_transform(_main->world_transform());
    _proxy->field_of_view = _main->field_of_view;
    _proxy->near = _main->near;
    _proxy->far = _main->far;
}
