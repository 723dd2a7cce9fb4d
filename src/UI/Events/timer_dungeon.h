// How much time is left in a dungeon, and on which floor the player is. It stands in the corner instead of the small
// map, and leaves with the dungeon's map.
#pragma once

#include <functional>
#include <string>

#include "engine/ui/controls.h"

class GameClient;

class TimerDungeon : public Control, public EveryFrame {
public:
    TimerDungeon();
    void wire(GameClient& gc);

    void aggiorna_timer(int piano, double secondi);  // from now on
    void aggiorna_piano(int piano);
    std::string stato() const;  // in a line, for the live test

private:
    void update(double delta) override;
    void load_pictures();
    void show_floor(int floor);

    std::function<std::string()> _present_map;
    std::function<void()> _takes_place;  // of the small map
    std::string _map;
    double _duration = 0, _start = 0;
    Ref<PictureBox> _back, _clock;
    Ref<Label> _floor, _time;
};
