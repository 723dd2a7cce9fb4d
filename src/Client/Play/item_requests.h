// What the player does with his items, in whatever window they show, goes on to the server from here.
//
//     gc.items.use_wanted.emit({ItemPlace::bag, 3});
//     gc.items.move_wanted.emit({.from = {ItemPlace::bag, 3}, .count = 5}, {ItemPlace::storage, 0});
//     gc.items.send_wanted.emit({ItemPlace::storage, 0}, ItemPlace::bag);
#pragma once

#include "engine/core/node.h"
#include "src/Player/player_items.h"

class GameClient;

class ItemRequests : public Node {
public:
    explicit ItemRequests(GameClient& game_client);

    void _on_item_inspected(int slot);  // of the bag; a chest shows what it can hold
    void _on_item_dropped(int slot);

private:
    void _on_item_used(ItemCell cell);
    void _on_item_moved(const CarriedItem& item, ItemCell to);
    void _on_item_sent(ItemCell from, ItemPlace to);
    void _on_item_lasciato_fuori(const CarriedItem& item, Vec2 punto);  // in the world, at that point of the screen

    GameClient& gc;
};
