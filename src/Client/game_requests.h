// What the player does with bag and chat line goes on to the server from here.
//
//     bag.item_used.connect(&gc.requests, &GameRequests::_on_item_used);
#pragma once

#include <string>

#include "engine/core/geometry.h"
#include "engine/core/node.h"

class GameClient;

class GameRequests : public Node {
public:
    explicit GameRequests(GameClient& game_client) : Node("GameRequests"), gc(game_client) {}

    // ---- Chat ----
    void _on_chat_sent(const std::string& message);
    void _send_chat_packet(const std::string& message);

    // ---- Items: 360 cells of the bag, and the worn ones after them ----
    void _on_item_used(int slot);
    void _on_item_moved(int from_slot, int to_slot);
    void _on_item_dropped(int slot);
    void _on_item_lasciato_fuori(int cella, Vec2 punto);  // let go outside the bag, at that point of the screen
    void _on_belt_item_used(int belt_slot);
    void _on_equipment_unequipped(int wear_slot);

private:
    GameClient& gc;
};
