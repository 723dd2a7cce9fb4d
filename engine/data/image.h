// Pictures that the game looks into or changes.
//
//     Image sheet = decode_image(file);  // engine/data/image_files.h
//     Image cell = sheet.part(32, 0, 32, 32).as(Pixels::rgba8);
//     if (cell.color(x, y).a > 0.2) ...
//
// An empty one stands for no picture; whatever is made from it is empty too.
#pragma once

#include <span>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/core/geometry.h"

enum class Pixels : u8 {
    rgba8,
    rgb8,
    one8,      // a single channel: grey, or a map of small numbers
    one_float  // a single channel of real numbers: grey from 0 to 1, or a map of heights
};

enum class Resize {
    bilinear,  // soft
    lanczos,   // sharp, for small pictures made from large ones
};

struct Image {
    Image() = default;
    Image(int image_width, int image_height, Pixels pixels = Pixels::rgba8);  // black, and fully transparent

    int width = 0;
    int height = 0;
    Pixels pixels = Pixels::rgba8;
    Bytes bytes;  // row after row from the top, without gaps

    bool empty() const { return bytes.empty(); }
    friend bool operator==(const Image&, const Image&) = default;

    // Outside of the picture everything is transparent, and nothing is changed.
    Color color(int x, int y) const;
    void set_color(int x, int y, Color color);
    std::span<f32> numbers();  // of Pixels::one_float, row after row
    std::span<const f32> numbers() const;

    bool any_transparent() const;  // even if only a little
    bool all_transparent() const;  // nothing to be seen

    Image as(Pixels wanted) const;                                    // a single channel takes the red one
    Image part(int x, int y, int part_width, int part_height) const;  // as much of it as there is
    void put(const Image& other, int x, int y);                       // replaces what was there
    Image resized(int new_width, int new_height, Resize how) const;
    std::vector<Image> mipmaps() const;  // each half as large as the one before, the last a single pixel
};

int bytes_per_pixel(Pixels pixels);
