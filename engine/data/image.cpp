#include "engine/data/image.h"

#include <algorithm>
#include <cmath>

int bytes_per_pixel(Pixels pixels) {
    switch (pixels) {
        case Pixels::rgba8: return 4;
        case Pixels::rgb8: return 3;
        case Pixels::one8: return 1;
        case Pixels::one_float: return sizeof(f32);
    }
    return 0;
}

// Most pictures come without and are drawn with it, so this must be quick.
static Image with_alpha(const Image& image) {
    Image result(image.width, image.height, Pixels::rgba8);
    const u8* from = image.bytes.data();
    u8* to = result.bytes.data();
    for (size_t left = size_t(image.width) * image.height; left > 0; --left, from += 3, to += 4)
        to[0] = from[0], to[1] = from[1], to[2] = from[2], to[3] = 255;
    return result;
}

Image::Image(int image_width, int image_height, Pixels image_pixels) : pixels(image_pixels) {
    if (image_width <= 0 || image_height <= 0) return;
    width = image_width;
    height = image_height;
    bytes.resize(size_t(width) * height * bytes_per_pixel(pixels));
}

Color Image::color(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height) return {0, 0, 0, 0};
    const size_t at = size_t(y) * width + x;
    if (pixels == Pixels::one_float) return {numbers()[at], numbers()[at], numbers()[at]};
    const auto channel = [pixel = &bytes[at * bytes_per_pixel(pixels)]](int i) { return pixel[i] / 255.0f; };
    switch (pixels) {
        case Pixels::rgba8: return {channel(0), channel(1), channel(2), channel(3)};
        case Pixels::rgb8: return {channel(0), channel(1), channel(2)};
        default: return {channel(0), channel(0), channel(0)};
    }
}

void Image::set_color(int x, int y, Color color) {
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    const size_t at = size_t(y) * width + x;
    if (pixels == Pixels::one_float) {
        numbers()[at] = color.r;
        return;
    }
    const f32 channels[] = {color.r, color.g, color.b, color.a};
    const int count = bytes_per_pixel(pixels);
    for (int i = 0; i < count; ++i)
        bytes[at * count + i] = static_cast<u8>(std::clamp(channels[i], 0.0f, 1.0f) * 255 + 0.5f);
}

std::span<f32> Image::numbers() { return {reinterpret_cast<f32*>(bytes.data()), bytes.size() / sizeof(f32)}; }
std::span<const f32> Image::numbers() const {
    return {reinterpret_cast<const f32*>(bytes.data()), bytes.size() / sizeof(f32)};
}

// Most have no such pixel. Without a stop at the first one, the processor looks at many at once.
bool Image::any_transparent() const {
    if (pixels != Pixels::rgba8) return false;
    u8 all = 255;
    for (size_t alpha = 3; alpha < bytes.size(); alpha += 4) all &= bytes[alpha];
    return all < 255;
}

bool Image::all_transparent() const {
    if (pixels != Pixels::rgba8) return empty();
    for (size_t alpha = 3; alpha < bytes.size(); alpha += 4)
        if (bytes[alpha] > 0) return false;
    return true;
}

Image Image::as(Pixels wanted) const {
    if (wanted == pixels) return *this;
    if (pixels == Pixels::rgb8 && wanted == Pixels::rgba8) return with_alpha(*this);
    Image result(width, height, wanted);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) result.set_color(x, y, color(x, y));
    return result;
}

Image Image::part(int x, int y, int part_width, int part_height) const {
    const int left = std::clamp(x, 0, width);
    const int top = std::clamp(y, 0, height);
    Image result(
        std::min(part_width - (left - x), width - left),
        std::min(part_height - (top - y), height - top),
        pixels
    );
    result.put(*this, -left, -top);
    return result;
}

void Image::put(const Image& other, int x, int y) {
    if (other.pixels != pixels) return put(other.as(pixels), x, y);
    const int left = std::max(x, 0);
    const int right = std::min(x + other.width, width);
    if (left >= right) return;
    const int size = bytes_per_pixel(pixels);
    for (int row = std::max(y, 0); row < std::min(y + other.height, height); ++row) {
        const u8* from = &other.bytes[(size_t(row - y) * other.width + left - x) * size];
        std::copy_n(from, (right - left) * size, &bytes[(size_t(row) * width + left) * size]);
    }
}

std::vector<Image> Image::mipmaps() const {
    std::vector<Image> smaller;
    const Image* last = this;
    while (last->width > 1 || last->height > 1) {
        Image next = last->resized(std::max(1, last->width / 2), std::max(1, last->height / 2), Resize::bilinear);
        last = &smaller.emplace_back(std::move(next));
    }
    return smaller;
}
