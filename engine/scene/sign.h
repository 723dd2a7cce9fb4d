// What labels and sprites have in common: flat things that hang in the world, always face the eye, and are measured in
// pixels of their own. Hundreds of them are drawn at once, as long as nothing of their priority lies between them.
#pragma once

#include <memory>
#include <span>

#include "engine/scene/material.h"
#include "engine/scene/visual3d.h"

struct Sign {
    float pixel_size = 0.005f;  // metres
    bool fixed_size = false;    // as large from everywhere as it is from one metre away
    Vec2 offset = {};           // of its pixels, to the right and up as one sees it
    bool reads_depth = true;    // false: lies over all that stands before it, as sharp as the interface
    int priority = 0;           // higher ones are drawn over the rest, as a bar over its background
};

// ---- For those that draw themselves so ----

struct SignPart {     // a rectangle that shows a part of a picture
    Rect place;       // in pixels, to the right and down from the node
    Vec4 on_picture;  // left, top, right and bottom, as parts of the whole
    Vec4 color;       // an amount of light, and how much it hides of what is behind
};

enum class SignPicture { colors, letters };  // letters only tell how much of a pixel they cover

// The same for all who ask for the same.
std::shared_ptr<const Material> sign_material(
    const std::shared_ptr<MaterialTexture>& picture, const Sign& sign, SignPicture kind
);

// A sign as one picture shows it.
class SeenSign {
public:
    SeenSign(DrawList& list, const Visual3D& node, const Sign& sign, Vec2 size);
    explicit operator bool() const { return _opacity > 0; }  // false: there is nothing to draw
    float screen_pixels() const;                             // that each of its own takes, from side to side
    void add(const Material& material, std::span<const SignPart> parts) const;

private:
    DrawList& _list;
    const Vec2 _offset;
    const float _pixels_per_metre;
    Mat4 _place;  // from its pixels, to the right and up from the node, to the world
    float _opacity = 0;
};
