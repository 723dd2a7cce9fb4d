// The scenarios of the live test: each plays one area of the client, see scenario.h, once an option of its own is
// given.
//
// One more is a class in a file of its own, which ends with the line that has it made:
//
//     template MadeScenario made<LiveTestEsc>(GameClient& gc);
//
// Its row in scenarios.cpp names that: made<class LiveTestEsc>.
#pragma once

#include <memory>

#include "engine/core/node.h"

class GameClient;

using MadeScenario = std::unique_ptr<Node>;
template <class T> MadeScenario made(GameClient& gc);

// Starts those whose options are given and whose time has come, each once. `elapsed`: seconds in the world.
void start_scenarios(Node& live_test, GameClient& gc, double elapsed);
