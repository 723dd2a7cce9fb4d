/*
 * Translates keys to names and back: first those that have a word, then numbered runs, then plain
 * characters. Both directions read the same two tables, so a new row works both ways at once.
 */
#include "engine/core/keys.h"

#include <array>
#include <utility>

#include "engine/text/utf8.h"

namespace {

// The first match counts in either direction, so no key and no name may stand here twice.
constexpr std::pair<Key, std::string_view> NAMES[] = {
    {Key::space, "Space"},
    {Key::escape, "Escape"},
    {Key::tab, "Tab"},
    {Key::enter, "Enter"},
    {Key::backspace, "Backspace"},
    {Key::insert, "Insert"},
    {Key::del, "Delete"},
    {Key::home, "Home"},
    {Key::end, "End"},
    {Key::page_up, "Page Up"},
    {Key::page_down, "Page Down"},
    {Key::left, "Left"},
    {Key::right, "Right"},
    {Key::up, "Up"},
    {Key::down, "Down"},
    {Key::caps_lock, "Caps Lock"},
    {Key::scroll_lock, "Scroll Lock"},
    {Key::num_lock, "Num Lock"},
    {Key::print_screen, "Print Screen"},
    {Key::pause, "Pause"},
    {Key::menu, "Menu"},
    {Key::shift, "Shift"},
    {Key::ctrl, "Ctrl"},
    {Key::alt, "Alt"},
    {Key::alt_gr, "Alt Gr"},
    {Key::meta, "Meta"},
    {Key::back, "Back"},
    {Key::keypad_period, "Keypad ."},
    {Key::keypad_divide, "Keypad /"},
    {Key::keypad_multiply, "Keypad *"},
    {Key::keypad_minus, "Keypad -"},
    {Key::keypad_plus, "Keypad +"},
    {Key::keypad_enter, "Keypad Enter"},
    {Key::keypad_equals, "Keypad ="},
    {Key::pad_a, "Pad A"},
    {Key::pad_b, "Pad B"},
    {Key::pad_x, "Pad X"},
    {Key::pad_y, "Pad Y"},
    {Key::pad_back, "Pad Back"},
    {Key::pad_guide, "Pad Guide"},
    {Key::pad_start, "Pad Start"},
    {Key::pad_left_stick, "Pad Left Stick"},
    {Key::pad_right_stick, "Pad Right Stick"},
    {Key::pad_left_shoulder, "Pad Left Shoulder"},
    {Key::pad_right_shoulder, "Pad Right Shoulder"},
    {Key::pad_up, "Pad Up"},
    {Key::pad_down, "Pad Down"},
    {Key::pad_left, "Pad Left"},
    {Key::pad_right, "Pad Right"},
    {Key::pad_left_trigger, "Pad Left Trigger"},
    {Key::pad_right_trigger, "Pad Right Trigger"},
};

u32 number(Key key) { return static_cast<u32>(key); }

// A run of keys whose names end with a number.
struct Numbered {
    // `last` belongs to the run, and the codes between the two must follow each other without a
    // gap.
    Key first, last;
    std::string_view name;
    u32 from;
};
constexpr Numbered NUMBERED[] = {
    {Key::f1, Key::f12, "F", 1},
    {Key::keypad_0, Key::keypad_9, "Keypad ", 0},
};

}  // namespace

std::string name_of(Key key) {
    for (const auto& [named, name] : NAMES)
        if (named == key) return std::string(name);
    // F5 lies 4 after F1, whose run counts from 1, so it gets 4 + 1; the keypad's 7 lies 7 after
    // its 0 and counts from 0.
    for (const Numbered& run : NUMBERED)
        if (key >= run.first && key <= run.last)
            return std::string(run.name) + std::to_string(number(key) - number(run.first) + run.from);
    // Below Key::escape a key is the code point of its character, 0x77 for "w"; from there on,
    // what the tables don't name has no name.
    return key == Key::none || number(key) >= number(Key::escape) ? "" : to_utf8(number(key));
}

Key key_named(std::string_view name) {
    for (const auto& [key, known] : NAMES)
        if (known == name) return key;
    for (const Numbered& run : NUMBERED)
        for (u32 key = number(run.first); key <= number(run.last); ++key)
            if (name_of(Key(key)) == name) return Key(key);
    // Counted in code points, not bytes: "é" has two bytes but is one key, while "F13" is three
    // characters and gives none.
    const std::u32string letters = to_code_points(name);
    return letters.size() == 1 ? Key(letters.front()) : Key::none;
}
