// Simple trees, for those whose own model isn't there: a trunk and a crown. They count in centimetres.
//
//     ObjectModel tree = TreeGenerator::genera_albero(TreeGenerator::tipo_da_percorso("d:/trees/oak_01.spt"));
#pragma once

#include <memory>
#include <string>

#include "engine/scene/node3d.h"

namespace TreeGenerator {

std::string tipo_da_percorso(const std::string& source);            // "oak"; "beech" for what nobody knows
std::unique_ptr<Node3D> genera_albero(const std::string& species);  // the same

}  // namespace TreeGenerator
