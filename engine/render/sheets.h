// Small pictures and all letters share a few large textures, so that a window is drawn by one or two calls. Pictures
// stay there for good.
#pragma once

#include <memory>

#include "engine/render/texture.h"

struct Image;

struct PicturePlace {
    std::shared_ptr<const Texture> texture = {};
    Rect rect = {};
    bool upside_down = false;  // as the graphics card draws
};

PicturePlace put_on_sheet(const Image& image);  // a large one gets a texture of its own

PicturePlace letters_on_sheet(int page);  // a page of `glyph_pages`
void send_new_letters();                  // to the graphics card, before it draws
