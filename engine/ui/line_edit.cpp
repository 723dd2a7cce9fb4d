/*
 * Keeps an editable text with a caret and a selection, both held as byte places in the field's own
 * `text`. What is drawn or clicked is measured in the shown text instead, which may be dots or
 * hold an input method's preview; `shown_place` and `own_place` translate between the two. Pointer
 * and keys end in `move_caret`, which changes no text, or in `replace`, through which typing,
 * pasting and deleting pass. Setting `text` sends the caret to its end, so an edit sets the text
 * first and the caret afterwards. Drawing is const, yet refreshes the shaped text and the
 * scrolling.
 */
#include "engine/ui/line_edit.h"

#include <algorithm>
#include <utility>

#include "engine/core/secrets.h"
#include "engine/core/tree.h"
#include "engine/platform/platform.h"
#include "engine/text/utf8.h"
#include "engine/ui/canvas.h"

namespace {

constexpr std::string_view DOT = "•";  // of a masked field, one a letter
constexpr size_t MOST_STEPS = 200;     // that can be undone

// Its letter comes as text; the game mustn't hear it as a key.
bool writes(Key key) { return (key != Key::none && key < Key::escape) || (key >= Key::keypad_0 && key < Key::pad_a); }

}  // namespace

// The old places may lie beyond the new text, so both ends of the selection go to its end. With
// `_typing` off, the next letter begins a new step of the history.
void text_was_set(Control& line_edit) {
    auto& field = static_cast<LineEdit&>(line_edit);
    field._caret = field._anchor = field.text->size();
    field._typing = false;
    field._caret_moved = true;
    if (field.masked) keep_secret_while_typed(*field.text);
    looks_changed(field);
}

// ---- What is shown ----

std::string LineEdit::shown_text() const {
    const auto [from, end] = selected();
    // The preview only seems to replace the selection; `text` stays as it is until `text_input`.
    // With "abcd", "bc" selected and the preview "x", this gives "axd".
    const std::string whole = _preview.empty() ? std::string(text)
                                               : text->substr(0, from) + _preview + text->substr(end);
    if (!masked) return whole;
    std::string dots;
    for (size_t left = length(whole); left > 0; --left) dots += DOT;
    return dots;
}

// Counts bytes of the shown text. A dot has three bytes in UTF-8, so "é" counts 2 in a plain field
// and 3 in a masked one.
size_t LineEdit::shown_size(std::string_view part) const { return masked ? length(part) * DOT.size() : part.size(); }

// The way back from `shown_place`. In a masked field holding "éa", shown place 6 means two dots,
// and walking over two letters gives byte 3. The walk stops at the end of the text if there are
// more dots than letters.
size_t LineEdit::own_place(size_t shown) const {
    if (!masked) return cut_to_bytes(*text, shown).size();
    size_t place = 0;
    for (size_t letters = shown / DOT.size(); letters > 0 && place < text->size(); --letters)
        next_code_point(*text, place);
    return place;
}

// Shapes anew only if the letters or their size changed, but fits each time, since width, lines
// and alignment can change by themselves. The result refers to the member: a later call after an
// edit changes what an earlier caller still holds.
const Text& LineEdit::shaped() const {
    const std::string now = shown_text();
    if (now != _shown || font_size != _shown_size) {
        _shown = now;
        _shown_size = font_size;
        _shaped.set({{.text = _shown}}, {.family = theme.font, .size = _shown_size});
    }
    _shaped.fit({.width = room().size.x, .wrap = lines > 1, .align = align});
    return _shaped;
}

// Never smaller than 1 by 1, so a field narrower than its padding doesn't ask for a negative
// width.
Rect LineEdit::room() const {
    const Sides padding = style->normal.padding;
    const float for_cross = clear_button ? *font_size : 0;
    return {padding.corner(), glm::max(size() - padding.both() - Vec2(for_cross, 0), Vec2(1))};
}

// The square that takes the press, as wide as the field is high: in a field of 200 by 30 it begins
// at 170. The cross drawn in its middle is smaller.
Rect LineEdit::clear_cross() const {
    const float side = size().y;
    return {{size().x - side, 0}, {side, side}};
}

