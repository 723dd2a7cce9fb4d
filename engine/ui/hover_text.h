// Shows the `tooltip` of the control on which the pointer rests. It is there once it has been added to the tree, and a
// game with hover texts of its own leaves it out or frees it: tree().root().add<HoverText>()
#pragma once

#include <string>

#include "engine/ui/control.h"

// Where something of this size belongs that tells about what lies under the pointer: never under the pointer itself,
// never off the screen.
Vec2 place_beside(Vec2 pointer, Vec2 size);

class HoverText : public Layer, public EveryFrame {
public:
    HoverText();

private:
    void update(double delta) override;
    void draw(const Canvas& canvas) const override;

    Ref<Control> _explained;  // the pointer rests on it, for
    double _rested = 0;       // seconds,
    Vec2 _pointer;            // here
    std::string _text;        // shows; it may change all the time
};
