// The world around the player as one sees it from above, drawn anew while somebody shows it. Nobody does yet: the small
// map in the corner of the screen is src/UI/Display/minimap_view.h.
//
//     view_box{.texture = [=](Vec2) { return renderer->get_texture(); }}
#pragma once

#include "engine/scene/view3d.h"

class MinimapRenderer : public Node, public EveryFrame {
public:
    MinimapRenderer() : Node("MinimapRenderer") {}

    std::shared_ptr<const Texture> get_texture() { return _view ? _view->texture() : nullptr; }
    void force_update();  // the player has jumped somewhere else

    // Before it enters the world:
    int minimap_size_px = 256;
    float view_range = 60;  // metres to each side
    float camera_height = 40;
    double update_interval = 0.1;

    Ref<Node3D> player;

private:
    void entered() override;
    void update(double delta) override;

    Ref<View3D> _view;
    Ref<Camera> _camera;
    double _since_move = 0;
};
