// The player's pet: how it is, what it can do, and the button that calls it or sends it home.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

class PetInfoUI : public DraggableWindow {
public:
    PetInfoUI();

    void set_pet_info(const std::string& pet_name, int level, int hp, int hp_max, double exp_percent);  // 1: all of it
    void set_pet_summoned(bool summoned);
    void set_abilities(const std::vector<std::string>& names);  // the first three show
    void set_auto_loot(bool enabled);

    Signal<> pet_summon_requested;
    Signal<> pet_unsummon_requested;

private:
    void _on_summon_pressed();

    static constexpr int ABILITY_SLOTS = 3;
    Ref<Label> _name, _level, _hp, _exp;
    Ref<ProgressBar> _hp_bar, _exp_bar;
    std::array<Ref<Label>, ABILITY_SLOTS> _abilities;
    Ref<Button> _auto_loot, _summon;
    bool _summoned = false;
};
