// Where one can walk on a map, metre by metre.
#pragma once

#include "practice/maker/content_folder.h"
#include "practice/maker/land.h"
#include "practice/service/world_file.h"

namespace practice {

// Throws when the service lets somebody appear where nobody can stand.
void put_attributes(const ContentFolder& content, const Land& land, const MapKind& map, const Json& peace);

}  // namespace practice
