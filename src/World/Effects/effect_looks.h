// How the particles and meshes of effects are drawn. All that look the same share one material, so that the card draws
// them together.
#pragma once

#include <memory>

#include "src/World/Effects/effect_description.h"

// Null: none of the pictures can be read.
std::shared_ptr<const Material> particle_look(const ParticleGroup& group, const std::vector<std::string>& textures);
std::shared_ptr<const Material> mesh_look(const MeshLook& look, const std::vector<std::string>& textures);

void forget_unused_effect_looks();  // with their pictures
