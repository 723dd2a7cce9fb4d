// What the game's windows are made of: a board, and on it the theme's controls and what all windows have in common.
//
//     using namespace Kalvo2Ui;
//
//     add(board{.title = testo("TRACK_WINDOW_TITLE"), .close = {this, &TrackUI::chiudi}}(column{.gap = 6}(
//         heading(testo("TRACK_BOSS")),
//         row{}(small_text("HP"), _hp = value()),
//         _hp_bar = bar({0.7f, 0.2f, 0.15f}, {0.35f, 0.1f, 0.08f}),
//         button{.text = testo("TRACK_OPEN_SHOP"), .pressed = {this, &TrackUI::_open_shop}}
//     )));
//
// Titles of which one is down are the engine's `tabs`; pages have pager.h, items item_grid.h, questions questions.h.
#pragma once

#include "engine/ui/controls.h"

namespace Kalvo2Ui {

// ---- Texts ----

inline constexpr Color GOLD = {0.97f, 0.87f, 0.6f};           // headings, names, money
inline constexpr Color GREY = {0.6f, 0.57f, 0.52f};           // what matters less
inline constexpr Color DIM = {0.45f, 0.42f, 0.38f};           // what isn't there yet
inline constexpr Color RED = {0.95f, 0.35f, 0.3f};            // what needs the player
inline constexpr Color GRIGIO_TESTO = {0.78f, 0.78f, 0.78f};  // names of values
inline constexpr float FONT_SIZE = 12;
inline constexpr const char* TITLE_FONT = "Noto Serif";  // also before the game, and of what a fight shouts

label heading(std::string text);  // of what follows
label small_text(std::string text, Color color = GRIGIO_TESTO);
label value(std::string text = "");  // at the other end of a small text's row

// ---- Shapes ----

progress_bar bar(Color above, Color below);  // filled from one colour to the other

// A part of the pictures that all windows share: "Slot_Base", "check_image", "Parameter_Slot_00" to "_06" (the value
// fields), and the buttons, as "small_button_01". Nothing for another name.
Picture sub_public(std::string_view name);
// "small_button_0", "middle_button_0", "large_button_0" or "close_button_0".
ButtonStyle pulsante_sub(const std::string& name);
BoxStyle slot_bar();  // a black field with a grey frame, for values and texts

// The frame of a window. With a title it gets a title bar, and with `close` a cross in it, which Escape presses too.
void title_was_set(Control& board);
struct board {
    CONTROL_OPTIONS(Board, stop)
    Option<std::string, title_was_set> title = {};
    Option<Color, title_was_set> title_color = Color();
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

// The bar under a board's title, for windows that have another frame.
struct barra_titolo {
    CONTROL_OPTIONS(BarraTitolo, ignore)
};
class BarraTitolo : public Live<barra_titolo> {
    using Live::Live;
    Vec2 content_size() const override { return {96, 23}; }
    void draw(const Canvas& canvas) const override;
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
