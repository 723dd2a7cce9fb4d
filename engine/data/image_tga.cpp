/*
 * Decodes a TGA picture into an Image whose rows start at the top left. The header comes first and
 * unknown kinds are refused, then all pixels are collected as red, green, blue and alpha, and
 * finally each row is copied to its place. One ByteReader carries the position through these
 * steps, so their order is that of the bytes.
 */
#include <algorithm>
#include <array>
#include <cstring>

#include "engine/data/byte_reader.h"
#include "engine/data/image_kinds.h"

namespace {

struct Header {
    enum Content { palette = 1, colors = 2, grey = 3 };

    int content;
    bool runs;  // equal neighbours are written once
    int palette_start;
    int palette_size;
    int palette_bits;
    int width;
    int height;
    int bits;  // of a pixel
    bool from_right;
    bool from_top;

    int color_bits() const { return content == palette ? palette_bits : bits; }
    bool known() const {
        constexpr int KNOWN_BITS[] = {8, 15, 16, 24, 32};
        // A palette index or a grey tone is read as one byte, so both kinds need 8 bits a pixel.
        return content >= palette && content <= grey && (content == colors || bits == 8) &&
               std::ranges::count(KNOWN_BITS, color_bits()) == 1;
    }
};

Header read_header(ByteReader& in) {
    Header header;
    const u8 comment_size = in.u8();
    in.skip(1);
    const u8 type = in.u8();
    // Type 10 gives 10 & 7 = 2, colors, and its bit of 8 says that there are runs.
    header.content = type & 7;
    header.runs = type & 8;
    header.palette_start = in.u16();
    header.palette_size = in.u16();
    header.palette_bits = in.u8();
    in.skip(4);
    header.width = in.u16();
    header.height = in.u16();
    header.bits = in.u8();
    const u8 order = in.u8();
    header.from_right = order & 16;
    header.from_top = order & 32;
    // The comment stands between the fixed fields and the palette.
    in.skip(comment_size);
    return header;
}

using Pixel = std::array<u8, 4>;  // red, green, blue, alpha

Pixel read_color(ByteReader& in, int bits) {
    if (bits == 8) {
        const u8 grey = in.u8();
        return {grey, grey, grey, 255};
    }
    if (bits < 24) {
        const u16 packed = in.u16();
        // Five bits stretch to a whole byte: 31 gives 255, and 16 gives 4080 / 31 = 131.
        const auto channel = [packed](int shift) { return static_cast<u8>((packed >> shift & 31) * 255 / 31); };
        return {channel(10), channel(5), channel(0), 255};
    }
    const u8 blue = in.u8();
    const u8 green = in.u8();
    const u8 red = in.u8();
    return {red, green, blue, bits == 32 ? in.u8() : u8(255)};
}

// They pile up as they come, so that a short file takes little memory whatever size it claims.
std::vector<Pixel> read_pixels(ByteReader& in, const Header& header) {
    std::vector<Pixel> palette;
    for (int i = 0; i < header.palette_size && !in.failed(); ++i)
        palette.push_back(read_color(in, header.palette_bits));
    const auto next = [&] {
        if (header.content != Header::palette) return read_color(in, header.bits);
        // An index below palette_start wraps round to a huge one, so a single test catches both
        // ends.
        const size_t index = in.u8() - header.palette_start;
        return index < palette.size() ? palette[index] : Pixel();
    };

    std::vector<Pixel> pixels;
    const size_t count = size_t(header.width) * header.height;
    while (pixels.size() < count && !in.failed()) {
        const u8 run = header.runs ? in.u8() : 0;
        // 130 stands for 2 + 1 = 3 pixels that are read once, 2 for 3 pixels that are read one by
        // one.
        const int length = (run & 127) + 1;
        const bool equal = run & 128;
        if (equal) pixels.insert(pixels.end(), length, next());
        for (int i = 0; !equal && i < length; ++i) pixels.push_back(next());
    }
    return pixels;
}

}  // namespace

Image decode_tga(BytesView file) {
    ByteReader in(file);
    const Header header = read_header(in);
    if (!header.known()) return {};
    std::vector<Pixel> pixels = read_pixels(in, header);
    // A width or height of 0 leaves no pixels for the row pointer below. Past this line there are
    // at least width * height of them; what a last run added beyond that isn't copied.
    if (in.failed() || pixels.empty()) return {};

    const int width = header.width;
    Image image(width, header.height);
    for (int y = 0; y < image.height; ++y) {
        Pixel* row = &pixels[size_t(header.from_top ? y : image.height - 1 - y) * width];
        if (header.from_right) std::reverse(row, row + width);
        std::memcpy(&image.bytes[size_t(y) * width * sizeof(Pixel)], row, width * sizeof(Pixel));
    }
    // Some programs leave the fourth byte at 0.
    if (header.color_bits() == 32 && !image.all_transparent()) return image;
    return image.as(header.content == Header::grey ? Pixels::one8 : Pixels::rgb8);
}
