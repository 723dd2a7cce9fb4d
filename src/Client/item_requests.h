// What the player does with his items, in whatever window they show, goes on to the server from here.
//
//     gc.item_requests._on_item_used(cell);
//     gc.items.move_wanted.emit({.from = {ItemPlace::bag, 3}, .count = 5}, {ItemPlace::storage, 0});
#pragma once

#include "engine/core/node.h"
#include "src/Client/player_items.h"

class GameClient;

class ItemRequests : public Node {
public:
    explicit ItemRequests(GameClient& game_client);

    void _on_item_used(int slot);  // of the bag
    void _on_item_inspected(int slot);  // a chest shows what it can hold: see src/Packets/chests.cpp
    void _on_item_dropped(int slot);
    void _on_belt_item_used(int belt_slot);
    void _on_equipment_unequipped(int wear_slot);

private:
    void _on_item_moved(const CarriedItem& item, ItemCell to);
    void _on_item_lasciato_fuori(const CarriedItem& item, Vec2 punto);  // in the world, at that point of the screen

    GameClient& gc;
};
