// What the client's tables say about items, monsters and maps, all of it from the practice world's own file.
//
// A model is named after its thing: "Stray Dog" is stray_dog.glb.
#pragma once

#include "practice/maker/content_folder.h"
#include "practice/service/world_file.h"

namespace practice {

void put_tables(const ContentFolder& content, const WorldFile& world);
void put_map_index(const ContentFolder& content, const std::vector<MapKind>& maps);

}  // namespace practice