Vec2 LineEdit::content_size() const {
    constexpr float LETTERS = 6;  // a narrower field is of no use
    const Text one_line({{.text = ""}}, {.family = theme.font, .size = font_size});
    return Vec2(LETTERS * font_size, float(lines) * one_line.natural_size().y) + style->normal.padding.both();
}

// Measured from the corner of the text, without scrolling. During a preview the caret stands
// `_preview_cursor` bytes into it, counted from the start of the selection. Its width grows with
// the letters but stays at least 1: size 28 gives 2.
Rect LineEdit::caret() const {
    const size_t place = shown_place(_preview.empty() ? _caret : selected().from);
    Rect caret = caret_at(shaped(), place + shown_size(_preview.substr(0, _preview_cursor)));
    caret.size.x = std::max(1.0f, std::round(font_size / 14));
    return caret;
}

// Moves no further than needed: with room for 100 and a caret 1 wide at 130, scrolling goes from 0
// to 31. `most` leaves space for the caret behind the last letter. The clamp runs even when the
// caret stayed, because the text may have become shorter or the wheel gone too far.
void LineEdit::scroll_to_caret() const {
    const Rect now = caret();
    const Vec2 space = room().size;
    const Vec2 most = glm::max(_shaped.size() + Vec2(now.size.x, 0) - space, Vec2(0));
    const bool focused = screen.focus == this;  // otherwise one reads, from the beginning
    if (std::exchange(_caret_moved, false))
        _scrolled = focused ? glm::min(glm::max(_scrolled, now.end() - space), now.position) : Vec2(0);
    _scrolled = glm::clamp(_scrolled, Vec2(0), most);
}

// Reads `_shaped` as it stands, so `shaped()` has to be called before. One line is centred in
// height and scrolls only sideways; several begin at the top.
Vec2 LineEdit::text_corner() const {
    const Rect inside = room();
    const float above = lines > 1 ? 0 : (inside.size.y - _shaped.size().y) / 2;
    return inside.position + Vec2(0, above) - (lines > 1 ? _scrolled : Vec2(_scrolled.x, 0));
}

void LineEdit::draw(const Canvas& canvas) const {
    const bool focused = screen.focus == this;
    const FieldStyle& looks = style;
    canvas.box({{}, size()}, focused ? looks.focus : looks.normal);
    // Comes before `text_corner`, which needs both the scrolling and the shaped text brought up to
    // date here.
    scroll_to_caret();
    const Rect inside = room();
    // Arabic letters reach below their line.
    const Canvas clipped = canvas.clipped({{inside.position.x - 1, 1}, {inside.size.x + 2, size().y - 2}});
    const Vec2 corner = text_corner();
    // Asks the shown text, not `text`, so the placeholder gives way as soon as a preview begins.
    if (_shaped.plain().empty()) {
        _hint.set({{.text = placeholder}}, {.family = theme.font, .size = font_size});
        _hint.fit({.width = inside.size.x, .wrap = lines > 1, .ellipsis = lines == 1, .align = align});
        clipped.text(corner, _hint, {.color = looks.placeholder});
    }
    // Drawn before the letters, which would otherwise lie beneath the colour of the selection.
    if (focused) draw_selection(clipped.placed(moved(corner)));
    clipped.text(corner, _shaped, {.color = read_only ? looks.placeholder : looks.text});
    if (focused && _caret_on && !read_only) {
        const Rect bar = caret();
        clipped.rectangle({corner + bar.position, bar.size}, looks.caret);
    }
    if (!clear_button || text->empty() || read_only) return;
    const Rect cross = clear_cross();
    const Vec2 middle = cross.position + cross.size / 2.0f;
    const float arm = font_size / 4;
    canvas.line(middle - arm, middle + arm, looks.placeholder, 1.5f);
    canvas.line(middle + Vec2(-arm, arm), middle + Vec2(arm, -arm), looks.placeholder, 1.5f);
}

