// A round button of the controls for fingers. It only shows how it is: the fingers are heard by MobileControls, which
// makes it from a description like this one.
//
//     touch_button{.name = "pickup", .from_attack = {-1.25f, -3}, .half_width = 0.46f, .fire = {...}}
#pragma once

#include <functional>

#include "engine/ui/dragging.h"
#include "engine/ui/texts.h"

class GameClient;

struct touch_button {
    CONTROL_OPTIONS(TouchButton, stop)
    // Both in the unit of all touch controls. Buttons that open windows lie in a grid instead.
    Vec2 from_attack = {};
    float half_width = 0;
    std::string caption = {};  // stands for a missing picture
    Picture picture = {}, picture_pressed = {};
    bool under_bars = false;    // three bars, the sign of a menu, lie over its picture
    int quickslot = -1;         // whose content it shows
    bool opens_window = false;  // shows beside open windows, too
    bool repeats = false;       // while it is held
    std::function<void(GameClient& gc)> fire = {};
};

class TouchButton : public Live<touch_button>, public DropTarget {
public:
    explicit TouchButton(touch_button options);

    Vec2 center;  // on the screen
    float radius = 0;
    void stand_at(Vec2 middle, float its_radius);

    Visual<bool> pressed = {false, this};

    // ---- Of a quickslot ----
    Visual<Picture> content = {Picture(), this};
    Visual<bool> unlearned = {false, this};
    void show_waiting(double seconds, double part_over);

    Signal<void(int slot, const std::string& type, int id)> assigned;  // something has been dropped on it

private:
    bool takes(Vec2 own_point) const override;
    bool drop(const std::any& thing, Vec2 own_point) override;
    void draw(const Canvas& canvas) const override;
    void draw_quickslot(const Canvas& canvas) const;

    Ref<Label> _seconds;
    Visual<float> _ready = {1, this};
};

std::vector<touch_button> touch_actions();  // beside the attack button, which is the first
std::vector<touch_button> touch_windows();  // each opens and closes one
