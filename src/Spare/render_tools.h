// What the renderer can tell and do besides. Nobody asks for it.
#pragma once

#include "engine/files/json.h"
#include "engine/scene/environment.h"

class RenderConfig;

Json get_render_stats(const RenderConfig& render);  // of the last frame
Json check_texture_compression();                   // by the formats' names, also in the log; needs the window

// The world's air on its way from one to the other: 0 to 1.
void blend_environment(const environment& from, const environment& to, float progress);
