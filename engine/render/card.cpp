#include "engine/render/card.h"

#include <SDL_video.h>

bool card_there() { return SDL_GL_GetCurrentContext() != nullptr; }
