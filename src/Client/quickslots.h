// The player's 36 quickslots: what they hold, as the server keeps it, and what pressing one does.
//
//     gc.quickslots.set(12, {QuickslotEntry::item, cell});
//     gc.quickslots.show_all();  // a new display knows nothing yet
#pragma once

#include "src/Client/player_items.h"
#include "src/Client/session_tables.h"

class GameClient;

class Quickslots : public Node {
public:
    explicit Quickslots(GameClient& game_client);

    void set(int position, QuickslotEntry entry);
    void swap(int a, int b);
    void show_all();

    void _on_quickslot_used(int slot);
    void _on_quickslot_assigned(int global_slot, const std::string& dtype, int did);  // "skill", "emotion" or "item"

private:
    void _update_quickslot_ui(int position, const QuickslotEntry& entry);
    void show(int position, const QuickslotEntry& entry);
    void item_changed(ItemCell cell);

    GameClient& gc;
};
