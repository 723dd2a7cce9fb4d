// The land that the client shows while it doesn't know where the player is, in the older form of a map: a picture of
// the heights, and one of what covers them.
#pragma once

#include <filesystem>

#include "practice/maker/grounds.h"
#include "practice/service/world_file.h"

namespace practice {

MapKind standby_map();

// It has a gate, which may be a copy of the model at `gate`.
void put_standby_land(
    const ContentFolder& content, const Json& description, const Grounds& grounds, const std::filesystem::path& gate
);

}  // namespace practice
