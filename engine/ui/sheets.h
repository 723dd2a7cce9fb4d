// Small pictures and all letters share a few large textures, so that a window is drawn by one or two calls. Pictures
// stay there for good.
#pragma once

#include "engine/data/image.h"
#include "engine/ui/picture.h"

Picture::Place put_on_sheet(const Image& image);  // a large one gets a texture of its own

Picture::Place letters_on_sheet(int page);  // a page of `glyph_pages`
void send_new_letters();                    // to the graphics card, before it draws
