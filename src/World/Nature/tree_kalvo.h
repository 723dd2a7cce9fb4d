// Trees as a converter leaves them: branches, leafy sheets, and leaves that turn to whoever looks.
//
//     if (TreeKalvo::disponibile(source)) ObjectModel tree = TreeKalvo::crea(source);
//
// All copies share one mesh, which counts in centimetres.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/node3d.h"

namespace TreeKalvo {

bool disponibile(const std::string& source);              // "d:/trees/oak.spt", whatever its slashes and capitals
std::unique_ptr<Node3D> crea(const std::string& source);  // null for a damaged file

size_t known_meshes();
void forget_meshes();  // those in use live on

}  // namespace TreeKalvo
