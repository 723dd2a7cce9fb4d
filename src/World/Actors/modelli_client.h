// The client's own table of monsters, merchants, pets and mounts: which model each number has, with which textures and
// clips, and how large it is.
//
//     if (auto model = AssetIO::load_scene(ModelliClient::percorso(vnum))) {
//         ModelliClient::applica_texture(*model, vnum);
//         ModelliClient::applica_motion(*model, vnum);
//     }
#pragma once

#include <string>

#include "engine/scene/node3d.h"

namespace ModelliClient {

std::string percorso(int vnum);          // empty: not listed
bool gestito(const std::string& model);  // whether the table names it
void applica_texture(Node3D& scena, int vnum);
void applica_motion(Node3D& scena, int vnum);
size_t known_materials();  // with another texture than their model's own
void forget_materials();   // those in use live on
Vec3 scala(int vnum, int char_type, int livello);

}  // namespace ModelliClient
