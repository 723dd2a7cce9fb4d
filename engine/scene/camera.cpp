/*
 * Converts between the world and the picture of a camera, and picks the camera through which a
 * view is seen. projection() and from_world() together lead from the world to the card's space;
 * ray() goes that way backwards, on_picture() and frustum() forwards. The aspect comes from the
 * view's pixels(), while points on the picture are measured by its size.
 */
#include "engine/scene/camera.h"

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>
#include <glm/trigonometric.hpp>

#include "engine/scene/view3d.h"

void Camera::make_active() {
    View3D* const view = shown_in();
    (view ? view->settings : main_view).camera = *this;
}
bool Camera::active() const { return active_camera(shown_in()) == this; }

Mat4 Camera::projection() const {
    const Vec2 size = settings_of(shown_in()).pixels();
    const float aspect = size.x / size.y;
    if (flat_height == 0) return glm::perspective(glm::radians(field_of_view), aspect, near, far);
    const float up = flat_height / 2, right = up * aspect;
    return glm::ortho(-right, right, -up, up, near, far);
}

Mat4 Camera::from_world() const {
    Mat4 eye = world_transform();
    for (int axis = 0; axis < 3; ++axis) eye[axis] = glm::normalize(eye[axis]);  // a scaled parent doesn't matter
    // The axes have length 1 by now, so the offset counts in units of the world.
    eye[3] += eye[0] * offset.x + eye[1] * offset.y;
    return glm::inverse(eye);
}

Ray Camera::ray(Vec2 point) const {
    const Vec2 size = settings_of(shown_in()).size;
    // From the top left corner, y down, to -1 to 1, y up: on a picture of 800 by 600, (400, 0)
    // becomes (0, 1).
    const Vec2 place = Vec2(2, -2) * point / size + Vec2(-1, 1);
    const Mat4 to_world = glm::inverse(projection() * from_world());
    const Vec4 begin = to_world * Vec4(place, -1, 1), end = to_world * Vec4(place, 1, 1);
    const Vec3 origin = Vec3(begin) / begin.w;
    return {origin, glm::normalize(Vec3(end) / end.w - origin)};
}

std::optional<Vec2> Camera::on_picture(Vec3 world_point) const {
    const Vec4 seen = from_world() * Vec4(world_point, 1);
    // Seen things have a negative z. Whatever passes may still lie beyond the edges, and its place
    // is then outside the picture.
    if (seen.z > -near) return {};
    const Vec4 clip = projection() * seen;
    return (Vec2(clip.x, -clip.y) / clip.w + 1.0f) / 2.0f * settings_of(shown_in()).size;
}

Frustum Camera::frustum() const { return Frustum(projection() * from_world()); }

Camera* active_camera(const View3D* view) {
    const auto sees_it = [view](const Camera* camera) { return camera->in_tree() && camera->shown_in() == view; };
    Camera* const chosen = settings_of(view).camera;
    // A chosen camera that has left the tree or belongs to another view is passed over for the
    // first one in tree order.
    if (chosen && sees_it(chosen)) return chosen;
    Camera* first = nullptr;
    for (Camera* camera : Listed<Camera>::all())
        if (sees_it(camera) && (!first || camera->before(*first))) first = camera;
    return first;
}
