// The player's character in numbers: its level, health and strength, what it does in a fight, and the buttons that
// spend its points.
#pragma once

#include <vector>

#include "engine/ui/controls.h"
#include "src/Player/player_points.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;

class CharacterStatusUI : public DraggableWindow {
public:
    CharacterStatusUI();
    void wire(GameClient& gc);

    void update_data(const CharacterStatusRecord& data);
    Signal<void(int stat_type)> stat_point_allocated;  // he wants a point in POINT_ST, POINT_DX, POINT_HT or POINT_IQ

private:
    struct Gauge {
        Ref<ProgressBar> bar;
        Ref<Label> text;
        void show(i64 value, i64 most, std::string written);
    };
    std::unique_ptr<ProgressBar> gauge(Gauge& gauge, const char* name, Color above, Color below);
    std::unique_ptr<Panel> stat(size_t number);

    CharacterStatusRecord _shown;
    Ref<Label> _name, _level, _stat_points, _gold;
    Gauge _exp, _hp, _mp;
    std::vector<Ref<Label>> _stats, _derived;
    std::vector<Ref<Button>> _plus;
};
