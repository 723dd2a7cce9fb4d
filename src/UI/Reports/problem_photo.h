// The picture of the screen that goes with a player's report: as fine as a report has room for.
//
//     const ProblemPhoto photo = photo_of(picture_of_window());
#pragma once

#include "engine/data/image.h"

struct ProblemPhoto {  // empty: there is none, or it doesn't get small enough
    Bytes jpeg = {};
    Image picture = {};  // the same, for the player to see
};
ProblemPhoto photo_of(const Image& screen);
