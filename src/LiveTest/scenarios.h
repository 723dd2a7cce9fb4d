// What the client plays by itself, once an option of its own is given. Most are scenarios of the live test: each plays
// one area of the client, see scenario.h.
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

// To be called once, before the game's first screen: whatever the options ask for begins when its place is there.
void play_as_options_say(GameClient& gc);

// Starts those scenarios whose options are given and whose time has come, each once. `elapsed`: seconds in the world.
void start_scenarios(Node& live_test, GameClient& gc, double elapsed);
