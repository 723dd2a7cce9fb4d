// The models of what stands on a map, ready to be copied to each place. They count in centimetres.
#pragma once

#include <memory>
#include <string>

#include "engine/scene/node3d.h"

using ObjectModel = std::shared_ptr<const Node3D>;  // null: there is none

ObjectModel converted_object(const std::string& file);  // of Assets/Models/Objects/
ObjectModel building(const std::string& path);

// What stands where an effect would be that can't be played: a shining ball, often with a lamp.
std::string placeholder_kind(const std::string& effect_path);  // "torch", "warp" and so on
ObjectModel effect_placeholder(const std::string& kind);

std::unique_ptr<Node3D> effect_light(const std::string& effect_path);  // of an effect that is played; null: it has none
