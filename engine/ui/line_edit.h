// A field to write in: one line, or several.
//
//     line_edit{.placeholder = interfaccia("LOGIN_ID"), .most_characters = 16, .submitted = {this, &Login::enter}}
//     _amount = line_edit{.only_digits = true}
//     _message = line_edit{.lines = 6}
//
// Signals tell only what the player did. When code sets `text`, the caret goes to its end.
#pragma once

#include "engine/core/signal.h"
#include "engine/core/wait.h"
#include "engine/text/editing.h"
#include "engine/ui/control.h"

void text_was_set(Control& line_edit);
struct line_edit {
    CONTROL_OPTIONS(LineEdit, stop)
    Option<std::string, text_was_set> text = "";
    Visual<std::string> placeholder = "";
    Watched<int> lines = 1;       // as high as so many; above 1 the text wraps, and Enter begins a new line
    int most_characters = 0;      // 0: as many as one likes
    bool only_digits = false;     // other letters are left out
    Visual<bool> masked = false;  // for passwords: nobody can read nor copy it
    Visual<bool> read_only = false;
    Visual<bool> clear_button = false;
    Visual<Align> align = Align::left;
    Watched<float> font_size = theme.font_size;
    Watched<FieldStyle> style = theme.field;
    Signal<void(const std::string& text)> changed = {};
    Signal<void(const std::string& text)> submitted = {};  // Enter, in a field of one line
};

class LineEdit : public Live<line_edit> {
public:
    using Live::Live;
    void select_all();

private:
    friend void text_was_set(Control& line_edit);

    struct State {
        std::string text;
        size_t caret, anchor;
    };

    // ---- What is shown: for a masked field dots, and what an input method is about to give ----
    Vec2 content_size() const override;
    void draw(const Canvas& canvas) const override;
    void draw_selection(const Canvas& canvas) const;
    const Text& shaped() const;
    std::string shown_text() const;
    size_t shown_size(std::string_view part) const;
    size_t shown_place(size_t place) const { return shown_size(std::string_view(*text).substr(0, place)); }
    size_t own_place(size_t shown) const;
    Rect room() const;
    Rect clear_cross() const;
    Rect caret() const;
    Vec2 text_corner() const;
    void scroll_to_caret() const;

    // ---- What the player does ----
    bool pointer_input(const PointerEvent& event) override;
    bool key_input(const KeyEvent& event) override;
    void text_input(std::string_view typed) override;
    void text_preview(std::string_view preview, int cursor) override;
    void focus_changed() override;
    bool takes_keys() const override { return true; }
    bool keeps_keys() const override { return true; }
    void press(const PointerEvent& event);
    void submit();
    void select_to(size_t shown);
    size_t word_step(bool onwards) const;
    bool move_key(Key key, bool select, bool ctrl);
    void move_by_lines(Key key, bool select);
    bool delete_key(Key key, bool ctrl);
    bool command_key(Key key, bool ctrl, bool shift);

    // ---- Editing ----
    TextRange selected() const { return {std::min(_caret, _anchor), std::max(_caret, _anchor)}; }
    void move_caret(size_t place, bool select);
    void replace(TextRange range, std::string_view with, bool typed = false);
    std::string fitting(std::string_view typed, TextRange replaced) const;
    void copy() const;
    void travel(std::vector<State>& from, std::vector<State>& to);  // through the history
    void show_caret();

    size_t _caret = text->size();
    size_t _anchor = text->size();  // where the selection began
    std::vector<State> _past, _future;
    bool _typing = false;  // the next letter belongs to the same step of the history: a word

    std::string _preview;
    size_t _preview_cursor = 0;

    TextRange _first_selected;  // what the press chose: dragging adds to it
    double _double_clicked_at = -1;
    bool _by_words = false;
    float _column = -1;  // where Up and Down would like to go; below 0: where the caret stands

    Task _blinking;
    bool _caret_on = true;
    mutable Text _shaped;  // of `_shown`
    mutable std::string _shown;
    mutable float _shown_size = 0;
    mutable Text _hint;
    mutable Vec2 _scrolled;
    mutable bool _caret_moved = true;
};
