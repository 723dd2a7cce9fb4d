#include "engine/scene/sprite3d.h"

#include <glm/geometric.hpp>

#include "engine/render/draw_list.h"
#include "engine/render/light_amounts.h"

void Sprite3D::add_to(DrawList& list) const {
    const Vec2 shown = size == Vec2(0) && picture ? Vec2(picture->width, picture->height) : size;
    const Mat4 place = sign_place(list, *this, sign);
    const float radius = glm::length(shown) / 2 * glm::length(Vec3(place[0]));
    if (radius <= 0 || !list.sight.frustum.sees(place[3], radius)) return;
    const float opacity = opacity_from(glm::distance(list.sight.eye, Vec3(place[3])));
    if (opacity <= 0) return;
    _material = sign_material(picture, sign, SignPicture::colors);
    const SignPart whole = {
        .place = {shown * -0.5f, shown},
        .on_picture = {0, 0, 1, 1},
        .color = Vec4(light_seen_as(color), color.a),
    };
    add_sign(list, place, *_material, {&whole, 1}, opacity);
}