// While an input method is at work, its text stands in place of the selection, underlined.
void LineEdit::draw_selection(const Canvas& canvas) const {
    const auto [from, end] = selected();
    if (_preview.empty()) {
        for (const Rect& area : areas_of(_shaped, {shown_place(from), shown_place(end)}))
            canvas.rectangle(area, style->selection);
    } else if (!masked) {
        // `from` serves as a shown place without translation, as this branch is only for fields
        // that aren't masked.
        for (const Rect& area : areas_of(_shaped, {from, from + _preview.size()}))
            canvas.rectangle({{area.position.x, area.end().y - 2}, {area.size.x, 1}}, style->caret);
    }
}

// ---- Pointer ----

bool LineEdit::pointer_input(const PointerEvent& event) {
    if (event.kind == PointerEvent::wheel && lines > 1) {
        const Vec2 before = _scrolled;
        constexpr float LINES = 3;
        // May go out of range; `scroll_to_caret` brings it back. The comparison below then tells
        // whether anything moved, so a wheel turned at either end isn't taken.
        _scrolled.y -= event.movement.y * LINES * caret().size.y;
        scroll_to_caret();
        looks_changed(*this);
        return _scrolled != before;
    }
    // A finger on its way may only want to scroll what lies around.
    if (event.kind == (event.by_touch ? PointerEvent::release : PointerEvent::press) && contains(event.position))
        press(event);
    if (event.kind == PointerEvent::motion && screen.held == this && !event.by_touch)
        select_to(place_at(shaped(), event.position - text_corner()));
    return event.kind == PointerEvent::press;
}

void LineEdit::press(const PointerEvent& event) {
    if (std::exchange(screen.focus, this) == this) focus_changed();  // a phone's keyboard may have been put away
    // Goes before anything is measured: with a preview in the text, shown places wouldn't match
    // the field's own.
    _preview.clear();
    if (clear_button && clear_cross().contains(event.position)) return replace({0, text->size()}, "");

    constexpr double THIRD_CLICK = 0.4;
    const Text& shown = shaped();
    const size_t place = place_at(shown, event.position - text_corner());
    // Only a double click leaves its time behind; another press leaves -1, which is too long ago
    // to count. A double click at 5.0 and a press at 5.3 make a third click, as 0.3 is below 0.4.
    const bool third = now() - std::exchange(_double_clicked_at, event.double_click ? now() : -1) < THIRD_CLICK;
    _by_words = event.double_click && !masked;
    // With Shift the anchor stays and only the caret follows. In a masked field a double click
    // takes the whole line, as single words would show where they end.
    if (tree().input.held(Key::shift)) _first_selected = {shown_place(_anchor), shown_place(_anchor)};
    else if (third || (event.double_click && masked))
        _first_selected = lines > 1 ? line_at(shown, place) : TextRange{0, shown.plain().size()};
    else if (_by_words) _first_selected = word_at(shown, place);
    else _first_selected = {place, place};
    select_to(place);
}

// What the press chose stays selected whichever way one drags. If it was the word at 4 to 7,
// dragging back to a word at 0 to 3 puts the anchor at 7 and the caret at 0; dragging on to 8 to
// 11 puts them at 4 and 11.
void LineEdit::select_to(size_t shown) {
    const TextRange here = _by_words ? word_at(shaped(), shown) : TextRange{shown, shown};
    const bool backwards = here.from < _first_selected.from;
    move_caret(own_place(backwards ? _first_selected.end : _first_selected.from), false);
    move_caret(own_place(backwards ? here.from : std::max(here.end, _first_selected.end)), true);
}

// ---- Keys ----

bool LineEdit::key_input(const KeyEvent& event) {
    if (!event.pressed) return false;
    _preview.clear();
    const Input& input = tree().input;
    const bool ctrl = input.held(Key::ctrl), shift = input.held(Key::shift), alt = input.held(Key::alt);
    const Key key = event.key;
    // Asked before the other keys, or Shift+Del would delete without copying.
    if ((ctrl || shift) && command_key(key, ctrl, shift)) return true;
    if (move_key(key, shift, ctrl) || delete_key(key, ctrl)) return true;
    // A key that writes is only claimed here; its letter arrives through `text_input`. With Ctrl
    // or Alt it is left to others.
    if (key != Key::enter && key != Key::keypad_enter) return !ctrl && !alt && writes(key);
    if (lines > 1) replace(selected(), "\n");
    else if (!event.repeated) submit();
    return true;
}

