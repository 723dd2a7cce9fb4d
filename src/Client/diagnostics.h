// Looks at the running game from outside: with --dump-env the log tells every 8 seconds what lights the world and lies
// over the screen, with --autoshot=SECONDS a picture is saved now and then.
#pragma once

#include "engine/core/node.h"

void start_diagnostics(Node& game_client);
