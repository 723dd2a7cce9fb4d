#include <png.h>

#include <algorithm>
#include <csetjmp>

#include "engine/data/byte_reader.h"
#include "engine/data/image_files.h"
#include "engine/data/image_kinds.h"

namespace {

void read_some(png_struct* png, u8* to, size_t size) {
    ByteReader& in = *static_cast<ByteReader*>(png_get_io_ptr(png));
    const BytesView found = in.bytes(size);
    if (in.failed()) png_error(png, "ends too early");
    std::ranges::copy(found, to);
}

// Has the library convert to what we have, and tells which that is.
Pixels choose_pixels(png_struct* png, const png_info* info) {
    const int channels = png_get_color_type(png, info);
    const bool alpha = (channels & PNG_COLOR_MASK_ALPHA) || png_get_valid(png, info, PNG_INFO_tRNS);
    png_set_expand(png);
    if (!alpha && !(channels & PNG_COLOR_MASK_COLOR)) {
        png_set_swap(png);
        return png_get_bit_depth(png, info) == 16 ? Pixels::one_float : Pixels::one8;
    }
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    return alpha ? Pixels::rgba8 : Pixels::rgb8;
}

// The library jumps back to setjmp when the file is broken, so nothing in here may need a destructor.
bool read_rows(png_struct* png, png_info* info, BytesView file, Image& image) {
    if (setjmp(png_jmpbuf(png))) return false;
    png_read_info(png, info);
    const Pixels pixels = choose_pixels(png, info);
    const int passes = png_set_interlace_handling(png);
    png_read_update_info(png, info);
    image = claimed_image(png_get_image_width(png, info), png_get_image_height(png, info), pixels, file);
    const size_t row_size = png_get_rowbytes(png, info);
    for (int pass = 0; pass < passes; ++pass)
        for (int y = 0; y < image.height; ++y) png_read_row(png, &image.bytes[y * row_size], nullptr);
    return true;
}

// The numbers of 16 bits fill the first half of the bytes. Going backwards, none is overwritten before it is read.
void widen(Image& image) {
    const std::span<f32> numbers = image.numbers();
    for (size_t i = numbers.size(); i-- > 0;)
        numbers[i] = ByteReader(BytesView(image.bytes).subspan(2 * i)).u16() / 65535.0f;
}

}  // namespace

Image decode_png(BytesView file) {
    const auto silent = [](png_struct*, const char*) {};
    const auto leave = [](png_struct* png, const char*) { png_longjmp(png, 1); };
    png_struct* png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, leave, silent);
    png_info* info = png_create_info_struct(png);
    ByteReader in(file);
    png_set_read_fn(png, &in, read_some);
    Image image;
    const bool whole = read_rows(png, info, file, image);
    png_destroy_read_struct(&png, &info, nullptr);
    if (!whole) return {};
    if (image.pixels == Pixels::one_float) widen(image);
    return image;
}

Bytes encode_png(const Image& image) {
    if (image.empty()) return {};
    if (image.pixels == Pixels::one_float) return encode_png(image.as(Pixels::one8));
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    png.flags = PNG_IMAGE_FLAG_FAST;  // the game waits for its pictures
    png.width = image.width;
    png.height = image.height;
    png.format = image.pixels == Pixels::rgba8  ? PNG_FORMAT_RGBA
                 : image.pixels == Pixels::rgb8 ? PNG_FORMAT_RGB
                                                : PNG_FORMAT_GRAY;
    size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    Bytes file(size);
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, image.bytes.data(), 0, nullptr)) return {};
    file.resize(size);
    return file;
}
