// A picture of half the window's size, for effects that would cost too much in the whole of it. It looks at them as the
// player does.
//
//     heavy.add_heavy_effect(explosion);
//     draw_over_the_world(heavy.get_texture());  // in every frame in which it is shown
#pragma once

#include "engine/scene/view3d.h"

class HeavyVFXViewport : public Node3D, public EveryFrame {
public:
    static constexpr float VIEWPORT_SCALE = 0.5f;

    HeavyVFXViewport() : Node3D(node3d{.name = "HeavyVFXViewport"}) {}

    void add_heavy_effect(Node* effect);  // moves there
    std::shared_ptr<const Texture> get_texture() { return _picture ? _picture->texture() : nullptr; }
    void resize(Vec2 window);

private:
    void entered() override;
    void update(double delta) override;

    Ref<View3D> _picture;
    Ref<Camera> _proxy, _main;
};
