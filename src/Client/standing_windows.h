// The windows that belong to the game screen: the display, the bag, the system menu ... There are new ones with every
// map, connected to what they ask for and filled with what the character has. Only a few live on, because they hold
// what the server doesn't tell again.
//
//     const auto kept = gc.windows.that_stay();
//     gc.screens._clear_ui(kept);
//     gc.windows.open();
//
// One more is a function and its row in the table of standing_windows.cpp.
#pragma once

#include <vector>

#include "engine/core/node.h"

class GameClient;

class StandingWindows : public Node {
public:
    explicit StandingWindows(GameClient& game_client) : Node("StandingWindows"), gc(game_client) {}

    std::vector<Node*> that_stay();  // and above all others, once these are there
    void open();

private:
    void add_display();
    void add_bag();
    void add_system_menu();
    void _riporta_sopra(const std::vector<Ref<Node>>& windows);

    GameClient& gc;
};
