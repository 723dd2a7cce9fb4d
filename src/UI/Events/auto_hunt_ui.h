// Starts and ends the automatic hunt, and has the player choose which of his skills it uses. Hunting itself is the
// matter of src/Client/Play/auto_caccia.h.
#pragma once

#include <array>
#include <vector>

#include "engine/ui/controls.h"
#include "src/UI/Kit/draggable_window.h"

class GameClient;

class AutoHuntUI : public DraggableWindow {
public:
    static constexpr int SKILLS = 4;
    using Skills = std::array<bool, SKILLS>;

    AutoHuntUI();
    void wire(GameClient& gc);

    void set_active(bool active);
    bool get_active() const { return _active; }
    int get_range_meters() const { return int(_range->value); }
    bool get_auto_pickup() const { return _pickup; }
    int get_potion_threshold() const { return _potion_threshold; }  // percent
    Skills get_skill_rotation() const;
    void set_settings(int range_m, bool pickup, int potion_thresh, const std::vector<bool>& skills);

    Signal<void(bool active)> autohunt_toggled;  // by the player
    Signal<> autohunt_settings_changed;

private:
    void show_range();

    bool _active = false;
    // Kept for whoever asks; the window doesn't show them.
    bool _pickup = true;
    int _potion_threshold = 50;
    Ref<Panel> _lamp;
    Ref<Label> _state, _range_text;
    Ref<Button> _switch;
    Ref<Slider> _range;
    std::array<Ref<Button>, SKILLS> _skills;
};
