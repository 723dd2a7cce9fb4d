// Somebody who collects plants and other things for science, and pays with bonuses. One never meets him: the client has
// a window for it.
#pragma once

#include "practice/service/actors.h"

namespace practice {

void tell_research(Player& player);  // how far it is with him

}  // namespace practice
