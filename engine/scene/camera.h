// Cameras look along their -z.
//
//     add(camera{.position = {0, 6.5f, 17.5f}, .field_of_view = 55, .far = 150}).look_at({0, 0, -4});
//     if (Camera* eye = active_camera()) ground_under_pointer(eye->ray(tree().input.pointer_position()));
#pragma once

#include <optional>

#include "engine/scene/listed.h"
#include "engine/scene/node3d.h"

struct camera {
    NODE3D_OPTIONS(Camera)
    float field_of_view = 75;  // degrees, from the lower to the upper edge
    float near = 0.05f;
    float far = 4000;
    float flat_height = 0;  // not 0: no perspective; the picture is so many metres high
    Vec2 offset = {};       // moves the eye to the right and up, for a shake
    u32 layers = ~0u;       // sees what shares one of these bits
    // Whom it follows, if anybody. He is seen through whatever stands before him, and so is all around him: an occluder
    // there hides nothing.
    std::optional<Vec3> subject = {};
};

class Camera : public Live3D<camera>, public Listed<Camera> {
public:
    using Live3D::Live3D;

    void make_active();  // its world is seen through this one from now on
    bool active() const;

    // Points on the picture count from its top left corner, in units of the interface.
    Ray ray(Vec2 point) const;
    std::optional<Vec2> on_picture(Vec3 world_point) const;  // nothing for what lies behind
    Frustum frustum() const;

    Mat4 projection() const;  // from its space to the card's
    Mat4 from_world() const;  // to its space
};

// The one through which a world is seen, null without any: the window's, or that of an off-screen view.
Camera* active_camera(const View3D* view = nullptr);
