// Where colours that are given as one sees them become amounts of light. Textures do it on the card.
#pragma once

#include "engine/core/geometry.h"

// What the picture has to show unchanged: materials, fog, background, sky.
Vec3 light_seen_as(Color color);

// Lights multiply textures that were drawn for stored values; this keeps the products closest to those.
Vec3 light_sent_as(Color color);

Color seen_color(Vec4 light);  // the way back of light_seen_as
