// The player's 36 quickslots: what they hold, as the server keeps it, and what he does with them.
//
//     gc.quickslots.set(12, {QuickslotEntry::item, cell});
//     gc.quickslots.show_all();  // a new display knows nothing yet
#pragma once

#include <set>

#include "src/Player/player_items.h"
#include "src/Player/session_tables.h"

class GameClient;

class Quickslots : public Node, public EveryFrame {
public:
    explicit Quickslots(GameClient& game_client);

    int skill_in(int position) const;  // 0: none

    // ---- What the server tells ----
    void set(int position, QuickslotEntry entry);
    void swap(int a, int b);
    void show_all();

    // ---- What the player does ----
    bool is_used_again_while_held(int slot) const;  // its key
    void _on_quickslot_used(int slot);
    void _on_quickslot_assigned(int global_slot, const std::string& dtype, int did);  // "skill", "emotion" or "item"
    void _on_quickslot_moved(int from, int to);
    void _on_quickslot_emptied(int slot);

private:
    void update(double delta) override;
    void show(int position);
    void item_changed(ItemCell cell);

    GameClient& gc;
    std::set<int> _cooling;  // the skills that showed so last
};
