// Models of the game's content, ready to be put into the world:
//
//     if (auto horse = AssetIO::load_scene(service<AssetRegistry>()->get_modello_mob(vnum))) add(std::move(horse));
//
// Files that were read lately are kept, so the next horse costs only its nodes. All horses share meshes, materials and
// clips; asset_materials.h tells how to change how one looks. For the main thread only.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/node3d.h"

namespace AssetIO {

inline constexpr size_t MAX_SCENE_IN_CACHE = 96;

std::unique_ptr<Node3D> load_scene(const std::string& path);  // null: there is none, or it can't be read

// What the cache lets go of lives on in the nodes that were made from it.
void pulisci_cache();  // what nobody has asked for in half a minute; a part of it at a time
void dimentica_scena(const std::string& path);
void clear_cache();
size_t scene_in_cache();

}  // namespace AssetIO