bool LineEdit::move_key(Key key, bool select, bool ctrl) {
    const Text& shown = shaped();
    const size_t at = shown_place(_caret);
    const auto go = [&](size_t target) { return move_caret(own_place(target), select), true; };
    switch (key) {
        case Key::left:
        case Key::right: {
            // Where letters run from right to left, the place to the left is the later one, so
            // Left goes onwards in the text. Either neighbour is enough to tell.
            const bool written_leftwards = place_left_of(shown, at) > at || place_right_of(shown, at) < at;
            const bool onwards = (key == Key::right) != written_leftwards;
            const auto [from, end] = selected();
            if (ctrl) return go(word_step(onwards));
            // Without Shift an arrow only drops the selection, leaving the caret at the side it
            // points to.
            if (from < end && !select) return go(shown_place(onwards ? end : from));
            return go(onwards ? place_after(shown, at) : place_before(shown, at));
        }
        case Key::home:
        case Key::end: {
            const TextRange reach = ctrl ? TextRange{0, shown.plain().size()} : line_at(shown, at);
            return go(key == Key::home ? reach.from : reach.end);
        }
        case Key::up:
        case Key::down:
        case Key::page_up:
        case Key::page_down:
            if (lines > 1) move_by_lines(key, select);
            return lines > 1;
        default: return false;
    }
}

// Where the words of a password end is nobody's business.
size_t LineEdit::word_step(bool onwards) const {
    const Text& shown = shaped();
    const size_t at = shown_place(_caret);
    if (masked) return onwards ? shown.plain().size() : 0;
    return onwards ? word_after(shown, at) : word_before(shown, at);
}

// `move_caret` forgets `_column`, so it is read before and put back after. Going from column 80
// over a short line, the caret thus returns to 80 on the next long one. Aiming from the middle of
// the line keeps clear of the borders between lines.
void LineEdit::move_by_lines(Key key, bool select) {
    const Rect present = caret();
    const float column = _column < 0 ? present.position.x : _column;
    const bool one_line = key == Key::up || key == Key::down;
    const float way = one_line ? present.size.y : room().size.y;
    const bool upwards = key == Key::up || key == Key::page_up;
    const float middle = present.position.y + present.size.y / 2;
    move_caret(own_place(place_at(shaped(), {column, middle + (upwards ? -way : way)})), select);
    _column = column;
}

// With nothing selected, the range grows by a letter or a word to one side. If there is nothing on
// that side it stays empty, and `replace` does nothing, but the key still counts as used.
bool LineEdit::delete_key(Key key, bool ctrl) {
    if (key != Key::backspace && key != Key::del) return false;
    const Text& shown = shaped();
    const size_t at = shown_place(_caret);
    TextRange range = selected();
    if (range.from == range.end) {
        if (key == Key::backspace) range.from = own_place(ctrl ? word_step(false) : place_before(shown, at));
        else range.end = own_place(ctrl ? word_step(true) : place_after(shown, at));
    }
    replace(range, "");
    return true;
}

bool LineEdit::command_key(Key key, bool ctrl, bool shift) {
    // Shift+Del, Ctrl+Ins and Shift+Ins are what some hands remember.
    if (key == Key::insert) key = ctrl ? Key::c : Key::v;
    else if (key == Key::del && !ctrl) key = Key::x;
    else if (!ctrl) return false;
    switch (key) {
        case Key::a: select_all(); return true;
        case Key::x:
            copy();
            // `copy` gives nothing away from a masked field, so cutting there would lose the text.
            if (!masked) replace(selected(), "");
            return true;
        case Key::c: copy(); return true;
        case Key::v: replace(selected(), platform.clipboard()); return true;
        case Key::y: travel(_future, _past); return true;
        case Key::z: shift ? travel(_future, _past) : travel(_past, _future); return true;
        default: return false;
    }
}

void LineEdit::text_input(std::string_view typed) {
    _preview.clear();
    replace(selected(), typed, true);
}

// `cursor` counts letters, `_preview_cursor` bytes: 2 in "éa" becomes 3. One beyond the preview
// stops at its end.
void LineEdit::text_preview(std::string_view preview, int cursor) {
    if (read_only) return;
    _preview = preview;
    _preview_cursor = 0;
    for (; cursor > 0 && _preview_cursor < _preview.size(); --cursor) next_code_point(_preview, _preview_cursor);
    show_caret();
}

