// The battle pass: missions with how far the player is, and a ladder of rewards that he claims one by one. It shows
// what it is told, and tells what he claims.
//
//     pass.set_missions({{.name = "Lupi", .description = "Sconfiggi 20 lupi", .current = 3, .total = 20}});
//     pass.set_rewards({{.name = "Pozione", .description = "Cinque pozioni rosse"}});
//     pass.set_current_tier(1);  // he has reached the first one
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

struct BattlePassMission {
    std::string name = {}, description = {};
    int current = 0, total = 1;
    std::string reward_name = "?";
};

struct BattlePassReward {
    std::string name = "?", description = {};
};

class BattlePassUI : public DraggableWindow {
public:
    static constexpr int MAX_TIERS = 20, VISIBLE_MISSIONS = 6;

    BattlePassUI();

    void set_missions(const std::vector<BattlePassMission>& missions);
    void update_mission_progress(int index, int current, int total);
    void set_rewards(const std::vector<BattlePassReward>& rewards);  // by tier; from 20 on they are left out
    void set_current_tier(int tier);                                 // from 0 on; those before it are reached
    void clear();                                                    // as at the beginning, and hidden

    Signal<void(int tier)> battle_pass_claim;

private:
    static constexpr int NONE = -1;
    std::unique_ptr<Control> missions_page();
    std::unique_ptr<Control> rewards_page();
    void show_missions();
    void scroll(int rows);
    void show_tiers();
    void choose(int tier);
    void claim();

    struct Row {
        Ref<Control> all;
        Ref<Label> name, description, progress;
        Ref<ProgressBar> bar;
        Ref<Button> reward;
    };
    struct Tier {
        Ref<Button> reward;
        Ref<Label> number;
    };
    Ref<Tabs> _tabs;
    std::array<Row, VISIBLE_MISSIONS> _rows;
    std::array<Tier, MAX_TIERS> _tiers;
    Ref<Label> _detail;
    Ref<Button> _claim;

    std::vector<BattlePassMission> _missions;
    std::vector<BattlePassReward> _rewards;
    int _first = 0;  // of the missions that show
    int _current = 0, _chosen = NONE;
};
