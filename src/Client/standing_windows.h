// The windows that are there as long as the game screen is: the display, the bag and the settings. There are new ones
// with every map, connected to what they ask for and filled with what the character has. All others are made when they
// are needed: see made_windows.h.
//
//     const auto kept = gc.standing_windows.that_stay();
//     gc.screens._clear_ui(kept);
//     gc.standing_windows.open();
#pragma once

#include <vector>

#include "engine/core/node.h"

class GameClient;

class StandingWindows : public Node {
public:
    explicit StandingWindows(GameClient& game_client) : Node("StandingWindows"), gc(game_client) {}

    std::vector<Node*> that_stay();  // see stays_on_other_maps.h
    void open();

private:
    void add_display();
    void add_bag();
    void add_touch_controls();

    GameClient& gc;
};
