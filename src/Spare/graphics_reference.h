// Whether the camera still sees as it was meant to: for developers, who may ask at any time.
//
//     GraphicsReference::validate();  // tells it in the log, too
#pragma once

#include <string>
#include <vector>

namespace GraphicsReference {

std::vector<std::string> validate();  // what differs; empty: nothing does

}  // namespace GraphicsReference
