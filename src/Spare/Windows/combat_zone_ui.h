// A battle against the clock: the time that is left, the player's points and place, the best five, and who has slain
// whom. He enters and leaves by its button.
//
//     root.add<CombatZoneUI>().start_combat_zone(600);
#pragma once

#include <array>
#include <vector>

#include "src/Spare/Windows/kill_feed.h"

struct CombatZoneRankEntry {
    std::string name = "---";
    int kills = 0;
    int score = 0;
};

class CombatZoneUI : public Control, public EveryFrame {
public:
    static constexpr size_t MAX_RANKINGS = 5;

    CombatZoneUI();

    void start_combat_zone(int duration);  // seconds
    void update_score(int my_score, int my_rank);
    void update_rankings(const std::vector<CombatZoneRankEntry>& rankings);  // the best first
    void add_kill_feed(const std::string& killer, const std::string& victim);
    void end_combat_zone(int final_rank, int final_score);

    Signal<void(std::string action)> combat_zone_action;  // "enter" or "exit"

private:
    void update(double delta) override;
    void show_time();
    void set_in_zone(bool in_zone);
    void press();

    struct Row {
        Ref<Label> name, kills, score;
    };
    std::array<Row, MAX_RANKINGS> _rows;
    Ref<Label> _time, _score, _rank, _result_text;
    Ref<Button> _entry;
    Ref<Panel> _result;
    Ref<KillFeed> _feed;
    int _left = 0;       // seconds
    double _passed = 0;  // of the present one
    bool _runs = false, _in_zone = false;
};
