// Puts an image, or what a window shows, into a PNG file.
#pragma once

#include <fstream>
#include <string>

#include "engine/data/image_files.h"
#include "engine/platform/window.h"
#include "engine/render/capture.h"

inline void save_picture(const std::string& path, const Image& picture) {
    std::ofstream(path, std::ios::binary) << as_text(encode_png(picture));
}
inline void save_picture(const std::string& path, const Window& window) {
    save_picture(path, captured(int(window.pixels().x), int(window.pixels().y)));
}
