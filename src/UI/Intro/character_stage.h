// What the screens with characters have in common: a board at each side, and between them a figure on its shadow.
#pragma once

#include <string>

#include "engine/ui/controls.h"
#include "src/UI/Intro/character_preview_ui.h"

class CharacterStage : public Control {
protected:
    explicit CharacterStage(const control& options);

    // What else needs room below a board, if there is too little between the two.
    virtual float kept_below(const Control& /*board*/, float /*between*/) const { return 0; }
    // Between the boards, from the upper margin of the screen to the lower one.
    // Places what lies below the figure, and tells how much is left for that, from its head to its feet.
    virtual Rect arrange_figure(Rect centre) = 0;
    void arrange() override;

    Ref<PictureBox> _background;
    Ref<PictureBox> _shadow;
    Ref<CharacterPreviewUI> _preview;
    Ref<Control> _left_board, _right_board;
};
