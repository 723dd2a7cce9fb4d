/*
 * Keeps a picture in memory until it is first drawn, then sends it to the graphics card and lets
 * go of the pixels. The constructors bring a single image, a stack of layers or a finished texture
 * to the same few members. on_card() makes the texture on its first call and returns that one from
 * then on.
 */
#include "engine/scene/material_texture.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace {

// Maps of numbers keep their single channel; pictures have all four.
Texture::Format format_for(const Image& image, const TextureLook& look) {
    if (look.srgb) return Texture::Format::rgba8;
    if (image.pixels == Pixels::one8) return Texture::Format::r8;
    return image.pixels == Pixels::one_float ? Texture::Format::r32f : Texture::Format::rgba8;
}

Image one_below_the_other(const std::vector<Image>& layers) {
    if (layers.empty()) throw std::invalid_argument("a texture without layers");
    const int width = layers[0].width, height = layers[0].height;
    Image all(width, height * static_cast<int>(layers.size()));
    int top = 0;
    for (const Image& layer : layers) {
        if (layer.width != width || layer.height != height)
            throw std::invalid_argument("the layers of a texture have different sizes");
        // exchange hands over the old top: layers 64 high land at 0, 64 and 128.
        all.put(layer.as(Pixels::rgba8), 0, std::exchange(top, top + height));
    }
    return all;
}

}  // namespace

// Members are set in the order of the header: the sizes and the transparency are read first, then
// the image is moved away, so _image must stay declared after them. A plain picture has 0 layers;
// max keeps that from dividing by zero.
MaterialTexture::MaterialTexture(Image image, TextureLook look, int layers)
    : width(image.width),
      height(image.height / std::max(1, layers)),
      transparent(image.any_transparent()),
      _image(std::move(image)),
      _look(look),
      _layers(layers) {}

MaterialTexture::MaterialTexture(Image image, TextureLook look) : MaterialTexture(std::move(image), look, 0) {}

MaterialTexture::MaterialTexture(const std::vector<Image>& layers, TextureLook look)
    : MaterialTexture(one_below_the_other(layers), look, static_cast<int>(layers.size())) {}

MaterialTexture::MaterialTexture(std::shared_ptr<const Texture> on_card)
    : width(on_card->width), height(on_card->height), transparent(true), _texture(std::move(on_card)) {}

const Texture& MaterialTexture::on_card() const {
    if (!_texture) {
        Image image = std::exchange(_image, {});
        const Texture::Format format = format_for(image, _look);
        if (format == Texture::Format::rgba8 && image.pixels != Pixels::rgba8) image = image.as(Pixels::rgba8);
        _texture = std::make_shared<Texture>(width, height, format, image.bytes, _look, _layers);
    }
    return *_texture;
}
