/*
 * Answers two questions about the card, one from the current GL context and one from its name.
 */
#include "engine/render/card.h"

#include <SDL_video.h>

#include <algorithm>
#include <array>

bool card_there() { return SDL_GL_GetCurrentContext() != nullptr; }

bool drawn_by_processor(std::string_view graphics) {
    // Part of the name is enough, but case counts.
    constexpr std::array<std::string_view, 5> DRAWERS = {"llvmpipe", "softpipe", "swrast", "SwiftShader", "Software"};
    return std::ranges::any_of(DRAWERS, [&](std::string_view name) { return graphics.find(name) != graphics.npos; });
}
