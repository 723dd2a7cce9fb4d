// What reports tell of the machine, the program's version and what both are busy with.
#pragma once

#include "engine/files/json.h"

namespace MachineState {

Json memoria();  // in MiB, and how many things there are
Json render();   // how the world is drawn
Json versioni();
Json system();

}  // namespace MachineState
