// What has been drawn, as an image: for photos that the player takes, and for tests.
#pragma once

#include "engine/data/image.h"

Image captured(int width, int height);  // the present target, from its top left corner
