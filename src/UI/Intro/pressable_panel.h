// A panel that can be pressed anywhere, with whatever lies in it. It lights up under the pointer.
#pragma once

#include "engine/ui/boxes.h"

class PressablePanel : public Panel {
public:
    PressablePanel(panel options, Callback<void(bool twice)> pressed)
        : Panel(std::move(options)), _pressed(std::move(pressed)) {}

private:
    void draw(const Canvas& canvas) const override {
        BoxStyle shown = style;
        if (screen.hovered == this) shown.tint = {1.3f, 1.3f, 1.3f};
        canvas.box({{}, size()}, shown);
    }
    bool pointer_input(const PointerEvent& event) override {
        const bool used = event.kind == PointerEvent::press && event.button == 1;
        if (used) _pressed(event.double_click);
        return used;
    }
    const Callback<void(bool twice)> _pressed;
};
