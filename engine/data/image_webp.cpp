/*
 * Decodes a WebP picture straight into the memory of an Image, with four channels if its header
 * reports alpha and three otherwise; a failing step gives an empty Image.
 */
#include <webp/decode.h>

#include "engine/data/image_kinds.h"

Image decode_webp(BytesView file) {
    WebPBitstreamFeatures found;
    if (WebPGetFeatures(file.data(), file.size(), &found) != VP8_STATUS_OK) return {};
    Image image = claimed_image(found.width, found.height, found.has_alpha ? Pixels::rgba8 : Pixels::rgb8, file);
    const auto decode = found.has_alpha ? WebPDecodeRGBAInto : WebPDecodeRGBInto;
    const int row_size = image.width * bytes_per_pixel(image.pixels);
    if (!decode(file.data(), file.size(), image.bytes.data(), image.bytes.size(), row_size)) return {};
    return image;
}
