/*
 * Decodes arbitrary bytes as an image and traps unless its buffer holds exactly width times height
 * times bytes per pixel.
 */
#include "engine/core/log.h"
#include "engine/data/image_files.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    log_to_console(false);
    const Image image = decode_image({data, size});
    if (image.bytes.size() != size_t(image.width) * image.height * bytes_per_pixel(image.pixels)) __builtin_trap();
    return 0;
}
