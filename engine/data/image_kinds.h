// One decoder for each kind of picture file. A file that is broken gives an empty picture.
#pragma once

#include "engine/data/image.h"

Image decode_png(BytesView file);
Image decode_jpeg(BytesView file);
Image decode_webp(BytesView file);
Image decode_bmp(BytesView file);
Image decode_tga(BytesView file);

// For the size that a file claims to have. Empty when it's too much for so short a file.
Image claimed_image(i64 width, i64 height, Pixels pixels, BytesView file);
