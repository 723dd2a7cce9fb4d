// The skills of the player's class: how well he knows each, and what he can learn next. He drags them to his quickslots
// from here.
//
//     window(gc, gc.skill_tree_ui).show_window();  // it follows the player's tables by itself
#pragma once

#include <vector>

#include "engine/ui/controls.h"
#include "src/Player/player_skills.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;

class SkillTreeUI : public DraggableWindow, public EveryFrame {
public:
    SkillTreeUI();
    void wire(GameClient& gc);

    void set_race(int race);  // 0 to 7; what it shows begins anew
    void set_skill_data(const PlayerSkills& skills);
    void set_skill_points(i64 points, int group);  // to spend on branch 1 or 2; 0: he may still choose
    Signal<void(int skill_id)> skill_levelup;

private:
    struct SkillCell {
        int skill = 0;
        Ref<Panel> slot = {};
        Ref<Button> icon = {}, learn = {};
        Ref<Label> level = {}, grade = {}, cooldown = {};
        Ref<ProgressBar> bar = {};
    };
    std::unique_ptr<Column> branch(int first_skill);
    std::unique_ptr<Column> cell(int skill);
    void drag(int skill);

    void update(double delta) override;
    void refresh();
    void show(const SkillCell& cell, const PlayerSkillEntry& known);

    const PlayerSkills* _skills = nullptr;
    i64 _points = 0;
    int _group = 0;
    std::vector<SkillCell> _cells;
    Ref<Label> _points_label;
};
