// Pictures as files: PNG, JPEG, WebP, BMP and TGA, told apart by their first bytes.
//
//     const Image image = decode_image(file);
//     if (image.empty()) ...  // the log says what was wrong
#pragma once

#include "engine/data/image.h"

// With the channels that the file has, and a colour JPEG with transparency besides, as the graphics card wants it. Grey
// of 16 bits becomes Pixels::one_float, which loses nothing.
Image decode_image(BytesView file);

Bytes encode_png(const Image& image);
Bytes encode_jpeg(const Image& image, double quality);  // quality from 0 to 1; transparency is lost
