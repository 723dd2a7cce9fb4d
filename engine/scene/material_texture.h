// Pictures on materials. Code that runs without a window can use them as well: they go to the graphics card when
// they are first drawn.
#pragma once

#include <memory>
#include <string>

#include "engine/data/image.h"
#include "engine/render/texture.h"

class MaterialTexture {
public:
    static constexpr TextureLook PICTURE = {.srgb = true, .mipmaps = true, .repeats = true};

    explicit MaterialTexture(Image image, TextureLook look = PICTURE);

    std::string path = {};  // where it comes from: "pony.glb::image/0"
    const int width;
    const int height;
    const bool transparent;  // somewhere, even if only a little

    const Texture& on_card() const;

private:
    mutable Image _image;  // empty once it is on the card
    mutable std::unique_ptr<Texture> _texture;
    TextureLook _look;
};
