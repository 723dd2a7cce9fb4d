// Many models consist of small meshes that look the same. Joined into one they cost a single draw, and fewer nodes.
//
//     UnioneMesh::unisci(*modello_3d, "Assets/Models/Monsters/wolf.glb|102");
#pragma once

#include <string>

#include "engine/scene/node3d.h"

namespace UnioneMesh {

// Gives the number of meshes that are gone. All models of a key must be built alike: what was joined for the first one
// serves the others, as long as somebody shows it.
int unisci(Node3D& scena, const std::string& chiave);

}  // namespace UnioneMesh
