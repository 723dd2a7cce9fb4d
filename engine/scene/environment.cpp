/*
 * Makes colour tables from strips of the right shape, and finds the first visible environment of a
 * view.
 */
#include "engine/scene/environment.h"

std::shared_ptr<const MaterialTexture> make_color_table(const Image& strip) {
    // 16 high needs 256 wide; 1 x 1 would pass the second test alone.
    if (strip.height < 2 || strip.width != strip.height * strip.height) return nullptr;
    return std::make_shared<MaterialTexture>(strip, TextureLook());
}

Environment* environment_of(const View3D* view) {
    for (Environment* environment : Listed<Environment>::all())
        if (environment->in_tree() && environment->visible && environment->shown_in() == view) return environment;
    return nullptr;
}
