/*
 * Makes a JPEG of at most 300 KB out of a picture of the screen, first by limiting its longer
 * side, then by lowering the quality, then by shrinking it further, and returns it with the pixels
 * it was made from.
 */
#include "src/UI/Reports/problem_photo.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/data/image_files.h"

ProblemPhoto photo_of(const Image& screen) {
    constexpr int FOTO_LATO_MAX = 1280, MOST_TRIES = 8;
    constexpr size_t FOTO_MAX_BYTE = 300 * 1024;
    constexpr double LOWEST_QUALITY = 0.4;
    if (screen.empty()) return {};
    Image picture = screen.as(Pixels::rgb8);
    // At least 1, so that a very narrow picture keeps both sides. 2560 x 1440 with 1280 of 2560
    // becomes 1280 x 720.
    const auto shrink = [&picture](int part, int whole) {
        const int width = std::max(1, picture.width * part / whole),
                  height = std::max(1, picture.height * part / whole);
        picture = picture.resized(width, height, Resize::bilinear);
    };
    if (const int longest = std::max(picture.width, picture.height); longest > FOTO_LATO_MAX)
        shrink(FOTO_LATO_MAX, longest);
    double quality = 0.7;
    Bytes jpeg = encode_jpeg(picture, quality);
    for (int i = 0; i < MOST_TRIES && jpeg.size() > FOTO_MAX_BYTE; ++i) {
        // The quality goes 0.7, 0.6, 0.5, 0.4; the 0.05 absorbs what repeated subtraction loses in
        // rounding. That takes three tries, and the other five shrink: 1280, 1024, 819, 655 and so
        // on.
        if (quality > LOWEST_QUALITY + 0.05) quality -= 0.1;
        else shrink(4, 5);
        jpeg = encode_jpeg(picture, quality);
    }
    if (jpeg.size() > FOTO_MAX_BYTE) return {};
    constexpr auto TAKEN = "[Segnala] foto %dx%d qualita' %.2f: %d KB";
    log_line(TAKEN, picture.width, picture.height, quality, jpeg.size() / 1024);
    return {std::move(jpeg), std::move(picture)};
}
