// A match that the last one wins: how many are left, how long this phase lasts, who has slain whom, and the player's
// place at the end.
//
//     root.add<BattleRoyaleUI>().start_br(40);
#pragma once

#include "engine/core/wait.h"
#include "src/Spare/Windows/kill_feed.h"

class BattleRoyaleUI : public Control {
public:
    BattleRoyaleUI();

    void start_br(int total_players);
    void update_alive_count(int count);
    void set_phase_timer(int seconds);  // 0: it goes on showing what it showed
    void add_kill_feed(const std::string& killer, const std::string& victim);
    Task show_placement(int rank, int total);  // and hides all a little later

    struct Zone {
        Vec2 centre = {};
        float radius = 0;
    };
    void update_zone(Vec2 safe_center, float safe_radius, Vec2 shrink_center, float shrink_radius);
    Zone safe_zone = {.radius = 100}, shrinking_zone = {.radius = 80};  // kept for whoever draws them

    Signal<void(std::string action)> br_action;

private:
    Ref<Label> _players, _time, _place;
    Ref<Panel> _placement;
    Ref<KillFeed> _feed;
    int _match = 0;  // the last one that has begun
};
