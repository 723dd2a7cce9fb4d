// Drops, flakes and ashes come in flurries: what moves as one shows several, so that a few hundred fill the air.
#pragma once

#include "engine/scene/mesh.h"

// So many of them, up to `reach` away from the middle to each side; always at the same places.
Surface flurry(const Surface& one, int count, Vec3 reach);
