#include <SDL_surface.h>

#include <cstdlib>
#include <memory>

#include "engine/data/byte_reader.h"
#include "engine/data/image_kinds.h"

Image decode_bmp(BytesView file) {
    // SDL would take memory for whatever size the file claims, so that is looked at first.
    ByteReader in(file);
    in.skip(14);
    const bool oldest_form = in.u32() == 12;
    const i64 width = oldest_form ? in.u16() : in.i32();
    const i64 height = oldest_form ? in.u16() : std::abs(i64(in.i32()));  // negative: from the top
    if (claimed_image(width, height, Pixels::rgba8, file).empty()) return {};

    using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;
    const Surface found(SDL_LoadBMP_RW(SDL_RWFromConstMem(file.data(), int(file.size())), true), SDL_FreeSurface);
    if (!found) return {};
    const bool alpha = found->format->Amask != 0;
    Image image(found->w, found->h, alpha ? Pixels::rgba8 : Pixels::rgb8);
    const int size = bytes_per_pixel(image.pixels);
    const Surface ours(
        SDL_CreateRGBSurfaceWithFormatFrom(
            image.bytes.data(),
            image.width,
            image.height,
            size * 8,
            size * image.width,
            alpha ? SDL_PIXELFORMAT_RGBA32 : SDL_PIXELFORMAT_RGB24
        ),
        SDL_FreeSurface
    );
    SDL_SetSurfaceBlendMode(found.get(), SDL_BLENDMODE_NONE);
    if (SDL_BlitSurface(found.get(), nullptr, ours.get(), nullptr) != 0) return {};
    return image;
}
