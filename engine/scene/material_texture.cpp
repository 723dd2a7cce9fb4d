#include "engine/scene/material_texture.h"

#include <utility>

MaterialTexture::MaterialTexture(Image image, TextureLook look)
    : width(image.width),
      height(image.height),
      transparent(image.any_transparent()),
      _image(std::move(image)),
      _look(look) {}

const Texture& MaterialTexture::on_card() const {
    if (!_texture) {
        const Image pixels = std::exchange(_image, {}).as(Pixels::rgba8);
        _texture = std::make_unique<Texture>(width, height, Texture::Format::rgba8, pixels.bytes, _look);
    }
    return *_texture;
}
