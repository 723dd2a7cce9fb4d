#include "engine/data/image_files.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/data/image_kinds.h"

namespace {

struct Kind {
    std::string_view name;
    std::string_view beginning;
    std::string_view from_byte_8;
    Image (*decode)(BytesView file);

    bool fits(std::string_view file) const {
        return file.starts_with(beginning) && file.substr(std::min<size_t>(8, file.size())).starts_with(from_byte_8);
    }
};

constexpr Kind KINDS[] = {
    {"PNG", "\x89PNG", "", decode_png},
    {"JPEG", "\xFF\xD8", "", decode_jpeg},
    {"WebP", "RIFF", "WEBP", decode_webp},
    {"BMP", "BM", "", decode_bmp},
    {"TGA", "", "", decode_tga},  // has nothing to know it by, so it is what remains
};

}  // namespace

Image decode_image(BytesView file) {
    const Kind& kind = *std::ranges::find_if(KINDS, [&](const Kind& each) { return each.fits(as_text(file)); });
    Image image = kind.decode(file);
    if (image.empty()) log_error("can't read a picture of %d bytes as %s", file.size(), kind.name);
    return image;
}

Image claimed_image(i64 width, i64 height, Pixels pixels, BytesView file) {
    // Plain areas take next to nothing in a file, so a small picture may be of any length. Beyond that, no kind
    // packs more than about this many pixels into a byte.
    constexpr i64 SMALL = 4096 * 4096;
    constexpr i64 PIXELS_PER_BYTE = 10'000;
    constexpr i64 LONGEST_SIDE = 16384;  // no graphics card takes more
    if (width > LONGEST_SIDE || height > LONGEST_SIDE) return {};
    if (width * height > SMALL + PIXELS_PER_BYTE * static_cast<i64>(file.size())) return {};
    return Image(static_cast<int>(width), static_cast<int>(height), pixels);
}
