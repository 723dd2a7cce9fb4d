// Keys of the game screen: they open windows, pick up what lies on the ground, and call the horse. They are heard
// before the interface, and not while the player writes.
#pragma once

#include <string>

#include "engine/core/input.h"
#include "engine/core/node.h"

class GameClient;

class Shortcuts : public Node, public RawInput {
public:
    explicit Shortcuts(GameClient& game_client) : Node("Shortcuts"), gc(game_client) {}

    // "ride", "user_horse_ride", "user_horse_back", "user_horse_feed"; "sigillo" uses a mount's seal, or dismounts
    void comando_cavallo(const std::string& quale);

private:
    void entered() override;
    bool raw_key(const KeyEvent& event) override;

    GameClient& gc;
};
