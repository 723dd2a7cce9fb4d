// What the player does with chat line and buttons goes on to the server from here, or opens a window.
//
//     hud.chat_message_sent.connect(&gc.requests, &GameRequests::_on_chat_sent);
#pragma once

#include <string>

#include "engine/core/node.h"

class GameClient;

class GameRequests : public Node {
public:
    explicit GameRequests(GameClient& game_client) : Node("GameRequests"), gc(game_client) {}

    // ---- Chat ----
    void _on_chat_sent(const std::string& message);
    void _send_chat_packet(const std::string& message);

    // ---- Buttons ----
    void _on_menu_opened();
    void _on_btn_inv();
    void _on_btn_pg();
    void _on_btn_sk();
    void _on_quest_toggle();

private:
    GameClient& gc;
};
