/*
 * Draws a picture, or a plain rectangle, as a sign with a single part.
 */
#include "engine/scene/sprite3d.h"

#include "engine/render/light_amounts.h"

void Sprite3D::add_to(DrawList& list) const {
    const Vec2 shown = size == Vec2(0) && picture ? Vec2(picture->width, picture->height) : size;
    const SeenSign seen(list, *this, sign, shown);
    if (!seen) return;
    _material = sign_material(picture, sign, SignPicture::colors);
    // The part is centred by starting at minus half its size: {100, 8} begins at {-50, -4}.
    const SignPart whole = {
        .place = {shown * -0.5f, shown},
        .on_picture = {0, 0, 1, 1},
        .color = Vec4(light_seen_as(color), color.a),
    };
    seen.add(*_material, {&whole, 1});
}
