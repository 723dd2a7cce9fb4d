// The base of the game's windows: dragged by their upper edge, raised when they are shown, closed by Escape.
//
//     BeltUI::BeltUI() : DraggableWindow({.name = "BeltUI", .place = centred, .visible = false}) {
//         add(Kalvo2Ui::board{.close = {this, &BeltUI::hide_window}}(_cells = item_grid{.columns = 4, .rows = 4}));
//     }
//
// A window is as large as what it holds, and larger where it is used with fingers. One that covers the screen with
// .pointer = Pointer::ignore can't be dragged, and leaves the world around its panel to the player.
#pragma once

#include "engine/ui/buttons.h"
#include "src/UI/Kit/escape_chain_window.h"

class DraggableWindow : public Control, public EscapeChainWindow {
public:
    explicit DraggableWindow(const control& options = {}) : Control(options) {}

    virtual void show_window();  // above all others, and first to get Escape
    virtual void hide_window() { visible = false; }
    virtual void toggle_window();
    Control& shown_board();       // what one sees of it: all, or what it has put into the screen that it covers
    bool esc_premuto() override;  // presses the close button, or hides the window if there is none

    // A panel that covers the upper edge hands on what it gets there.
    bool pointer_input(const PointerEvent& event) override;
    void set_close_button(Button& button);  // unless it has one
    void set_title_bar(float height) { _title_bar_height = height; }

protected:
    Ref<Button> _close_btn;

private:
    float _title_bar_height = 22;  // the strip by which it is dragged
    bool _dragging = false;
};

// As far as the screen reaches. For a panel that is dragged in a way of its own.
void move_on_screen(Control& window, Vec2 way);