void LineEdit::submit() {
    if (masked) keep_secret(*text);
    submitted.emit(std::string(text));
}

void LineEdit::focus_changed() {
    if (masked) keep_secret(*text);
    _preview.clear();
    _blinking.stop();
    // A field of one line shows its beginning again when it loses the focus; one of several lines
    // stays where it was scrolled.
    _caret_moved = lines == 1;
    looks_changed(*this);
    if (screen.focus != this || read_only) return;
    using Kind = Platform::Keyboard;
    platform.show_keyboard(only_digits ? Kind::number : masked ? Kind::password : Kind::text);
    show_caret();
    if (masked) select_all();  // what nobody can read is written anew
}

// ---- Editing ----

void LineEdit::select_all() {
    move_caret(0, false);
    move_caret(text->size(), true);
}

// Ends the run of typing, so letters written elsewhere become a step of their own. `replace`
// therefore sets `_typing` only after this call.
void LineEdit::move_caret(size_t place, bool select) {
    _caret = place;
    if (!select) _anchor = place;
    _typing = false;
    show_caret();
}

// Starting the blinking afresh keeps the caret lit while it moves or one types.
void LineEdit::show_caret() {
    constexpr double BLINK = 0.5;
    _column = -1;
    _caret_moved = _caret_on = true;
    looks_changed(*this);
    _blinking.stop();
    if (screen.focus != this) return;
    _blinking = every(BLINK, [this] {
        _caret_on = !_caret_on;
        looks_changed(*this);
    });
}

void LineEdit::copy() const {
    const auto [from, end] = selected();
    if (!masked && from < end) platform.set_clipboard(text->substr(from, end - from));
}

// Cuts what is too long instead of refusing it. With at most 16 letters, 15 written and 3 of them
// selected, 12 are kept and 4 more fit. Letters left out don't count.
std::string LineEdit::fitting(std::string_view typed, TextRange replaced) const {
    const size_t kept = length(*text) - length(text->substr(replaced.from, replaced.end - replaced.from));
    const size_t most = most_characters > 0 ? size_t(most_characters) : std::string::npos;
    std::string fits;
    for (size_t at = 0, count = kept; at < typed.size() && count < most;) {
        const char32_t letter = next_code_point(typed, at);
        const bool wanted = only_digits ? letter >= '0' && letter <= '9'
                                        : letter >= ' ' || (letter == '\n' && lines > 1);
        if (wanted) fits += to_utf8(letter), ++count;
    }
    return fits;
}

void LineEdit::replace(TextRange range, std::string_view with, bool typed) {
    const std::string fits = fitting(with, range);
    // If none of the typed letters is allowed, the selection must survive; only an empty `with`
    // means deleting.
    const bool nothing_fits = fits.empty() && !with.empty();
    if (read_only || nothing_fits || (range.from == range.end && fits.empty())) return;
    // Letters typed in a row share a step, and a space begins the next. After "ab cd", undoing
    // gives "ab", then nothing.
    const bool same_word = _typing && typed && with != " " && range.from == range.end;
    // Each step holds the whole text, so a masked field leaves none behind.
    if (!same_word && !masked) {
        _past.push_back({text, _caret, _anchor});
        if (_past.size() > MOST_STEPS) _past.erase(_past.begin());
    }
    _future.clear();
    const std::string edited = text->substr(0, range.from) + fits + text->substr(range.end);
    text = edited;
    move_caret(range.from + fits.size(), false);
    _typing = typed;
    changed.emit(edited);
}

// Serves both directions: the present state goes to the one list, the last of the other comes
// back. The anchor is set before the caret, as moving without selecting sets both.
void LineEdit::travel(std::vector<State>& from, std::vector<State>& to) {
    if (read_only || from.empty()) return;
    to.push_back({text, _caret, _anchor});
    const State state = std::move(from.back());
    from.pop_back();
    text = state.text;
    move_caret(state.anchor, false);
    move_caret(state.caret, true);
    changed.emit(state.text);
}
