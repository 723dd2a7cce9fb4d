// Where an account without a kingdom chooses one, on a map of the world.
#pragma once

#include <array>

#include "engine/data/image.h"
#include "engine/ui/controls.h"
#include "src/UI/Intro/intro_tables.h"
#include "src/UI/Intro/text_pages.h"
#include "src/UI/Kit/escape_chain_window.h"

class EmpireSelectUI : public Control, public EveryFrame, public EscapeChainWindow, public WorldInput {
public:
    EmpireSelectUI();

    Signal<void(int impero)> scelto;  // 1 to 3
    Signal<> uscita;
    bool esc_premuto() override;

    void _seleziona(int e);  // shows it
    void _su_scegli();       // the player has decided

private:
    std::unique_ptr<Control> board();
    void step(int way);

    void draw_atlas(const Canvas& canvas, Vec2 atlas_size) const;
    void _on_atlas(const PointerEvent& event);
    bool world_key(const KeyEvent& event) override;  // left and right show, Enter chooses
    void update(double delta) override;
    void arrange() override;

    struct Territory {
        Image shape;
        float opacity = 0;  // of its highlight
    };
    std::array<Territory, IntroStyle::NUM_REGNI> _territories;
    int impero = 1;

    Ref<Control> _upper_strip, _lower_strip, _pattern;
    Ref<Control> _title, _board, _left, _right;
    Ref<Painting> _atlas;
    Ref<Label> _name;
    Ref<PictureBox> _flag;
    Ref<Button> _choose;
    TextPages _pages;
};
