// A dungeon run: how much time is left, on which floor the player is, and how the boss fares.
#pragma once

#include <string>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

class DungeonInfoUI : public DraggableWindow, public EveryFrame {
public:
    DungeonInfoUI();

    void set_dungeon_info(const std::string& dname, int max_time, int floor);  // shows the window
    void update_timer(int remaining_secs);
    void set_boss_hp(int hp, int max_hp);  // a `max_hp` of 0: there is no boss
    void clear_dungeon();

    Signal<> dungeon_timer_expired;  // also while the window is hidden

private:
    void update(double delta) override;
    void show_time();

    int _remaining = 0;    // seconds
    double _fraction = 0;  // towards the next one
    Ref<Label> _name, _time, _floor, _boss_text;
    Ref<Control> _boss;
    Ref<ProgressBar> _boss_bar;
};
