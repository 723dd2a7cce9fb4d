// Lies over the controls for fingers while the player moves them: he drags a whole group with a finger, which stays on
// the screen. Two buttons bring everything back to its usual place, or end it.
#pragma once

#include <array>

#include "engine/ui/buttons.h"

class MobileControls;

class LayoutEditor : public Control, public RawInput {
public:
    explicit LayoutEditor(MobileControls& controls);

    void keep_places();  // where the groups are now, rather than where he has wanted them beyond the screen's edge
    std::array<Rect, 2> button_places() const;  // reset, done
    void place_buttons();                       // where no group is, after one has moved

private:
    void leaving() override;
    bool raw_key(const KeyEvent& event) override;
    bool pointer_input(const PointerEvent& event) override;
    std::string_view group_at(Vec2 point) const;
    void drag(Vec2 way);
    void arrange() override { place_buttons(); }
    void draw(const Canvas& canvas) const override;

    MobileControls& _controls;
    Ref<Button> _reset, _done;
    std::string_view _dragged;  // a group; empty: none
};
