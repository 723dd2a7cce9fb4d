// The two pictures that a guild shows: its mark beside its name, and its symbol on its land. What its master picks has
// to become exactly what the server takes.
//
//     const Image image = adatta(decode_image(file), GuildPicture::stemma);
//     const std::string problem = controlla(image, GuildPicture::stemma);  // the key of a text; empty: it is right
//     uploader.avvia(GuildPicture::stemma, guild, stemma_bgra(image));
#pragma once

#include <string>

#include "engine/data/image.h"

enum class GuildPicture { stemma, bandiera };  // mark and symbol

constexpr size_t SYMBOL_MAX = 65528;  // bytes: with what comes before it, as many as the packet can say

std::string controlla(const Image& img, GuildPicture tipo);
Image adatta(const Image& img, GuildPicture tipo);  // its middle, in the right size
Bytes stemma_bgra(const Image& img);
Bytes bandiera_jpg(const Image& img);  // as good as SYMBOL_MAX allows
