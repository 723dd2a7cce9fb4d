/*
 * Reads the bound framebuffer back and turns it upside down in place, by swapping rows from both
 * ends towards the middle.
 */
#include "engine/render/capture.h"

#include <epoxy/gl.h>

#include <algorithm>

Image captured(int width, int height) {
    Image image(width, height);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.bytes.data());
    const size_t row = size_t(width) * 4;  // the card begins with the lowest one
    // With three rows, one swap is enough: the middle row stays where it is.
    for (size_t top = 0, bottom = image.bytes.size(); top + row < bottom; top += row) {
        bottom -= row;
        std::swap_ranges(&image.bytes[top], &image.bytes[top] + row, &image.bytes[bottom]);
    }
    return image;
}
