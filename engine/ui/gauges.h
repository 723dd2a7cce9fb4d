// Amounts: shown by bars, and set with sliders.
//
//     _hp = progress_bar{.most = 3000, .fill = BoxStyle{.picture = "hp_fill.png"}}
//     _hp->value = 2460;
//     _hp->fill = POISONED;
//     slider{.most = 100, .step = 5, .value = volume, .changed = {this, &Settings::_on_volume}}
#pragma once

#include "engine/core/signal.h"
#include "engine/ui/control.h"

// Each of the three may be a colour or a picture. A picture of the filling isn't squeezed: more and more of it shows.
struct progress_bar {
    CONTROL_OPTIONS(ProgressBar, ignore)
    Visual<float> least = 0;
    Visual<float> most = 100;
    Visual<float> value = 0;
    Visual<bool> upwards = false;
    Visual<bool> percentage = false;
    Watched<BoxStyle> under = theme.bar_under;  // its padding lies around the filling
    Visual<BoxStyle> fill = theme.bar_fill;
    Visual<BoxStyle> over = BoxStyle();
};
class ProgressBar : public Live<progress_bar> {
    using Live::Live;
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
};

struct slider {
    CONTROL_OPTIONS(Slider, stop)
    Visual<float> least = 0;
    Visual<float> most = 100;
    float step = 1;  // 0: anything between
    Visual<float> value = 0;
    Visual<bool> disabled = false;
    Signal<void(float value)> changed = {};
};
class Slider : public Live<slider> {
    using Live::Live;
    Vec2 content_size() const override { return {80, KNOB}; }
    void draw(const Canvas& canvas) const override;
    bool pointer_input(const PointerEvent& event) override;
    bool key_input(const KeyEvent& event) override;
    bool takes_keys() const override { return !disabled; }
    void move_to(float wanted);

    static constexpr float KNOB = 16;
};
