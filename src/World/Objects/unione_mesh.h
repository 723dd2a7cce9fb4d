// Many models consist of small meshes that look the same. Joined into one they cost a single draw, and fewer nodes.
//
//     UnioneMesh::unisci(*modello_3d, "Assets/Models/Monsters/wolf.glb|102");
#pragma once

#include <string>
#include <vector>

#include "engine/scene/node3d.h"

namespace UnioneMesh {

// Gives the number of meshes that are gone. All models of a key must be built alike: what was joined for the first one
// serves the others, as long as somebody shows it.
int unisci(Node3D& scena, const std::string& chiave);

// Why meshes of a model are joined or not: a line for each, with all that must be the same. For those who look into a
// model; the game itself never asks.
std::vector<std::string> diagnosi(const Node3D& scena);

// ---- For the live test ----

// With --live-test-ab-mob the small meshes stay, hidden, and a note of each mesh says what it is.
enum class Unione { originale, unita };

struct Totals {
    int mesh_tolte = 0, superfici_create = 0;
};
inline Totals totali;  // since the start

}  // namespace UnioneMesh
