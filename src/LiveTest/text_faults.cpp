/*
 * Searches the labels and buttons of the whole tree for texts that show badly. text_faults() sends
 * look_at() over each of the two kinds; it skips what is empty or hidden and puts the rest to the
 * same four tests, with overloads where a label and a button differ. Nothing is changed: texts are
 * measured anew in a layout of their own.
 */
#include "src/LiveTest/text_faults.h"

#include <algorithm>

#include "engine/core/tree.h"
#include "engine/ui/controls.h"

namespace {

// How far a measure may be over before it counts, so that fractions from the layout aren't told as
// faults.
constexpr float ROUNDING = 1;

// Capitals, digits and underscores, with at least one underscore but not in front, and four
// characters or more: "QUEST_LOG" is a key, "LEVEL" and "A_1" are not.
bool is_key(const std::string& text) {
    const auto fits = [](char letter) { return (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9'); };
    const bool plain = std::ranges::all_of(text, [&](char letter) { return letter == '_' || fits(letter); });
    return plain && text.size() > 3 && text.find('_') != text.npos && fits(text.front());
}

Vec2 room_for(const std::string& text, const Font& font) { return Text({{.text = text}}, font).natural_size(); }

Font font_of(const Label& label) { return {.family = label.font, .size = label.font_size, .bold = label.bold}; }

bool is_cut(const Label& label) {
    // A wrapped text can grow only downwards, so its height tells; an unwrapped one is measured by
    // its width.
    if (label.wrap) return label.wanted_size().y > label.size().y + ROUNDING;
    return room_for(label.text, font_of(label)).x > label.size().x + ROUNDING;
}
bool is_cut(const Button& button) {
    const Font font = {.family = button.font, .size = button.font_size, .bold = button.bold};
    // The text has only what the padding at both sides leaves.
    const float room = button.size().x - button.style->normal.box.padding.both().x;
    return room_for(button.text, font).x > room + ROUNDING || button.wanted_size().x > button.size().x + ROUNDING;
}

// "Recompen/sa"
bool breaks_word(const Label& label) {
    Text text({{.text = label.text}}, font_of(label));
    text.fit({.width = label.size().x, .wrap = label.wrap});
    const auto breaks = [](const Paragraph& one) {
        return std::ranges::any_of(one.lines, [&](const TextLine& line) {
            // `end` is where the next line would begin. If there is more text and it may not begin
            // a line there, the break lies within a word.
            return line.end < one.clusters.size() && !one.clusters[line.end].may_begin_line;
        });
    };
    return std::ranges::any_of(text.paragraphs(), breaks);
}
// Buttons aren't tested for this; look_at() needs the overload all the same.
bool breaks_word(const Button&) { return false; }

bool leaves_screen(const Control& control) {
    if (control.ancestor<Scroll>()) return false;  // one can fetch it
    const Vec2 first = control.on_screen(), last = control.on_screen(control.size());
    return first.x < -ROUNDING || first.y < -ROUNDING || last.x > screen.size.x + ROUNDING ||
           last.y > screen.size.y + ROUNDING;
}

template <class Read> void look_at(std::vector<std::string>& faults) {
    for (const Read* control : tree().root().descendants<Read>()) {
        const std::string& text = control->text;
        if (text.empty() || !is_shown(control)) continue;
        // The first test that fits wins, so each control gives one fault at most: a key that is
        // also cut off is told as a key.
        const char* fault = is_key(text)              ? "a key"
                            : is_cut(*control)        ? "cut off"
                            : breaks_word(*control)   ? "a word in two"
                            : leaves_screen(*control) ? "beyond the screen"
                                                      : nullptr;
        if (fault) faults.push_back(fill_text("%s: \"%s\"", fault, text));
    }
}

}  // namespace

std::vector<std::string> text_faults() {
    std::vector<std::string> faults;
    look_at<Label>(faults);
    look_at<Button>(faults);
    return faults;
}
