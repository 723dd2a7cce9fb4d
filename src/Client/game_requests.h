// What the player writes in the chat line goes on to the server from here.
//
//     hud.chat_message_sent.connect(&gc.requests, &GameRequests::_on_chat_sent);
#pragma once

#include <string>

#include "engine/core/node.h"

class GameClient;

class GameRequests : public Node {
public:
    explicit GameRequests(GameClient& game_client) : Node("GameRequests"), gc(game_client) {}

    void _on_chat_sent(const std::string& message);
    void _send_chat_packet(const std::string& message);

private:
    GameClient& gc;
};
