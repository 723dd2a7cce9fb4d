// The classic look of the game's windows, made of the pictures that come with it.
//
//     add(Kalvo2Ui::board{.title = testo("TRACK_WINDOW_TITLE"), .close = {this, &TrackUI::chiudi}}(
//         column{.gap = 6}(
//             panel{.style = Kalvo2Ui::slot_bar()}(_name = Kalvo2Ui::testo("")),
//             button{.text = testo("TRACK_OPEN_SHOP"), .style = Kalvo2Ui::pulsante_sub("large_button_0")}
//         )
//     ));
#pragma once

#include "engine/ui/controls.h"

namespace Kalvo2Ui {

inline constexpr Color GRIGIO_TESTO = {0.78f, 0.78f, 0.78f};
inline constexpr float FONT_SIZE = 12;

// A part of the pictures that all windows share: "Slot_Base", "check_image", "Parameter_Slot_00" to "_06" (the value
// fields), and the buttons, as "small_button_01". Nothing for another name.
Picture sub_public(std::string_view name);
// "small_button_0", "middle_button_0", "large_button_0" or "close_button_0".
ButtonStyle pulsante_sub(const std::string& name);
BoxStyle slot_bar();                                        // a black field with a grey frame, for values and texts
label testo(std::string text, Color color = GRIGIO_TESTO);  // in the small letters of these windows

// The frame of a window. With a title it gets a title bar, and with `close` a cross in it, which Escape presses too.
void title_was_set(Control& board);
struct board {
    CONTROL_OPTIONS(Board, stop)
    Option<std::string, title_was_set> title = {};
    Signal<> close = {};
    Sides sides = {14, 12};  // between the frame and what it holds
};
class Board : public Live<board> {
public:
    explicit Board(board options = {});
    Ref<Button> close_button;  // null: it has none

private:
    friend void title_was_set(Control& board);
    void entered() override;
    void draw(const Canvas& canvas) const override;
    Sides padding() const override;
    void arrange() override;
    bool pointer_input(const PointerEvent& event) override;

    Ref<Label> _title;  // null: it has no title bar
};

// A bar between the parts of a window; with a label in it, the heading of what follows.
struct barra_orizzontale {
    CONTROL_OPTIONS(BarraOrizzontale, ignore)
};
class BarraOrizzontale : public Live<barra_orizzontale> {
    using Live::Live;
    Vec2 content_size() const override { return {96, 17}; }
    void draw(const Canvas& canvas) const override;
};

}  // namespace Kalvo2Ui
