/*
 * Checks, fits and encodes a guild's picture. A mark has to be 16 by 12 pixels and goes out as raw
 * pixels with red and blue swapped; a symbol has to be 64 by 128 and becomes a JPEG.
 */
#include "src/Guilds/guild_pictures.h"

#include <algorithm>
#include <cmath>

#include "engine/data/image_files.h"
#include "src/Guilds/mark_atlas.h"

namespace {

struct Size {
    int width, height;
};
Size size_of(GuildPicture tipo) {
    return tipo == GuildPicture::stemma ? Size{MarkAtlas::MARK_W, MarkAtlas::MARK_H} : Size{64, 128};
}

}  // namespace

std::string controlla(const Image& img, GuildPicture tipo) {
    const Size size = size_of(tipo);
    if (img.empty()) return "GUILDMARK_UPLOADER_ERROR_FILE_FORMAT";
    if (img.width != size.width) return "GUILDMARK_UPLOADER_ERROR_" + std::to_string(size.width) + "_WIDTH";
    if (img.height != size.height) return "GUILDMARK_UPLOADER_ERROR_" + std::to_string(size.height) + "_HEIGHT";
    return "";
}

Image adatta(const Image& img, GuildPicture tipo) {
    const Size size = size_of(tipo);
    const Image image = img.as(Pixels::rgba8);
    if (image.empty() || controlla(image, tipo).empty()) return image;
    int width = image.width, height = image.height;
    // Cuts away what is too wide or too high, evenly on both sides, and then scales. For a symbol
    // the ratio is 0.5, so of 100 by 100 pixels the middle 50 columns stay. The lower bound of 1
    // keeps a very thin picture from losing its last row or column.
    const double ratio = double(size.width) / size.height;
    if (double(width) / height > ratio) width = std::max(1, int(std::lround(height * ratio)));
    else height = std::max(1, int(std::lround(width / ratio)));
    return image.part((image.width - width) / 2, (image.height - height) / 2, width, height)
        .resized(size.width, size.height, Resize::lanczos);
}

Bytes stemma_bgra(const Image& img) { return red_and_blue_swapped(img.as(Pixels::rgba8)).bytes; }

Bytes bandiera_jpg(const Image& img) {
    const Image image = img.as(Pixels::rgb8);
    // Goes down in steps of 0.1 to about 0.22 at the lowest. Even that may be too large, so the
    // caller has to check the size.
    double quality = 0.92;
    Bytes file = encode_jpeg(image, quality);
    while (file.size() > SYMBOL_MAX && quality > 0.3) file = encode_jpeg(image, quality -= 0.1);
    return file;
}
