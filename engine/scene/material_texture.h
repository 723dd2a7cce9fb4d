// Pictures on materials. Code that runs without a window can use them as well: they go to the graphics card when
// they are first drawn.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/image.h"
#include "engine/render/texture.h"

class MaterialTexture {
public:
    static constexpr TextureLook PICTURE = {.srgb = true, .mipmaps = true, .repeats = true};

    // For a map of numbers: {.smooth = false}. One with a single channel keeps it, as bytes or as real numbers.
    explicit MaterialTexture(Image image, TextureLook look = PICTURE);
    // Pictures that lie one behind the other, for a sampler2DArray. Different sizes throw std::invalid_argument.
    explicit MaterialTexture(const std::vector<Image>& layers, TextureLook look = PICTURE);
    explicit MaterialTexture(std::shared_ptr<const Texture> on_card);  // drawn by a view, for example

    std::string path = {};  // where it comes from: "pony.glb::image/0"
    const int width;
    const int height;
    const bool transparent;  // somewhere, even if only a little

    const Texture& on_card() const;

private:
    MaterialTexture(Image image, TextureLook look, int layers);

    mutable Image _image;  // all layers, one below the other; empty once it is on the card
    mutable std::shared_ptr<const Texture> _texture;
    TextureLook _look = {};
    int _layers = 0;  // 0: a plain picture
};
